export interface IconPicture {
  viewBox: string
  path: string
  /** Fits the drawing into the view box. */
  transform?: string
}

/** The client's own set of named pictures. The names are stored in menus and settings. */
export const icons: Record<string, IconPicture> = {}
