import type { StorageProvider } from '@editor/storage/StorageProvider';
import { optionalRequire } from '@foundation/optionalRequire';
import { splitFolderNames } from './splitProject';

/** In milliseconds. Changes are collected: each report makes the editor load all images on the screen again. */
const reportInterval = 200;

/** Reports every changed file in the project's folder, except the project's own files. */
export const setupLocalResourcesWatcher: NonNullable<StorageProvider['setupResourcesWatcher']> = ({
  fileIdentifier,
  callback,
  options,
}) => {
  const channels = optionalRequire('channels')!;
  const { dirname, join, relative } = optionalRequire('path')!;
  const folder = dirname(fileIdentifier);
  /** Ignores paths that contain one of these. The main process also ignores `.git` and `node_modules`. */
  const ignore = [
    '/.DS_Store',
    fileIdentifier,
    ...(options?.isProjectSplitInMultipleFiles
      ? splitFolderNames.map((name) => `${join(folder, name)}/`)
      : []),
  ];

  const changedPaths = new Set<string>();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const report = () => {
    timer = undefined;
    const paths = [...changedPaths];
    changedPaths.clear();
    for (const path of paths) callback({ identifier: relative(folder, path) });
  };
  const stopListening = channels.on('project-file-changed', (path) => {
    changedPaths.add(path);
    timer ??= setTimeout(report, reportInterval);
  });
  const subscription = channels.invoke('local-filesystem-watcher-setup', folder, JSON.stringify({ ignore }));
  subscription.catch((error) => console.error('Unable to watch the folder of the project:', error));

  return () => {
    stopListening();
    clearTimeout(timer);
    subscription.then(
      (subscriptionId) => channels.invoke('local-filesystem-watcher-disable', subscriptionId),
      () => {},
    );
  };
};
