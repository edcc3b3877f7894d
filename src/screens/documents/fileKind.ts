import { mdiFile, mdiFileExcel, mdiFileImage, mdiFileWord } from '@quasar/extras/mdi-v7'

/** What shows as a picture here. Anything else is opened by whatever the device has for it. */
export const isPicture = (name: string) => /\.(jpe?g|png)$/i.test(name)

export function fileIcon(name: string) {
  if (isPicture(name)) return mdiFileImage
  if (/\.docx?$/i.test(name)) return mdiFileWord
  return /\.xlsx?$/i.test(name) ? mdiFileExcel : mdiFile
}
