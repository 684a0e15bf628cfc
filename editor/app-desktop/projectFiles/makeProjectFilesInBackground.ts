import { makeProjectFiles, type ProjectFile, type ProjectFilesRequest } from './makeProjectFiles';

/** In bytes: shorter projects are written before a worker has started. */
const longProject = 500_000;

/** The texts of a large project take longer to write than the project itself: the page goes on meanwhile. */
export async function makeProjectFilesInBackground(request: ProjectFilesRequest): Promise<ProjectFile[]> {
  if (request.json.length < longProject) return makeProjectFiles(request);
  const worker = new Worker(new URL('./makeProjectFiles.worker.ts', import.meta.url), { type: 'module' });
  const files = new Promise<ProjectFile[]>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<ProjectFile[]>) => resolve(data);
    worker.onerror = ({ message }) =>
      reject(new Error(message || 'The files of the project could not be prepared.'));
    worker.postMessage(request, [request.json.buffer]);
  });
  return files.finally(() => worker.terminate());
}
