import down from './down.svg'
import working from './working.svg'

/** How long a service may take to answer, in milliseconds. */
const PATIENCE = 10_000

/** Whatever the service says of itself counts; the web page that a host or a network sends in its place doesn't. */
async function isAnswering(service = '') {
  try {
    const signal = AbortSignal.timeout(PATIENCE)
    const answer = await fetch(`/api/${service}/health`, { credentials: 'omit', cache: 'no-store', signal })
    return answer.ok && !answer.headers.get('content-type')?.startsWith('text/html')
  } catch {
    return false
  }
}

for (const status of document.images) {
  void isAnswering(status.dataset.service).then((isWorking) =>
    Object.assign(status, isWorking ? { src: working, alt: 'Working' } : { src: down, alt: 'Down' }),
  )
}
