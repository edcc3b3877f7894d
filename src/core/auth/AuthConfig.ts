import { isHosted, isShellPage } from '../api/hosts'
import { deployment } from '../deployment'

const stages = ['test', 'stage', 'dev', 'local']

export const AuthConfig = {
  /** The authorization server that belongs to a page, or to the address of a service, whose host may have a port. */
  getAuthUrl(protocol = location.protocol, host = location.hostname) {
    const hostname = host.replace(/:\d+$/, '')
    if (isShellPage({ protocol, hostname })) return deployment.authorizationUrl

    if (isHosted(hostname)) {
      const { reportLabel } = deployment
      const [label, ...labels] = host.split('.')
      if (label === reportLabel) return deployment.authorizationUrl
      const stage = stages.find((stage) => label === stage || label === `${reportLabel}-${stage}`)
      if (stage) return `${protocol}//${[`auth${stage}`, ...labels].join('.')}`
    }
    return `${protocol}//authentication.${host}`
  },

  /** Where the authorization server sends the person back to: a route of this very page, or the phone's own address. */
  getRedirectUri(platform: string, redirect = '#/auth') {
    if (platform !== 'browser') return `https://${deployment.appHost}`
    const folder = location.pathname.replace(/[^/]*$/, '')
    return `${location.protocol}//${location.host}${folder}${redirect}`
  },

  /** The fixed parts of the authorization page's query. */
  getAuthQuery(platform: string, redirect?: string) {
    return [
      `client_id=${deployment.clientId}`,
      'response_type=code',
      `scope=${encodeURIComponent('VantrelApi offline_access openid')}`,
      `redirect_uri=${encodeURIComponent(AuthConfig.getRedirectUri(platform, redirect))}`,
    ]
  },
}
