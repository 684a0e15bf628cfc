import { isLoopbackUrl } from './browser/isLoopbackUrl';
import { desktopModules } from './desktopBridge';

/**
 * What the editor page knows about its product. The shell has a record of its own (`app/`): product name and
 * deep-link scheme agree.
 *
 * The URLs are settings of the build: environment variables, or lines of a `.env` file.
 */
export const setting = (name: string): string => import.meta.env[`KELVARO_PAGE_${name}`] ?? '';
const withoutTrailingSlashes = (url: string): string => url.replace(/\/+$/, '');

declare global {
  /** In a browser, whoever serves the page may set these before its scripts run, as tests do. */
  var kelvaroServers: { servicesUrl?: string; platformUrl?: string } | undefined;
}

/** Servers on this computer, with which one build can be run: `npm run services` starts them. */
const localServers = desktopModules?.info ?? globalThis.kelvaroServers ?? {};
const localOrBuilt = (localUrl: string | undefined, name: string): string =>
  withoutTrailingSlashes(localUrl && isLoopbackUrl(localUrl) ? localUrl : setting(name));

const platformApiUrl = localOrBuilt(localServers.platformUrl, 'PLATFORM_API_URL');
/** The local platform also shows its games, and the web editor: on the same port, at hosts of their own. */
const getLocalHost = (name: string): string =>
  localServers.platformUrl && isLoopbackUrl(localServers.platformUrl)
    ? `http://${name}.localhost:${new URL(localServers.platformUrl).port}`
    : '';
const gamesPlayBaseUrl = withoutTrailingSlashes(setting('GAMES_PLAY_URL'));

/** Where the app's own web service offers the desktop installers. */
const installerUrl = (fileName: string): string =>
  platformApiUrl && `${platformApiUrl}/downloads/${fileName}`;

export const ProductConfig = {
  productName: 'Kelvaro',
  productDescription: 'No-code game editor',
  /** The games platform uses it, too: published games have their pages there. */
  websiteUrl: getLocalHost('games') || withoutTrailingSlashes(setting('WEBSITE_URL')),
  docsUrl: setting('DOCS_URL'),
  /** An article on the market for small games, for people who think about a course. */
  industryArticleUrl: setting('INDUSTRY_ARTICLE_URL'),
  /** The web variant, to which links lead that are for people without the desktop application. */
  webEditorUrl: getLocalHost('editor') || setting('WEB_EDITOR_URL'),
  /** Where users of the web variant get the desktop application. */
  downloadPageUrl: setting('DOWNLOAD_PAGE_URL'),
  /** Developers of the store try it out before it is open: with "1", each purchase asks for the password. */
  hasStorePassword: setting('HAS_STORE_PASSWORD') === '1',
  /** What users agree to when they create an account. */
  termsUrl: setting('TERMS_URL'),
  /** The address to which teachers write when something is wrong with their class. */
  educationSupportEmail: setting('EDUCATION_SUPPORT_EMAIL'),
  /** Where the maker's community is. What leads to one that isn't set isn't shown, or is plain text. */
  communityUrls: {
    repository: setting('REPOSITORY_URL'),
    twitter: setting('TWITTER_URL'),
    youtube: setting('YOUTUBE_URL'),
    tiktok: setting('TIKTOK_URL'),
    discord: setting('DISCORD_URL'),
    forum: setting('FORUM_URL'),
    /** Where users propose their own games as examples, and what they have written as tutorials. */
    exampleSubmission: setting('EXAMPLE_SUBMISSION_URL'),
    tutorialSubmission: setting('TUTORIAL_SUBMISSION_URL'),
    /** The extensions that users have made, also those that nobody has reviewed. */
    extensionList: setting('EXTENSION_LIST_URL'),
    /** All releases, with their notes. */
    releases: setting('RELEASES_URL'),
    themesGuide: setting('THEMES_GUIDE_URL'),
    translationProject: setting('TRANSLATION_PROJECT_URL'),
    translationReports: setting('TRANSLATION_REPORTS_URL'),
  },
  desktopDownloadUrls: {
    mac: setting('MAC_DOWNLOAD_URL') || installerUrl('Kelvaro-0.2.1-mac-universal.dmg'),
    windows: setting('WINDOWS_DOWNLOAD_URL') || installerUrl('Kelvaro-0.2.1-win-x64-setup.exe'),
    linux: setting('LINUX_DOWNLOAD_URL'),
  },
  desktopAppProtocol: 'kelvaro',
  /** The hosted games site: empty, or a URL that ends with "/". */
  gamesPlayBaseUrl: gamesPlayBaseUrl && `${gamesPlayBaseUrl}/`,
  /** Where the web variant fetches the game runtime's files. */
  vnrtRootUrl: withoutTrailingSlashes(setting('RUNTIME_URL')),
  /** The app's own games platform. */
  platformApiUrl,
  /** The outside launchpad on which creators make coins for their games. Without a URL, nothing offers it. */
  launchpadName: setting('LAUNCHPAD_NAME') || 'Kova',
  launchpadOrigin: localOrBuilt(localServers.platformUrl, 'LAUNCHPAD_URL'),
  /** For users of the web variant who have no wallet yet. */
  walletDownloadUrls: {
    Phantom: setting('PHANTOM_DOWNLOAD_URL'),
    Solflare: setting('SOLFLARE_DOWNLOAD_URL'),
  },
  /** With these links, wallets of phones open a page in their own browser. */
  walletBrowseUrls: {
    Phantom: withoutTrailingSlashes(setting('PHANTOM_BROWSE_URL')),
    Solflare: withoutTrailingSlashes(setting('SOLFLARE_BROWSE_URL')),
  },
  /** The site that hosts the repositories to which extensions are submitted. */
  codeHostingUrl: withoutTrailingSlashes(setting('CODE_HOSTING_URL')),
  /** The base URL of the online services. Ask `hasService` for the one that you need. */
  servicesUrl: localOrBuilt(localServers.servicesUrl, 'SERVICES_URL'),
  /** Built-in extensions whose games need the services. */
  excludedExtensionNames: ['Leaderboards', 'PlayerAuthentication', 'Multiplayer'],
};
