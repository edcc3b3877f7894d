interface Size {
  width: number
  height: number
}

/** In pixels of the page. */
export interface WindowPlace extends Size {
  left: number
  top: number
}

/** How a window tells its host where it stands. Its first place in the middle comes without a size. */
export interface PlaceReport {
  position: { left: number; top: number }
  size?: { w: number; h: number }
}

/**
 * The place nearest to the wanted one that lies inside the page: it may have been chosen on a larger screen. Without a
 * wish, the window stands in the middle.
 */
export function placeInside(page: Size, smallest: Size, wanted: Partial<WindowPlace>): WindowPlace {
  const width = Math.min(Math.max(wanted.width ?? 0, smallest.width), page.width)
  const height = Math.min(Math.max(wanted.height ?? 0, smallest.height), page.height)
  return {
    width,
    height,
    left: inside(wanted.left, page.width - width),
    top: inside(wanted.top, page.height - height),
  }
}

const inside = (wanted: number | undefined, most: number) =>
  wanted === undefined ? Math.round(most / 2) : Math.min(Math.max(wanted, 0), most)
