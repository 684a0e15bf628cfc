import { makeProjectFiles, type ProjectFile, type ProjectFilesRequest } from './makeProjectFiles';

/** In bytes: smaller projects are written faster than a worker starts. */
const longProject = 500_000;

/** Formatting the files of a large project takes longer than serializing it, so a worker does it. */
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
