export interface OpenedWindow {
  close(): void
  /** Each address as it begins to load. Like the next two, told of windows inside the phone shell only. */
  onLoadStart(listener: (url: string) => void): void
  /** The page can't be shown, in words. */
  onLoadError(listener: (message: string) => void): void
  /** The window has gone, other than by `close`. */
  onExit(listener: () => void): void
  /** The browser's own window, outside the phone shell. */
  window?: Window
}
