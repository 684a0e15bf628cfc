import { realpath } from 'node:fs/promises';
import { join, relative } from 'node:path';
import { type FSWatcher, watch } from 'chokidar';
import { partialFilePrefix } from '../files/partialFiles';
import type { Log } from '../log';

export interface WatchOptions {
  /** Parts of paths: whatever contains one of them is ignored. */
  ignore: string[];
}

/** Large folders that would overwhelm the watcher, and files that aren't complete yet. */
const alwaysIgnored = ['/node_modules', '/.git', `/${partialFilePrefix}`];

const withSlashes = (path: string) => path.replaceAll('\\', '/');

/** Watches the folders of open projects. */
export class LocalFilesystemWatcher {
  private readonly watchers = new Map<string, FSWatcher>();
  private lastSubscription = 0;

  constructor(private readonly log: Log) {}

  /**
   * Calls back with the path of each file that is added, changed or removed from now on, once it is written completely.
   * Returns the id of the subscription.
   */
  async setupWatcher(
    folderPath: string,
    callback: (path: string) => void,
    serializedOptions: string,
  ): Promise<string> {
    const { ignore }: WatchOptions = JSON.parse(serializedOptions);
    // Links are not followed: one to "/" would crawl the whole disk. Only the folder itself may be one.
    const realFolder = await realpath(folderPath).catch(() => folderPath);
    const asGiven = (path: string) => join(folderPath, relative(realFolder, path));
    const isIgnored = this.makeFilter(folderPath, ignore);
    const onChange = (path: string) => callback(asGiven(path));
    const watcher = watch(realFolder, {
      followSymlinks: false,
      ignored: (path) => isIgnored(asGiven(path)),
      ignoreInitial: true,
      awaitWriteFinish: { stabilityThreshold: 250, pollInterval: 100 },
    });
    watcher.on('add', onChange).on('change', onChange).on('unlink', onChange);
    watcher.on('error', (error) => this.log.error(`Error while watching ${folderPath}:`, error));
    const subscriptionId = String(++this.lastSubscription);
    this.watchers.set(subscriptionId, watcher);
    await new Promise<void>((resolve) => watcher.once('ready', resolve));
    return subscriptionId;
  }

  /** False when there is no such subscription. */
  async disableWatcher(subscriptionId: string): Promise<boolean> {
    const watcher = this.watchers.get(subscriptionId);
    this.watchers.delete(subscriptionId);
    await watcher?.close();
    return watcher !== undefined;
  }

  private makeFilter(folderPath: string, ignore: readonly string[]) {
    const fragments = ignore.map(withSlashes);
    const logged = new Set<string>();
    return (path: string): boolean => {
      const candidate = withSlashes(path);
      // The folder itself may be in one whose name is on the list.
      const inFolder = `/${withSlashes(relative(folderPath, path))}`;
      const isIgnored =
        fragments.some((fragment) => candidate.includes(fragment)) ||
        alwaysIgnored.some((fragment) => inFolder.includes(fragment));
      if (isIgnored && !logged.has(path)) {
        logged.add(path);
        this.log.info(`Local file watcher has ignored path "${path}".`);
      }
      return isIgnored;
    };
  }
}
