import type { StorageProvider } from '@editor/storage/StorageProvider';
import { optionalRequire } from '@foundation/optionalRequire';
import { splitFolderNames } from './splitProject';

/** In milliseconds: programs write a file in several steps. */
const debounceTime = 200;

/** Tells of every file in the project's folder that was changed, but for those of the project itself. */
export const setupLocalResourcesWatcher: NonNullable<StorageProvider['setupResourcesWatcher']> = ({
  fileIdentifier,
  callback,
  options,
}) => {
  const channels = optionalRequire('channels')!;
  const { dirname, join, relative } = optionalRequire('path')!;
  const folder = dirname(fileIdentifier);
  /** Whatever contains one of these. The main process leaves the folders of version control and packages out. */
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
