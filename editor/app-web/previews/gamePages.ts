/**
 * What the pages of running games get from this one. The service worker gives each an opaque origin, from which it can
 * reach neither the editor nor its files: it asks for those of its own game, by their paths.
 */

import { newUuid } from '@core/tables/uuid';
import type { BrowserFileSystem } from '@editor/export/browser/BrowserFileSystem';
import type { PreviewFolderName } from '@editor/preview/runPreviewExport';
import { readStoredPreviewFile } from '@editor/preview/storedPreviewFiles';
import { getOpenUrl } from '@foundation/files/boughtFiles';
import { isFileOfEditor } from '@foundation/files/editorSite';
import { fetchFile } from '@foundation/files/fetchFile';
import { addResourceTokenToUrl } from '@foundation/files/projectResourcesUrls';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { readSavedItems, saveItem } from './savedItems';

export type GamePageKind = PreviewFolderName;

/** Only the pages that this one has made know it: a game may lead to a website in the same window. */
const pageKey = newUuid();

interface KeptGame {
  savesOwner: string;
  /** By path: the text of a file, or the URL from which this page fetches it. */
  files: Map<string, { text: string } | { url: string }>;
}
const games = new Map<GamePageKind, KeptGame>();

/** Adds what an export has written to the game's files. Returns the text of its page, if that was written. */
export function keepGame(
  kind: GamePageKind,
  folder: string,
  exported: BrowserFileSystem,
  savesOwner: string,
  access: { urlPrefix: string } | null,
): string | undefined {
  const former = games.get(kind);
  // All windows of a project's game read from the same map, as they would from a folder: a hot reload can need files
  // that are new.
  const files: KeptGame['files'] = former?.savesOwner === savesOwner ? former.files : new Map();
  if (exported.clearedFolders.length > 0) files.clear();
  const getPath = (filePath: string) => filePath.slice(folder.length + 1);
  /** Once its ".." are resolved: the page also has the tokens of other projects. */
  const isOfProject = (url: string) =>
    access !== null && URL.canParse(url) && new URL(url).href.startsWith(access.urlPrefix);
  for (const { filePath, text } of exported.getAllTextFilesIn(`${folder}/`))
    files.set(getPath(filePath), { text });
  // The page of the game doesn't see the token.
  for (const { filePath, url } of exported.getAllUrlFilesIn(`${folder}/`))
    files.set(getPath(filePath), {
      url: isOfProject(url) ? addResourceTokenToUrl(url) : getOpenUrl(url),
    });
  games.set(kind, { savesOwner, files });
  return exported.getAllTextFilesIn(`${folder}/index.html`)[0]?.text;
}

/** The page of an exported game, changed so that its scripts are run by the sandbox's. */
export function makeSandboxedPage(html: string, sandboxScript: string): string {
  const page = new DOMParser().parseFromString(html, 'text/html');
  const scripts = [...page.querySelectorAll('script')].map((script) => {
    script.remove();
    const path = script.getAttribute('src');
    return path === null ? { code: script.text } : { path };
  });
  const start = page.createElement('script');
  // Nothing in it may look like the end of the script.
  const code = `${sandboxScript}\nvnrt.playInSandbox(${JSON.stringify(scripts)}, ${JSON.stringify(pageKey)});`;
  start.text = code.replaceAll('</', '<\\/').replaceAll('<!--', '<\\!--');
  page.body.append(start);
  return `<!doctype html>\n${page.documentElement.outerHTML}`;
}

/** Null if it is missing, and "lost" if the network or a server failed: the game then asks for it again. */
type Content = Blob | 'lost' | null;

async function readFile({ files }: KeptGame, path: string): Promise<Content> {
  const file = files.get(path);
  if (!file) return null;
  const content = 'text' in file ? new Blob([file.text]) : await fetchContent(path, file.url);
  // Stack traces and developer tools then show the path instead of a "blob:" URL.
  return content instanceof Blob && path.endsWith('.js')
    ? new Blob([content, `\n//# sourceURL=${encodeURI(path)}`])
    : content;
}

async function fetchContent(path: string, address: string): Promise<Content> {
  let isRemote = false;
  try {
    const url = new URL(address, window.location.href).href;
    const stored = readStoredPreviewFile(url);
    if (stored) return await stored;
    isRemote = url.startsWith('http');
    const response = await fetchFile(url, { credentials: isFileOfEditor(url) ? 'same-origin' : 'omit' });
    if (response.ok) return await response.blob();
    console.warn(`The preview lacks ${path}: ${address} answered ${response.status}.`);
    return response.status >= 500 ? 'lost' : null;
  } catch (error) {
    console.warn(`The preview lacks ${path}: ${address} can't be fetched.`, error);
    return isRemote ? 'lost' : null;
  }
}

export const isGamePage = (request: unknown): boolean =>
  SafeExtractor.extractStringProperty(request, 'command') === 'connectSandbox' &&
  SafeExtractor.extractStringProperty(request, 'key') === pageKey;

/** Answers the requests of a page that has just started. */
export function connectGamePage(kind: GamePageKind, port: MessagePort): void {
  const game = games.get(kind);
  if (!game) return;
  // Each gameplay test starts without saved games, and leaves none. Nothing plays in the scene editor.
  const owner = kind === 'preview' ? game.savesOwner : null;
  port.onmessage = async ({ data }: MessageEvent<unknown>) => {
    const extract = (name: string) => SafeExtractor.extractStringProperty(data, name);
    const kind = extract('kind');
    if (kind === 'file') {
      const requestId = SafeExtractor.extractNumberProperty(data, 'requestId');
      const content = await readFile(game, extract('path') ?? '');
      port.postMessage({ kind: 'file', requestId, content });
    } else if (kind === 'store' && owner) await saveItem(owner, extract('key') ?? '', extract('text'));
  };
  void (owner ? readSavedItems(owner) : Promise.resolve(new Map())).then((items) =>
    port.postMessage({ kind: 'storage', items }),
  );
}
