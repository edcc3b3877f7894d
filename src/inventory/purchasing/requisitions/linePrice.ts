import { exact } from '../../../core/values'

export interface LineAmounts {
  quantity?: number | null
  /** Of one piece. */
  price?: number | null
  totalPrice?: number | null
}

interface Pricing {
  /** The amounts that follow from the one that was changed. */
  changes: LineAmounts
  /** Once the total was entered, it stays when the quantity changes, and the price follows; else the other way round. */
  keepsTotal: boolean
}

/** Makes quantity, price and total of a line agree, after one of them was changed. */
export function priceLine(line: LineAmounts, before: LineAmounts, keepsTotal: boolean): Pricing {
  const quantity = line.quantity ?? 0
  const price = line.price ?? 0
  const totalPrice = line.totalPrice ?? 0

  if (line.totalPrice !== before.totalPrice) {
    return { changes: { price: quantity > 0 ? totalPrice / quantity : 0 }, keepsTotal: true }
  }
  if (line.price !== before.price) {
    return { changes: { totalPrice: quantity > 0 ? exact(price * quantity) : 0 }, keepsTotal: false }
  }
  return { changes: line.quantity === before.quantity ? {} : changesOfQuantity(), keepsTotal }

  function changesOfQuantity(): LineAmounts {
    if (line.quantity === 0) return { price: 0, totalPrice: 0 }
    if (keepsTotal && totalPrice > 0) return quantity ? { price: totalPrice / quantity } : {}
    return price > 0 ? { totalPrice: exact(price * quantity) } : {}
  }
}
