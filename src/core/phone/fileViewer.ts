import { readDataUri } from '../browser/readDataUri'
import { Warning } from '../messages'
import { isRecord } from '../values'

/** How Android says that no app of the phone takes files of the kind. */
const NO_APP = '8'

/** The name comes from elsewhere, and must not lead out of the folder. */
const plainName = (name: string) => name.replace(/[\\/:*?"<>|]/g, '-').replace(/^\.+/, '')

/** Hands a file to the app that the phone opens such files with. It goes there through our own cache. */
export async function openInViewer(file: Blob, fileName: string) {
  const [{ Directory, Filesystem }, { FileOpener }] = await Promise.all([
    import('@capacitor/filesystem'),
    import('@capacitor-community/file-opener'),
  ])
  const content = await readDataUri(file)
  const { uri } = await Filesystem.writeFile({
    path: plainName(fileName),
    data: content.slice(content.indexOf(',') + 1),
    directory: Directory.Cache,
  })
  try {
    await FileOpener.open({ filePath: uri, contentType: file.type.split(';')[0] })
  } catch (failure) {
    if (isRecord(failure) && failure.code === NO_APP) throw new Warning('No app on this phone opens such files.')
    throw failure
  }
}
