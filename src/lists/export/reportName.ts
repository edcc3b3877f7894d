/** Names that people have not typed tell reports apart by the time. */
export function stampedName(name?: string, now = new Date()) {
  if (!name) return ''
  const date = now.toLocaleDateString().replace(/[./]/g, '-')
  // Browsers put a narrow no-break space before AM and PM.
  return `${name} ${date}_${now.toLocaleTimeString()}`.replace(/\s/g, ' ')
}

/** The service can't put colons into the names of XML files. */
export const withoutColons = (name: string) => name.replaceAll(':', '')
