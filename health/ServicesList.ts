import { checkService, type State } from './checkService'
import degraded from './degraded.svg'
import down from './down.svg'
import { element } from './element'
import working from './working.svg'

const services = [
  'Accounting',
  'Analytics',
  'Assets',
  'Barcodes',
  'Auditing',
  'Contact Info',
  'Entities',
  'Fluid Usages',
  'Interactive Lists',
  'Inventory',
  'Locations',
  'Maintenance',
  'Measures',
  'Notifications',
  'Personnel',
  'Procurement',
  'Security',
  'Settings',
  'Sites',
  'Warranties',
]

/**
 * How many services are asked at once: all, unless the host speaks HTTP/1. Then browsers keep six connections to it, and
 * the wait of a seventh request would count as the service's own.
 */
function askedAtOnce() {
  const [page] = performance.getEntriesByType('navigation')
  const isShared = page && 'nextHopProtocol' in page && /^h[23]/.test(String(page.nextHopProtocol))
  return isShared ? services.length : 6
}

const states: Record<State, { icon: string; name: string }> = {
  working: { icon: working, name: 'Working' },
  degraded: { icon: degraded, name: 'Degraded' },
  down: { icon: down, name: 'Down' },
}

function ServiceDetail(service: string, token: string) {
  const time = element('small', {})
  const status = element('td', {}, element('span', { className: 'waiting', role: 'img', ariaLabel: 'Waiting' }))
  const row = element('tr', {}, element('th', { scope: 'row' }, element('div', {}, service, time)), status)
  const check = async () => {
    const { state, elapsed } = await checkService(service, token)
    if (elapsed !== undefined) time.textContent = `completed in ${elapsed}ms`
    status.replaceChildren(element('img', { src: states[state].icon, alt: states[state].name }))
    return state
  }
  return { row, check }
}

function Results(found: State[]) {
  const counts = Object.entries(states).map(([state, { icon, name }]) => {
    const count = found.filter((one) => one === state).length
    return element(
      'div',
      {},
      element('dt', {}, name),
      element('dd', {}, element('img', { src: icon, alt: '' }), String(count)),
    )
  })
  return element('section', {}, element('h2', {}, 'Results'), element('dl', {}, ...counts))
}

/** The services, each with its state once that is known, and how many there are of each state once all are. */
export function ServicesList(token: string) {
  const details = services.map((service) => ServiceDetail(service, token))
  const heads = ['Service', 'Status'].map((head) => element('th', { scope: 'col' }, head))
  const table = element(
    'table',
    {},
    element('thead', {}, element('tr', {}, ...heads)),
    element('tbody', {}, ...details.map(({ row }) => row)),
  )
  // The place of the results is there before its content: some screen readers pass by what comes along with it.
  const results = element('div', { role: 'status' })

  const found: State[] = []
  const waiting = details.values()
  const checkInTurn = async () => {
    for (const { check } of waiting) found.push(await check())
  }
  void Promise.all(Array.from({ length: askedAtOnce() }, checkInTurn)).then(() => results.append(Results(found)))
  return [table, results]
}
