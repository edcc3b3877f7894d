let channel: BroadcastChannel | undefined
const open = () => (channel ??= new BroadcastChannel('sign-out'))

/** Between the tabs of this client, which hold the same sign-in: it ends in all of them. */
export const signOutChannel = {
  tell: (username: string) => open().postMessage(username),
  listen: (hear: (username: string) => void) => (open().onmessage = ({ data }) => hear(data)),
}
