import { ApiService } from '../../../core/api/ApiService'
import { readDataUri } from '../../../core/browser/readDataUri'
import { newDocument } from '../../../core/newDocument'

/** A file that the service has taken, and what is in it. */
export interface StoredFile {
  name: string
  path: string
  /** The one with the names of the columns counts, too. */
  lines: number
}

const MEGABYTE = 1024 * 1024
const EXTENSION = /\.csv$/i

/** Why a file can't be imported. */
export function refusalOf({ name, size }: Pick<File, 'name' | 'size'>) {
  if (!EXTENSION.test(name)) return 'File type must be CSV.'
  if (size / MEGABYTE >= 6) return 'File size can not exceed 6MB!'
}

/** Empty lines don't count. */
const countLines = (text: string) => text.split('\n').filter(Boolean).length

/** The importer looks for a name without its extension, and adds that itself: in small letters. */
const stampedName = (name: string) => name.replace(EXTENSION, `-${Date.now()}.csv`)

export async function storeFile(file: File): Promise<StoredFile> {
  const [text, content] = await Promise.all([file.text(), readDataUri(file)])
  const document = { ...newDocument(file.name, content), name: stampedName(file.name) }
  const { data } = await ApiService.createDocument<{ name?: string; path?: string }>(document)
  return { name: data?.name ?? document.name, path: data?.path ?? document.path, lines: countLines(text) }
}
