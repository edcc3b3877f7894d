export interface Position {
  latitude: number
  longitude: number
}

/** In milliseconds. The person is asked first whether we may know, and may leave that unanswered. */
const PATIENCE = 8000

/** Where the device is, as far as it says so within some seconds. Never rejects: it is only ever noted beside the rest. */
export function currentPosition() {
  return new Promise<Position | undefined>((resolve) => {
    const giveUp = () => resolve(undefined)
    const { geolocation }: { geolocation?: Geolocation | null } = navigator
    if (!geolocation) return giveUp()
    setTimeout(giveUp, PATIENCE)
    geolocation.getCurrentPosition(({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }), giveUp, {
      timeout: PATIENCE,
    })
  })
}
