import { isDesktop, optionalRequire } from '../optionalRequire';
import { ProductConfig, setting } from '../ProductConfig';
import { EditorWindow } from '../window/EditorWindow';

/** The online services and their file hosts, each with its path below the services' base URL. */
const servicePaths = {
  user: '/user',
  usage: '/usage',
  build: '/build',
  release: '/release',
  asset: '/asset',
  analytics: '/analytics',
  game: '/game',
  play: '/play',
  shop: '/shop',
  project: '/project',
  generation: '/generation',
  /** The WebSocket that tells the editor who signed in in the system's browser. */
  authorization: '/authorization',
  /** The page on which users sign in with the account of another service. */
  signInPage: '/sign-in',
  gamesWebsite: '/website',
  projectResources: '/files/project-resources',
  privateAssets: '/files/private-assets',
  privateGameTemplates: '/files/private-game-templates',
  publicAssets: '/files/public-assets',
  assetsDatabase: '/files/assets-database',
  examples: '/files/examples',
  aiPublicResources: '/files/ai',
  builds: '/files/builds',
  gamePreviews: '/files/game-previews',
  /** A site for videos: the links to them, its player, and its still images. */
  videoLinks: '/videos/links',
  videoPlayer: '/videos/player',
  videoPictures: '/videos/pictures',
};
export type ServiceName = keyof typeof servicePaths;

/** "privateAssets" has the setting KELVARO_PAGE_PRIVATE_ASSETS_URL, for a build whose hosts aren't all one. */
const ownUrls = Object.fromEntries(
  Object.keys(servicePaths).map((name) => [
    name,
    setting(`${name.replace(/[A-Z]/g, '_$&').toUpperCase()}_URL`).replace(/\/+$/, ''),
  ]),
);

/**
 * Programmers of the generation service start the editor with "--generation-api-url" to try their own. Not in a browser,
 * where anybody can write a link with it.
 */
function getTriedUrl(name: ServiceName): string {
  const isTried = name === 'generation' && isDesktop && EditorWindow.isDev();
  const url = isTried && EditorWindow.getArguments()['generation-api-url'];
  return typeof url === 'string' ? url.replace(/\/+$/, '') : '';
}

/** The URL of a service, without a "/" at its end. Empty when this run of the editor doesn't have it. */
export const getServiceUrl = (name: ServiceName): string =>
  getTriedUrl(name) ||
  ownUrls[name] ||
  (ProductConfig.servicesUrl && ProductConfig.servicesUrl + servicePaths[name]);

/**
 * Whether a service is there. Ask for the very service that the code needs, and each time: not when a module is loaded.
 */
export const hasService = (name: ServiceName): boolean => getServiceUrl(name) !== '';

/** Returns what follows the URL of a service, or null for all other URLs. */
export function getPathOnService(name: ServiceName, url: string): string | null {
  const baseUrl = getServiceUrl(name);
  if (!baseUrl || !URL.canParse(url)) return null;
  const { href } = new URL(url);
  const start = `${new URL(baseUrl).href.replace(/\/$/, '')}/`;
  return href.startsWith(start) ? href.slice(start.length) : null;
}

/** The response of the desktop app's local server, cached. */
let servedTemplatesUrl: string | null | undefined;

/** Where the main process serves the starter templates. Null in a browser. */
function getServedTemplatesUrl(): string | null {
  if (servedTemplatesUrl === undefined) {
    try {
      servedTemplatesUrl = optionalRequire('channels')?.sendSync('bundled-templates-base-url') ?? null;
    } catch (error) {
      console.error('Unable to ask where the starter templates are served:', error);
      servedTemplatesUrl = null;
    }
  }
  return servedTemplatesUrl;
}

/** Where the starter templates are. */
export const getTemplatesBaseUrl = (): string =>
  getServedTemplatesUrl() ?? new URL('templates/', window.location.href).href;

/** Whether a server answers the URL that the program itself uses, and not only a project: it may be on this computer. */
export function isOwnServer(url: string): boolean {
  const own = [
    ...Object.values(ownUrls),
    ProductConfig.servicesUrl,
    ProductConfig.platformApiUrl,
    getTemplatesBaseUrl(),
  ];
  const { protocol, origin } = new URL(url);
  // No server answers a "blob:" URL, whose origin is that of the page.
  return protocol !== 'blob:' && own.some((server) => !!server && new URL(server).origin === origin);
}

/** What users, sellers and games have uploaded is elsewhere, though it may be on the same server. */
const publishedFiles = ['publicAssets', 'assetsDatabase', 'examples'] satisfies ServiceName[];

/** Whether a file comes from those who publish the program. */
export function isPublishedFile(url: string): boolean {
  const templatesUrl = getServedTemplatesUrl();
  return (
    (!!templatesUrl && new URL(url).href.startsWith(templatesUrl)) ||
    publishedFiles.some((name) => getPathOnService(name, url) !== null)
  );
}
