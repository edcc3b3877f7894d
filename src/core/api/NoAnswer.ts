export const UNREACHED = 'The service could not be reached. Please check your connection.'

/** Nobody has answered: what was asked for can neither be read nor stored now. */
export class NoAnswer extends Error {
  constructor(message = UNREACHED, options?: ErrorOptions) {
    super(message, options)
  }
}

/** Whoever has asked has left, or has asked for something else since. There is nothing to tell them. */
export class NotWanted extends NoAnswer {}
