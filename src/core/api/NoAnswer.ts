/** Nobody has answered: what was asked for can neither be read nor stored now. */
export class NoAnswer extends Error {}
