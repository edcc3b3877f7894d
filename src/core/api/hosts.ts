import { deployment } from '../deployment'

/** The part of a page's address that decides which service belongs to it. */
export interface PageHost {
  /** With its colon. */
  protocol: string
  /** Without a port. */
  hostname: string
}

/** So a phone finds a developer's machine in its network. The authorization server can't have a name below such a host. */
const isIpAddress = (hostname: string) => /^([\d.]+|\[.*\])$/.test(hostname)

/** Whether the page comes from the phone shell (or a developer's machine) and not from a web host. */
export const isShellPage = ({ protocol, hostname }: PageHost) =>
  protocol.startsWith('file') ||
  protocol === deployment.appScheme ||
  hostname === deployment.appHost ||
  hostname === 'localhost' ||
  isIpAddress(hostname)

/** Whether the host is one of the hosted stages. A foreign host may hold the domain's text, too. */
export const isHosted = (hostname: string) =>
  hostname === deployment.hostedDomain || hostname.endsWith(`.${deployment.hostedDomain}`)

/** The stage that a report page belongs to: "" for production, null when the host serves no report pages. */
export function reportStage(hostname: string) {
  const { reportLabel, hostedDomain } = deployment
  const labels = isHosted(hostname) ? hostname.slice(0, -hostedDomain.length - 1) : ''
  if (labels === reportLabel) return ''
  return labels.startsWith(`${reportLabel}-`) || labels.startsWith(`${reportLabel}.`)
    ? labels.slice(reportLabel.length + 1)
    : null
}
