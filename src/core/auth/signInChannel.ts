/** The query with which the authorization server sends the person back: a code, or the reason why there is none. */
export type SignInAnswer = Record<string, string>

const open = () => new BroadcastChannel('sign-in')

/** How long a login page may take to answer, in milliseconds. */
const PATIENCE = 1_000

/**
 * The way from the window of the authorization server to the login page that opened it, where the two can't see each
 * other: some servers cut their window off. Only pages of this client hear of it.
 */
export const signInChannel = {
  /** Resolves to whether the login page that waits for this answer has taken it. */
  offer: (answer: SignInAnswer) =>
    new Promise<boolean>((resolve) => {
      const channel = open()
      const end = (isTaken: boolean) => {
        clearTimeout(patience)
        channel.close()
        resolve(isTaken)
      }
      const patience = setTimeout(() => end(false), PATIENCE)
      channel.onmessage = ({ data }) => {
        if (answer.state && data?.taken === answer.state) end(true)
      }
      channel.postMessage({ answer })
    }),

  /** Takes the answer to the request with that state. Gives what ends the waiting. */
  await(state: string, take: (answer: SignInAnswer) => void) {
    const channel = open()
    channel.onmessage = ({ data }) => {
      if (data?.answer?.state !== state) return
      channel.postMessage({ taken: state })
      take(data.answer)
    }
    return () => channel.close()
  },
}
