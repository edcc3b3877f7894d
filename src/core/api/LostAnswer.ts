/** A change was sent, but nobody knows whether the service has made it. People must look before they try again. */
export class LostAnswer extends Error {
  constructor(
    /** What is known. */
    readonly reason: string,
    /** Where to look. */
    advice = 'Please open this screen anew to see, before you try again.',
  ) {
    super(`${reason} What you sent may be stored all the same. ${advice}`)
  }
}

/** The failure of a change, with the place to look at if its answer got lost. */
export const withAdvice = (failure: unknown, advice: string) =>
  failure instanceof LostAnswer ? new LostAnswer(failure.reason, advice) : failure

/** The failure to store a file. It may be stored all the same, but belongs to nothing: there is no place to look for it. */
export const withoutAdvice = (failure: unknown) => (failure instanceof LostAnswer ? failure.reason : failure)
