import { useDevice } from '../stores/device'

/** How the windows of the authorization server look and behave, for `openWindow`. */
export function windowFeatures({ hidden = false } = {}) {
  const { isIos, isAndroid } = useDevice()
  return [
    'location=no',
    'closebuttoncaption=Cancel',
    'closebuttoncolor=#002E5D',
    ...(hidden ? ['hidden=yes'] : []),
    ...(isIos ? ['cleardata=yes', 'hidenavigationbuttons=yes', 'usewkwebview=yes', 'enableViewportScale=no'] : []),
    // A hidden window ends a session, for which it needs that session's cookies.
    ...(isAndroid && !hidden ? ['clearcache=yes', 'clearsessioncache=yes'] : []),
    ...(isAndroid ? ['hardwareback=no', 'zoom=no'] : []),
  ].join(',')
}
