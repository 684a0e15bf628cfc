/**
 * What the editor page knows about its product. The shell has a record of its own (`app/`): product name and
 * deep-link scheme agree.
 *
 * The URLs are settings of the build: environment variables, or lines of a `.env` file.
 */
const setting = (name: string): string => import.meta.env[`KELVARO_PAGE_${name}`] ?? '';
const withoutTrailingSlashes = (url: string): string => url.replace(/\/+$/, '');
const isDevelopmentBuild = import.meta.env.DEV;

const platformApiUrl = setting('PLATFORM_API_URL') || (isDevelopmentBuild ? 'http://localhost:8787' : '');
const gamesSite = setting('GAMES_PLAY_URL');
const gamesPlayBaseUrl = gamesSite || 'http://localhost:5180/';
const editorUrl =
  setting('EDITOR_URL') || (isDevelopmentBuild ? 'http://localhost:3000' : 'https://editor.kelvaro.example');

/** Where the app's own web service offers the desktop installers. */
const installerUrl = (fileName: string): string =>
  platformApiUrl && `${withoutTrailingSlashes(platformApiUrl)}/downloads/${fileName}`;

export const ProductConfig = {
  productName: 'Kelvaro',
  productDescription: 'No-code game editor',
  websiteUrl: setting('WEBSITE_URL'),
  docsUrl: setting('DOCS_URL'),
  desktopDownloadUrls: {
    mac: setting('MAC_DOWNLOAD_URL') || installerUrl('Kelvaro-0.2.1-mac-universal.dmg'),
    windows: setting('WINDOWS_DOWNLOAD_URL') || installerUrl('Kelvaro-0.2.1-win-x64-setup.exe'),
    linux: setting('LINUX_DOWNLOAD_URL'),
  },
  desktopAppProtocol: 'kelvaro',
  /** The hosted games site. Always ends with "/". */
  gamesPlayBaseUrl: gamesPlayBaseUrl.endsWith('/') ? gamesPlayBaseUrl : `${gamesPlayBaseUrl}/`,
  /** Whether the build names a games site. */
  hasGamesSite: gamesSite !== '',
  /** Where the web variant fetches the game runtime's files. */
  vnrtRootUrl: withoutTrailingSlashes(setting('RUNTIME_URL')),
  /** The app's own games platform. */
  platformApiUrl: withoutTrailingSlashes(platformApiUrl),
  editorUrl: withoutTrailingSlashes(editorUrl),
  /** The site that hosts the repositories to which extensions are submitted. */
  codeHostingUrl: withoutTrailingSlashes(setting('CODE_HOSTING_URL')),
  /** Switches every use of the engine maker's online services. */
  onlineServicesEnabled: false as boolean,
  /** Built-in extensions that need the online services: left out while these are off. */
  excludedExtensionNames: ['Leaderboards', 'PlayerAuthentication', 'Multiplayer'],
};
