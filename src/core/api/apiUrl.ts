import { deployment } from '../deployment'
import { isShellPage, reportStage, type PageHost } from './hosts'

/** The API that belongs to a page. A web host's API never has the page's port. */
export function apiUrl(page: PageHost) {
  const stage = reportStage(page.hostname)
  if (stage) return `https://${stage}.${deployment.hostedDomain}/api`
  if (stage === '' || isShellPage(page)) return deployment.apiUrl
  return `${page.protocol}//${page.hostname}/api`
}
