import type { ProjectFile, ProjectFilesRequest } from './makeProjectFiles';

/** The texts of a large project take longer to write than the project itself: the page goes on meanwhile. */
export function makeProjectFilesInBackground(request: ProjectFilesRequest): Promise<ProjectFile[]> {
  const worker = new Worker(new URL('./makeProjectFiles.worker.ts', import.meta.url), { type: 'module' });
  const files = new Promise<ProjectFile[]>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<ProjectFile[]>) => resolve(data);
    worker.onerror = ({ message }) =>
      reject(new Error(message || 'The files of the project could not be prepared.'));
    worker.postMessage(request);
  });
  return files.finally(() => worker.terminate());
}
