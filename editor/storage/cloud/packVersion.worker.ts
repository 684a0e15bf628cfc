import { packVersion } from './versionArchive';

self.onmessage = async ({ data }: MessageEvent<Blob>) =>
  self.postMessage(await packVersion(data).catch((error: Error) => error.message));
