import { defineStore } from 'pinia'
import { UAParser } from 'ua-parser-js'
import { reactive, toRefs } from 'vue'

export interface DeviceInformation {
  /** What the user-agent parser found. */
  device: Partial<UAParser.IResult>
  deviceType: string
  isDesktop: boolean
  isMobile: boolean
  isPhone: boolean
  isTablet: boolean
  isIos: boolean
  isAndroid: boolean
}

export const useDevice = defineStore('device', () => {
  // Until the user agent has been read the client counts as a tablet.
  const information = reactive<DeviceInformation>({
    device: {},
    deviceType: 'mobile',
    isDesktop: false,
    isMobile: true,
    isPhone: false,
    isTablet: true,
    isIos: false,
    isAndroid: false,
  })

  async function getDeviceInformation(): Promise<DeviceInformation> {
    if (information.device.ua === navigator.userAgent) return information
    const device = new UAParser(navigator.userAgent).getResult()
    const { type } = device.device
    const system = type ? device.os.name : undefined
    return Object.assign(information, {
      device,
      deviceType: type ?? 'desktop',
      isDesktop: !type,
      isMobile: !!type,
      isPhone: type === 'mobile' || type === 'embedded',
      isTablet: type === 'tablet' || type === 'smarttv',
      // Most iPads call themselves Macs. A real one has no type.
      isIos: system === 'iOS' || system === 'iPadOS' || system === 'Mac OS',
      isAndroid: system === 'Android',
    })
  }

  return { ...toRefs(information), getDeviceInformation }
})
