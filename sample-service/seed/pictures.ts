import type { Records } from '../records.ts'

/** Keeps a drawing as a picture of its own. */
export const addPicture = ({ add }: Records, name: string, drawing: string) =>
  add('Document', { name: `${name}.svg`, isActive: true, file: `data:image/svg+xml;base64,${btoa(drawing)}` })
    .documentId

/** A machine or vehicle from the side, with a cab and a load area as high as given. */
export const drawVehicle = (color: string, cab: number, load: number) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 80"><path fill="#dfe8f0" d="M0 0h120v80H0z"/>
<path fill="#9aa7b2" d="M0 66h120v14H0z"/><path fill="${color}" d="M8 60V${60 - load}h66V${60 - cab}h24l14 18v${cab - 18}z"/>
<path fill="#eef6fc" d="M80 ${65 - cab}h15l8 12H80z"/><g fill="#26323d"><circle cx="30" cy="61" r="9"/><circle cx="92" cy="61" r="9"/></g></svg>`
