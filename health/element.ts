/** An element with its properties and what it holds. */
export function element<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  properties: Partial<HTMLElementTagNameMap[Name]>,
  ...content: (Node | string)[]
) {
  const made = Object.assign(document.createElement(name), properties)
  made.append(...content)
  return made
}
