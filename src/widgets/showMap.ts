import { Browser, icon, map, marker, tileLayer } from 'leaflet'
import 'leaflet/dist/leaflet.css'
import pin2x from 'leaflet/dist/images/marker-icon-2x.png'
import pin from 'leaflet/dist/images/marker-icon.png'
import shadow from 'leaflet/dist/images/marker-shadow.png'
import { isMotionReduced } from '../core/browser/motion'
import { deployment } from '../core/deployment'

const ZOOM = 12

/** Draws a map with a marker in its middle into the element. Returns what takes it away again. */
export function showMap(element: HTMLElement, position: [latitude: number, longitude: number]) {
  const shown = map(element, {
    center: position,
    zoom: ZOOM,
    zoomControl: false,
    zoomAnimation: !isMotionReduced(),
    // The thumb or the wheel that scrolls the page must not be caught by the map.
    dragging: !Browser.mobile,
    scrollWheelZoom: false,
  })
  shown.attributionControl.setPrefix(false)

  tileLayer(deployment.mapTiles, {
    maxZoom: 19,
    attribution:
      '© <a href="https://www.openstreetmap.org/copyright" target="_blank" rel="noopener">OpenStreetMap</a> contributors',
  }).addTo(shown)
  marker(position, {
    icon: icon({
      iconUrl: pin,
      iconRetinaUrl: pin2x,
      shadowUrl: shadow,
      iconSize: [25, 41],
      iconAnchor: [12, 41],
    }),
    interactive: false,
    keyboard: false,
  }).addTo(shown)

  const sizes = new ResizeObserver(() => shown.invalidateSize())
  sizes.observe(element)
  return () => {
    sizes.disconnect()
    shown.remove()
  }
}
