interface Session {
  accessToken: () => string | null
  /**
   * Another token of the same person, for a request that was refused with this one; null when their sign-in has ended.
   * Rejects when the authorization server can't be reached.
   */
  renewToken: (refused: string) => Promise<string | null>
}

/**
 * What the http clients need of the signed-in session. The auth store fills it in, so that they never import a store:
 * the store itself speaks through them.
 */
export const session: Session = {
  accessToken: () => null,
  renewToken: async () => null,
}
