/** The picture in a file as a JPEG's data URL, made as small as those that phones send. */
export async function scaledPicture(file: Blob, longestSide = 720, quality = 0.5) {
  const picture = await createImageBitmap(file).catch(() => {
    throw new Error('This file can not be shown as a picture.')
  })
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)

  const context = canvas.getContext('2d')
  if (!context) throw new Error('This browser can not draw pictures.')
  // In any other quality, letters and edges come out jagged.
  context.imageSmoothingQuality = 'high'
  // A JPEG would turn what is transparent black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  return canvas.toDataURL('image/jpeg', quality)
}
