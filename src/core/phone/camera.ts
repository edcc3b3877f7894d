import { isPhoneShell } from './shell'

interface CameraOptions {
  /** 0 to 100. */
  quality?: number
  /** Larger pictures are scaled down to fit. */
  targetWidth?: number
  targetHeight?: number
  /** Turns the picture upright. */
  correctOrientation?: boolean
  /** Keeps a picture that was taken on the phone as well. */
  saveToPhotoAlbum?: boolean
  sourceType?: 'camera' | 'library'
}

/** Takes pictures with the phone's camera, or out of its library. */
export class VantrelCamera {
  private readonly options: CameraOptions

  constructor(options: CameraOptions = {}) {
    this.options = {
      quality: 50,
      targetWidth: 720,
      targetHeight: 720,
      correctOrientation: true,
      saveToPhotoAlbum: true,
      ...options,
    }
  }

  /** A JPEG as a data URL; undefined when the person has gone back without one. Rejects when the phone refuses. */
  async open() {
    const { sourceType, quality, targetWidth: width, targetHeight: height, correctOrientation } = this.options
    if (!sourceType) throw new Error('VantrelCamera: SourceType not defined in options')
    if (!isPhoneShell()) throw new Error('VantrelCamera cannot be used outside the phone shell.')

    const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
    try {
      const { dataUrl } = await Camera.getPhoto({
        quality,
        width,
        height,
        correctOrientation,
        saveToGallery: this.options.saveToPhotoAlbum,
        resultType: CameraResultType.DataUrl,
        source: sourceType === 'camera' ? CameraSource.Camera : CameraSource.Photos,
      })
      return dataUrl
    } catch (failure) {
      // Only the plugin's words tell that the person has gone back.
      if (failure instanceof Error && failure.message.startsWith('User cancelled')) return
      throw failure
    }
  }

  launchCamera() {
    return new VantrelCamera({ ...this.options, sourceType: 'camera' }).open()
  }

  selectFromPhotoLibrary() {
    return new VantrelCamera({ ...this.options, sourceType: 'library' }).open()
  }
}
