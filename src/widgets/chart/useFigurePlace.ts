import { onMounted, type Ref } from 'vue'
import { holdInSight } from '../../core/browser/holdInSight'

/** Kept with the page in the browser's history: whoever comes back from the records of a figure finds it again. */
const rememberFigure = (address?: string) => history.replaceState({ ...history.state, figure: address }, '')

/** Brings the figure that the person has followed back into sight, unless they have already begun something else. */
export function useFigurePlace(chart: Readonly<Ref<HTMLElement | null>>) {
  onMounted(() => {
    const links = [...(chart.value?.querySelectorAll('a') ?? [])]
    const link = links.find((one) => one.getAttribute('href') === history.state?.figure)
    const screen = link?.closest('.screen-body, .container')
    if (!link || !screen) return
    // The next time the chart is drawn, nobody has come back.
    rememberFigure()
    if (screen.scrollTop || screen.contains(document.activeElement)) return
    link.focus({ preventScroll: true })
    holdInSight(link, screen)
  })
  return rememberFigure
}
