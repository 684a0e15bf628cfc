import { makeProjectFiles, type ProjectFilesRequest } from './makeProjectFiles';

self.onmessage = ({ data }: MessageEvent<ProjectFilesRequest>) => {
  const files = makeProjectFiles(data);
  self.postMessage(files, { transfer: files.map(({ content }) => content.buffer) });
};
