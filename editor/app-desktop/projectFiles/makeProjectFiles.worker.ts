import { makeProjectFiles, type ProjectFile, type ProjectFilesRequest } from './makeProjectFiles';

self.onmessage = ({ data }: MessageEvent<ProjectFilesRequest>) => {
  // Creating large blobs is slow, so the worker does it for the page.
  const files = makeProjectFiles(data).map(
    ({ reference, content }): ProjectFile => ({ reference, content: new Blob([content]) }),
  );
  self.postMessage(files);
};
