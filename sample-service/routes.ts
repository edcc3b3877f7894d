/** Finds what answers a path: routes read like "GET tasks/:id", in any letter case. */
export const findRoute = <Handler>(routes: Record<string, Handler>, method: string, segments: string[]) => {
  for (const [route, handle] of Object.entries(routes)) {
    const [wanted, path] = route.split(' ')
    const parts = path.split('/').filter(Boolean)
    const fits = (part: string, index: number) =>
      part.startsWith(':') || part.toLowerCase() === segments[index].toLowerCase()
    if (wanted !== method || parts.length !== segments.length || !parts.every(fits)) continue
    const place: Record<string, string> = {}
    parts.forEach((part, index) => part.startsWith(':') && (place[part.slice(1)] = segments[index]))
    return { handle, place }
  }
  return undefined
}
