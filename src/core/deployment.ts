/** What differs from one deployment to the next. `settings.js` beside the page may replace each of them. */
const defaults = {
  /** The domain under which the service and its stages are hosted. */
  hostedDomain: 'vantrel.example',
  apiUrl: 'https://vantrel.example/api',
  authorizationUrl: 'https://authentication.vantrel.example',
  clientId: 'Vantrel7Mobile',
  /** First label of the hosts that serve pages to be printed as reports. */
  reportLabel: 'reports',
  /** Where the phone shell serves the pages from, and where the sign-in page sends a phone back to. */
  appScheme: 'capacitor:',
  appHost: 'app.vantrel.example',
  /** Where maps find their pictures, by zoom level and place. */
  mapTiles: 'https://{s}.tile.openstreetmap.org/{z}/{x}/{y}.png',
  /** Asks the service for each schema and card anew, for whoever is working on their definitions. */
  disableCachedEntities: false,
  supportPhone: '+1 555 0100',
  supportEmail: 'support@vantrel.example',
  feedbackEmail: 'feedback@vantrel.example',
  website: 'www.vantrel.example',
  /** The maker's pages elsewhere, linked on the help page unless left empty. */
  twitterUrl: 'https://www.vantrel.example/twitter',
  youtubeUrl: 'https://www.vantrel.example/youtube',
  linkedinUrl: 'https://www.vantrel.example/linkedin',
  facebookUrl: 'https://www.vantrel.example/facebook',
  termsOfService: '/static/Keld_TOS.pdf',
  privacyPolicy: '/static/Keld_PrivacyPolicy.html',
}

declare global {
  interface Window {
    fleetSettings?: Partial<typeof defaults>
  }
}

export const deployment = { ...defaults, ...window.fleetSettings }
