import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { sha256 } from '@foundation/files/hashes';
import { isDesktop } from '@foundation/optionalRequire';
import { setting } from '@foundation/ProductConfig';

/** The module of the games website through which players pay. It is part of the editor's page, in browsers only. */
interface GamesMonetization {
  initialize(element: HTMLElement): Promise<void>;
  sendCommand(command: unknown): Promise<void>;
}

/** Settings of the build: nothing runs whose content isn't the expected one. */
const monetizationScript = {
  url: setting('GAMES_MONETIZATION_URL'),
  /** SHA-256, in hexadecimal digits. */
  digest: setting('GAMES_MONETIZATION_DIGEST'),
};

let loading: Promise<GamesMonetization | null> | null = null;

async function download(): Promise<GamesMonetization | null> {
  const response = await fetch(monetizationScript.url);
  const content = await response.arrayBuffer();
  if ((await sha256(content)) !== monetizationScript.digest.toLowerCase())
    throw new Error('The script is not the one that this version of the editor knows.');
  const url = URL.createObjectURL(new Blob([content], { type: 'text/javascript' }));
  try {
    const { default: main } = (await import(/* @vite-ignore */ url)) as { default?: GamesMonetization };
    await main?.initialize(document.body);
    return main ?? null;
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** Null in the desktop application, and where the build names no such script. All who ask share one download. */
export function loadGamesMonetizationScript(): Promise<GamesMonetization | null> {
  if (isDesktop || !monetizationScript.url) return Promise.resolve(null);
  loading ??= retryIfFailed({ times: 2 }, download).catch((error) => {
    console.error('Error while loading Varnoth Games Monetization:', error);
    loading = null;
    return null;
  });
  return loading;
}
