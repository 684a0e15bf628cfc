import { join } from 'node:path';
import { FolderLock } from '../system/FolderLock';
import { type BrowserListener, type BrowserOptions, BrowserProcess } from './BrowserProcess';

interface BrowsersOptions extends Pick<BrowserOptions, 'applicationName' | 'program' | 'hostRule'> {
  /** Each partition has a folder in it. */
  folder: string;
}

/** The running browsers: one for each storage partition that has a window open. */
export class Browsers {
  private readonly running = new Map<string, Promise<BrowserProcess>>();

  constructor(
    private readonly options: BrowsersOptions,
    private readonly listener: BrowserListener,
  ) {}

  /** Opens a window in the partition's browser, which it starts when there is none. One at a time. */
  async open(partition: string, url: string, isHeadless: boolean): Promise<BrowserProcess> {
    const former = this.running.get(partition)?.catch(() => null) ?? Promise.resolve(null);
    const browser = former.then(async (running) => {
      if (!running?.isRunning) return this.start(partition, url, isHeadless);
      try {
        await running.open(url);
        return running;
      } catch (error) {
        // Its last window was closed just now: once it has flushed its storage, a new one takes its place.
        if (!(await running.hasEnded())) throw error;
        return this.start(partition, url, isHeadless);
      }
    });
    this.running.set(partition, browser);
    return browser;
  }

  /** The partition's browser, when it runs. */
  async get(partition: string): Promise<BrowserProcess | null> {
    const browser = await this.running.get(partition)?.catch(() => null);
    return browser?.isRunning ? browser : null;
  }

  async getAny(): Promise<BrowserProcess | null> {
    for (const partition of this.running.keys()) {
      const browser = await this.get(partition);
      if (browser) return browser;
    }
    return null;
  }

  async closeAll(): Promise<void> {
    await Promise.all(
      [...this.running.values()].map((browser) =>
        browser.then(
          (running) => running.close(),
          () => {},
        ),
      ),
    );
  }

  private async start(partition: string, url: string, isHeadless: boolean): Promise<BrowserProcess> {
    const { folder, ...options } = this.options;
    const { profile, lock } = await takeProfile(join(folder, partition.replace(/[^\w-]+/g, '-')));
    return BrowserProcess.start({ ...options, profile, lock, isHeadless }, url, this.listener);
  }
}

/**
 * A profile can only be used by one browser at a time. If another process of the app holds it, such as a command-line
 * run next to an open editor, the next free profile is used, with its own storage.
 */
async function takeProfile(folder: string): Promise<{ profile: string; lock: FolderLock }> {
  for (let number = 1; ; number++) {
    const profile = number === 1 ? folder : `${folder}-${number}`;
    const lock = await FolderLock.take(profile);
    if (lock instanceof FolderLock) return { profile, lock };
  }
}
