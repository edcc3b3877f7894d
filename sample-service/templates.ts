import type { Records } from './records.ts'

export const templateId = ({ all }: Records, name: string) =>
  all('Template').find(({ templateName }) => templateName === name)?.templateId ?? null

/** What forms leave out of records made from this template, by the names that edit metadata uses. */
export const hiddenFields = ({ all, find }: Records, templateId: unknown) =>
  all('HiddenField')
    .filter((hidden) => hidden.templateId === templateId)
    .map((hidden) => find('EntityProperty', hidden.entityPropertyId)?.entityPropertyName)
