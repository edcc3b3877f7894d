// The host of these pages may set whatever the README lists. Each line shows the value that holds without it.
window.fleetSettings = {
  // apiUrl: 'https://vantrel.example/api',
  // authorizationUrl: 'https://authentication.vantrel.example',
  // supportPhone: '+1 555 0100',
  // supportEmail: 'support@vantrel.example',
}
