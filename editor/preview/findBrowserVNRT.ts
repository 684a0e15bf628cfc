import { loadOnce } from '@foundation/async/loadOnce';
import type { TextFile } from '@foundation/files/zipArchives';
import { ProductConfig } from '@foundation/ProductConfig';
import { getAppVersionWithHash } from '@foundation/version';

const page = '/Runtime/index.html';
const licence = '/Runtime/Electron/LICENSE.Varnoth.txt';

/** The templates that the exporter reads for each target. It only copies the rest of the runtime. */
const filesByTarget = {
  preview: [page],
  web: [page, licence],
  'facebook-instant-games': [
    '/Runtime/FacebookInstantGames/fbapp-config.json',
    '/Runtime/FacebookInstantGames/index.html',
    licence,
  ],
  cordova: [
    '/Runtime/Cordova/www/index.html',
    '/Runtime/Cordova/www/LICENSE.Varnoth.txt',
    '/Runtime/Cordova/config.xml',
    '/Runtime/Cordova/package.json',
  ],
  electron: [
    page,
    '/Runtime/Electron/main.js',
    '/Runtime/Electron/package.json',
    '/Runtime/Electron/steam.js',
    '/Runtime/Electron/steamPreload.js',
    licence,
  ],
};

export type RuntimeTarget = keyof typeof filesByTarget;

interface RuntimeIndex {
  /** The name of its folder. */
  version: string;
  /** The code of the modules that declare the built-in extensions, by their names. */
  declarations: Record<string, string>;
}

/** The build puts the runtime beside the page. */
const getRuntimeUrl = (): string => ProductConfig.vnrtRootUrl || new URL('VNRT', window.location.href).href;

/** That of the page's own version, read once: the site may be updated while the page starts, or is open. */
export const getRuntimeIndex = loadOnce<RuntimeIndex>(async () =>
  JSON.parse(await fetchText(`${getRuntimeUrl()}/index.json?cache-buster=${getAppVersionWithHash()}`)),
);
const getVNRTRoot = async (): Promise<string> => `${getRuntimeUrl()}/${(await getRuntimeIndex()).version}`;

export const fetchRuntimeText = async (path: string): Promise<string> =>
  fetchText((await getVNRTRoot()) + path);

async function fetchText(url: string): Promise<string> {
  const response = await fetch(url);
  if (response.ok) return response.text();
  console.error(`Error while downloading "${url}"`, response);
  throw new Error(`Error while downloading "${url}" (status: ${response.status})`);
}

/** Where the web variant finds the game runtime, with the templates of a target by their URL. */
export async function findBrowserVNRT(
  target: RuntimeTarget,
): Promise<{ vnrtRoot: string; filesContent: TextFile[] }> {
  const vnrtRoot = await getVNRTRoot();
  const filesContent = await Promise.all(
    filesByTarget[target].map(async (path) => ({
      filePath: vnrtRoot + path,
      text: await fetchRuntimeText(path),
    })),
  );
  return { vnrtRoot, filesContent };
}
