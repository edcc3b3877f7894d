const { hostedDomain = 'vantrel.example', authorizationUrl = `https://authdev.${hostedDomain}` } =
  window.fleetSettings ?? {}

export const AuthConfig = {
  clientId: 'kpjvpui9CbqCdMhomrj',

  /** The authorization server that belongs to a page. */
  getAuthUrl({ protocol, hostname }: Pick<Location, 'protocol' | 'hostname'> = location) {
    // No authorization server has a name below these.
    if (/(^|\.)localhost$|^[\d.]+$|^\[/.test(hostname)) return authorizationUrl
    const isStage = hostname.endsWith(`.${hostedDomain}`) && /^(test|stage|dev|local)\./.test(hostname)
    return `${protocol}//${isStage ? 'auth' : 'authentication.'}${hostname}`
  },

  /** Where the authorization server sends people back to: the folder of this page. */
  getRedirectUri: () => new URL('.', location.href).href,

  getAuthQuery: () => [
    `client_id=${AuthConfig.clientId}`,
    'response_type=code',
    `scope=${encodeURIComponent('VantrelApi offline_access openid')}`,
    `redirect_uri=${encodeURIComponent(AuthConfig.getRedirectUri())}`,
  ],
}
