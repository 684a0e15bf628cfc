import { packVersion } from './versionArchive';

/** In bytes: smaller projects are packed faster than a worker starts. */
const longProject = 500_000;

/** The archive of a large project takes long to check, so a worker does it. */
export async function packVersionInBackground(json: Blob): Promise<Blob> {
  if (json.size < longProject) return packVersion(json);
  const worker = new Worker(new URL('./packVersion.worker.ts', import.meta.url), { type: 'module' });
  const archive = new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Blob | string>) =>
      typeof data === 'string' ? reject(new Error(data)) : resolve(data);
    worker.onerror = ({ message }) => reject(new Error(message || 'The project could not be compressed.'));
    worker.postMessage(json);
  });
  return archive.finally(() => worker.terminate());
}
