/** What the main process and the packaging know about the product. The editor page has a record of its own. */
export const ProductConfig = {
  productName: 'Kelvaro',
  /** Shown to users. The engine version, which extensions are checked against, is separate. */
  productVersion: '0.2.1',
  productDescription: 'No-code game editor with Solana and optional token launches on an outside launch site',
  copyright: 'Copyright © Kelvaro contributors',
  /** Windows shows it in notifications. */
  appUserModelId: 'example.kelvaro.desktop',
  /** The same as `desktopAppProtocol` of the page's record. */
  deepLinkScheme: 'kelvaro',
  /** Where the engine maker's cloud keeps the resources of projects. The cloud's login goes nowhere else. */
  cloudDomain: 'varnoth-resources.example',
  /** One of the services that the AI game creator offers for API keys. It isn't listed while this is empty. */
  zukkoDomain: '',
  /** The legacy update feed. Signed releases don't need it. */
  autoUpdateEnabled: false as boolean,
  discordRichPresenceEnabled: false as boolean,
  discordApplicationId: '',
};
