export type State = 'working' | 'degraded' | 'down'

/** How long a service may take to count as working, and to count at all, in milliseconds. */
const BRISK = 2_000
const PATIENCE = 10_000

/** Finds out how a service is, and how many milliseconds a healthy answer took. */
export async function checkService(name: string, token: string): Promise<{ state: State; elapsed?: number }> {
  const start = performance.now()
  try {
    const answer = await fetch(`/api/${name.replace(' ', '').toLowerCase()}/health`, {
      headers: { accept: 'application/json', authorization: `Bearer ${token}` },
      cache: 'no-store',
      signal: AbortSignal.timeout(PATIENCE),
    })
    const body = await answer.text()
    const isHealthy = answer.status === 200 && (!body || JSON.parse(body).healthy === true)
    if (!isHealthy) return { state: 'down' }
    const elapsed = Math.round(performance.now() - start)
    return { state: elapsed > BRISK ? 'degraded' : 'working', elapsed }
  } catch {
    // No answer, or one that is no data.
    return { state: 'down' }
  }
}
