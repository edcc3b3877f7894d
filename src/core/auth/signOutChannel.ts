let channel: BroadcastChannel | undefined
const open = () => (channel ??= new BroadcastChannel('sign-out'))

interface News {
  username: string
  has: 'signed in' | 'signed out'
}

/**
 * Between the tabs of this client, which hold the same sign-in: it ends in all of them, when its person signs out and
 * when somebody else signs in.
 */
export const signOutChannel = {
  tell: (news: News) => open().postMessage(news),
  listen: (hear: (news: News) => void) => (open().onmessage = ({ data }) => hear(data)),
}
