import type { Feature } from '../../definitions/feature.ts'
import { kind, referTo } from '../../definitions/kind.ts'
import { dispositionId } from '../../dispositions.ts'

/** Each with the icon that stands for it. */
const conditions = { 'Parts, Out of Stock': 'parts', 'Labor, Not Available': 'personnel' }

/** What a task is waiting for. */
export const blockingConditions: Feature = {
  kinds: [
    kind('BlockingCondition', 'maintenance', 'blockingConditions', { shownBy: ['name'] }),
    kind('TaskBlockingCondition', 'maintenance', 'taskBlockingConditions', {
      references: referTo('Task', 'BlockingCondition'),
    }),
  ],
  // Every blocked task waits for parts, and the first one for somebody to do it, too.
  fillLast: (records) => {
    const [parts, labor] = Object.entries(conditions).map(([name, icon]) =>
      records.add('BlockingCondition', { name, icon }),
    )
    const blocked = dispositionId(records, 'Task', 'Blocked')
    records
      .all('Task')
      .filter((task) => task.dispositionId === blocked)
      .forEach(({ taskId }, index) => {
        for (const { blockingConditionId } of index ? [parts] : [parts, labor]) {
          records.add('TaskBlockingCondition', { taskId, blockingConditionId })
        }
      })
  },
}
