import { dateTime } from '../../core/formats'

/** What people read for the name of a file. Photos are named by the time alone, in milliseconds. */
export function fileTitle(name: string) {
  const [photo, taken, uploaded = taken] = /^(\d{13})\d*(?:-(\d{13}))?(?:\.jpe?g|\.png)?$/i.exec(name) ?? []
  return photo ? `Photo ${dateTime(new Date(Number(uploaded)))}` : name
}
