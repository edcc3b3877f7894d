/** Completes an address as a link on this page would. */
const linkTo = (url: string) => Object.assign(document.createElement('a'), { href: url })

/** An address in its parts, as written: nothing is decoded. */
export function parseUrl(url = location.href) {
  const { protocol, hostname, port, pathname, search, hash } = linkTo(url)
  return {
    scheme: protocol.replace(':', ''),
    host: hostname,
    port,
    path: pathname.split('/').filter(Boolean),
    query: search
      .slice(1)
      .split('&')
      .map((piece): [string, string] => {
        const [key, ...value] = piece.split('=')
        return [key, value.join('=')]
      }),
    fragment: hash.slice(1),
  }
}

/**
 * What the authorization server says in an address that it sends the person back to, as plain text. Servers put their
 * query in front of our route ("?code=…#/auth") or behind it ("#/auth?code=…").
 */
export function readAnswer(url: string): Record<string, string> {
  const { search, hash } = linkTo(url)
  const behindRoute = hash.includes('?') ? hash.slice(hash.indexOf('?')) : ''
  return Object.fromEntries([...new URLSearchParams(search), ...new URLSearchParams(behindRoute)])
}
