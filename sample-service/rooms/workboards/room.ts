/*
 * Joins the work order board and the purchase order board into one feature, with fillBoards passed
 * along as its fillLast.
 */
import { join } from '../../definitions/feature.ts'
import { fillBoards } from './firstTiles.ts'
import { purchaseOrderBoard } from './purchaseOrderBoard.ts'
import { workOrderBoard } from './workOrderBoard.ts'

export const workboards = join(workOrderBoard, purchaseOrderBoard, { fillLast: fillBoards })
