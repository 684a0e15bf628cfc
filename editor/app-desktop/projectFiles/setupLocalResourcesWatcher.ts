import type { StorageProvider } from '@editor/storage/StorageProvider';
import { optionalRequire } from '@foundation/optionalRequire';
import { splitFolderNames } from './splitProject';

/** Debounce in milliseconds: programs write a file in several steps. */
const debounceTime = 200;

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

  const timers = new Map<string, ReturnType<typeof setTimeout>>();
  const stopListening = channels.on('project-file-changed', (path) => {
    clearTimeout(timers.get(path));
    const tell = () => {
      timers.delete(path);
      callback({ identifier: relative(folder, path) });
    };
    timers.set(path, setTimeout(tell, debounceTime));
  });
  const subscription = channels.invoke('local-filesystem-watcher-setup', folder, JSON.stringify({ ignore }));
  subscription.catch((error) => console.error('Unable to watch the folder of the project:', error));

  return () => {
    stopListening();
    for (const timer of timers.values()) clearTimeout(timer);
    subscription.then(
      (subscriptionId) => channels.invoke('local-filesystem-watcher-disable', subscriptionId),
      () => {},
    );
  };
};
