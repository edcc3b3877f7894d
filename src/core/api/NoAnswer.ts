/** Nobody has answered: what was asked for can neither be read nor stored now. */
export class NoAnswer extends Error {}

/** Whoever has asked has left, or has asked for something else since. There is nothing to tell them. */
export class NotWanted extends NoAnswer {}
