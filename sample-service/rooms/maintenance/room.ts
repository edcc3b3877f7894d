import { join } from '../../definitions/feature.ts'
import { choices } from './choices.ts'
import { codes } from './codes.ts'
import { fillWork } from './firstWork.ts'
import { tasks } from './tasks.ts'
import { toDoItems } from './toDoItems.ts'
import { workOrders } from './workOrders.ts'
import { workRequests } from './workRequests.ts'

export const maintenance = join(codes, choices, workRequests, workOrders, tasks, { fill: fillWork }, toDoItems)
