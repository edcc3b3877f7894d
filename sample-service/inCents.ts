/** Half a cent counts as a cent, though 1.275 is stored as a little less. */
export const inCents = (amount: number) => Math.round(amount * 100 + 1e-6) / 100
