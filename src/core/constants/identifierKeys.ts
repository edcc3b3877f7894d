/** The setting keys of every kind of numbered record, such as WORK_ORDER_IDENTIFIER_PREFIX. */
export function identifierKeys<Kind extends string, Part extends string>(
  kinds: Record<Kind, string>,
  parts: Record<Part, string>,
): Readonly<Record<`${Kind}_${Part}`, string>>
export function identifierKeys(kinds: Record<string, string>, parts: Record<string, string>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(kinds).flatMap(([kind, word]) =>
      Object.entries(parts).map(([part, key]) => [`${kind}_${part}`, `Vantrel.${word}.${key}`]),
    ),
  )
}
