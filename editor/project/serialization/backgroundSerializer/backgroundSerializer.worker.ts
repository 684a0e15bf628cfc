/** Writes projects as JSON while the page stays responsive. It has a core library of its own. */
import type { CoreLibrary } from '@core/initialize';
import { answerRequest } from './answerRequest';
import type { SerializationRequest } from './messages';

/** The page's folder: the build puts workers into a folder in it. */
const pageFolder = new URL('..', globalThis.location.href);

async function loadCoreLibrary(versionWithHash: string): Promise<CoreLibrary> {
  const locateFile = (name: string): string =>
    new URL(`${name}?cache-buster=${versionWithHash}`, pageFolder).href;
  await import(/* @vite-ignore */ locateFile('libVN.js'));
  if (!globalThis.initializeVarnothJs) throw new Error('Missing initializeVarnothJs in worker');
  return globalThis.initializeVarnothJs({ locateFile });
}

/** Loaded once, by the first request. */
let library: Promise<CoreLibrary> | undefined;

globalThis.onmessage = async ({ data: request }: MessageEvent<SerializationRequest>) => {
  const reply = await answerRequest(request, () => {
    library ??= loadCoreLibrary(request.versionWithHash);
    return library;
  });
  if (reply) globalThis.postMessage(reply);
};
