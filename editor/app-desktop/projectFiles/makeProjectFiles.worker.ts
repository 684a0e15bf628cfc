import { makeProjectFiles, type ProjectFile, type ProjectFilesRequest } from './makeProjectFiles';

self.onmessage = ({ data }: MessageEvent<ProjectFilesRequest>) => {
  // To make blobs of many megabytes takes long, so the page gets them ready.
  const files = makeProjectFiles(data).map(
    ({ reference, content }): ProjectFile => ({ reference, content: new Blob([content]) }),
  );
  self.postMessage(files);
};
