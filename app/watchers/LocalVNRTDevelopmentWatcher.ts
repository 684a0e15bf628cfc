import { type FSWatcher, watch } from 'chokidar';
import type { Log } from '../log';

const quietTime = 100;

/** Reports changes of the game runtime during development of the editor. */
export class LocalVNRTDevelopmentWatcher {
  private watcher: FSWatcher | null = null;
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly folder: string,
    private readonly log: Log,
    private readonly onRuntimeUpdated: () => void,
  ) {}

  setup(): void {
    if (this.watcher) {
      this.log.info('VNRT changes watcher already set up - skipping.');
      return;
    }
    const start = performance.now();
    this.watcher = watch(this.folder, { ignoreInitial: true, awaitWriteFinish: true })
      .on('all', () => this.tellWhenQuiet())
      .on('error', (error) => this.log.error("Can't set up a watcher for VNRT changes:", error))
      .on('ready', () => {
        const elapsed = (performance.now() - start).toFixed(2);
        this.log.info(`Watchers for VNRT changes installed in ${elapsed}ms.`);
      });
  }

  async close(): Promise<void> {
    if (!this.watcher) return;
    this.log.info('Closing VNRT changes watcher.');
    clearTimeout(this.timer);
    const { watcher } = this;
    this.watcher = null;
    await watcher.close();
  }

  private tellWhenQuiet(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => {
      this.log.info('VNRT watcher found a change.');
      this.onRuntimeUpdated();
    }, quietTime);
  }
}
