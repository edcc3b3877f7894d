import type { Call } from '../../call.ts'
import type { Feature } from '../../definitions/feature.ts'
import { existing } from '../../editing.ts'

/** What is under warranty, by component: on the whole asset, and where a task has already been written. */
const onAssets = { Turbocharger: 'The Turbocharger is under warranty.\nThe dealer pays for parts and labor.' }
const onTasks = { 'Leaf Spring': ['The Leaf Springs are under warranty for five years.'] }

const noticeFor = <Notice>(notices: Record<string, Notice>, componentCodeId: unknown, { fleet }: Call) =>
  notices[String(fleet.records.find('ComponentCode', componentCodeId)?.description)]

/** Tells the workshop to keep the parts that a warranty claim will ask for. */
export const taskWarranties: Feature = {
  actions: {
    'GET warranties/warrantyclaims/taskwarrantynotifications/:id': (call) => ({
      messages: noticeFor(onTasks, existing('Task', call.place.id, call).componentCodeId, call) ?? [],
    }),
    'GET warranties/warrantyclaims/checkassetwarrantynotifications': (call) => ({
      message: noticeFor(onAssets, call.url.searchParams.get('componentCodeId'), call) ?? null,
    }),
  },
}
