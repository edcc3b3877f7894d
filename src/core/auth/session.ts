/**
 * What the http clients need of the signed-in session. The auth store fills it in, so that they never import a store:
 * the store itself speaks through them.
 */
export const session = {
  accessToken: (): string | null => null,
  signOut: async () => {},
}
