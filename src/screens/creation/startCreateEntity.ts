/*
 * Leads to the details card of a record that is yet to be created. Kinds without templates, or
 * with just one, go there directly through openEntityDetailsCard; otherwise a float on the current
 * dashboard takes over, carrying the entity and the card to open.
 */
import { navigate } from '../../core/navigation'
import { useDashboards } from '../../core/stores/dashboards'
import { useEntities } from '../../core/stores/entities'
import type { CardParameters, DataRecord } from '../../core/types'
import { isSame } from '../saving/typedChanges'
import { onlyTemplate } from '../templates/onlyTemplate'

/** Begins a new record from anywhere: asks for a template where there is a choice, and opens the details card. */
export async function startCreateEntity(detailsCard: string, resource: string, parameters: CardParameters = {}) {
  const entity = await useEntities().requireEntity({ resource })
  if (!entity.isTemplated) return openEntityDetailsCard(detailsCard, null, null, null, parameters)

  const template = await onlyTemplate(entity)
  if (template) return openEntityDetailsCard(detailsCard, template.templateId, null, null, parameters)
  const choice = { entity, detailsCard: { name: detailsCard, parameters } }
  const dashboards = useDashboards()
  // Compares entity, card and parameters, so asking twice for the same thing returns to the open
  // float, while other parameters get their own.
  const open = dashboards.floats.find((float) => isSame(choice, float.parameters))
  if (open) dashboards.setActiveFloatId(open.i)
  else await dashboards.addFloatToCurrentDashboard({ name: 'entity-creation', w: 300, h: 200, parameters: choice })
}

/**
 * The named arguments come after the spread and win even when null: a contentId in the parameters
 * is lost unless it is passed as an argument.
 */
export const openEntityDetailsCard = (
  card: string,
  templateId: number | null = null,
  dataItem: DataRecord | null = null,
  contentId: number | null = null,
  parameters: CardParameters = {},
) => navigate.to(card, { ...parameters, templateId, dataItem, contentId })
