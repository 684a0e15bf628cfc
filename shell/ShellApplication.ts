import type { Application, ApplicationEvents, FolderName } from './api';
import { Emitter } from './Emitter';
import { type Answered, FolderLock } from './system/FolderLock';
import { getFolder } from './system/folders';
import { registerProtocolClient } from './system/protocolClient';

interface ApplicationOptions {
  name: string;
  isPackaged: boolean;
  platform: string;
  launchCommand: string[];
  /** Ends the process. */
  endProcess: (exitCode: number) => void;
}

/** The interface of the host that shows the application's windows. */
interface Host {
  /** Asks every window to close. False when there is none. */
  closeWindows(): boolean;
  /** Releases everything that outlives the windows. */
  end(): Promise<void>;
}

type Launch = Omit<ApplicationEvents['second-instance'][0], 'answer'>;

export class ShellApplication implements Application {
  readonly events = new Emitter<ApplicationEvents>();
  readonly on = this.events.on;
  exitCode = 0;
  private lock: FolderLock | null = null;
  private isQuitting = false;
  private isEnding = false;

  constructor(
    private readonly options: ApplicationOptions,
    private readonly host: Host,
  ) {}

  get name(): string {
    return this.options.name;
  }

  get isPackaged(): boolean {
    return this.options.isPackaged;
  }

  getPath(folder: FolderName): string {
    return getFolder(folder, this.name, this.options.platform);
  }

  getLaunchCommand(): string[] {
    return this.options.launchCommand;
  }

  async requestSingleInstanceLock(data: unknown): Promise<Answered | null> {
    const taken = await this.takeLock(data, (message) =>
      // An instance launched from now on gets its own process, as soon as this one has released its storage.
      this.isEnding
        ? null
        : new Promise((answer) => this.events.emit('second-instance', { ...(message as Launch), answer })),
    );
    if (!(taken instanceof FolderLock)) return taken;
    this.lock = taken;
    return null;
  }

  async passToRunningInstance(data: unknown): Promise<Answered | null> {
    // Whoever finds the lock taken in this moment tries again.
    const taken = await this.takeLock(data, () => null);
    if (!(taken instanceof FolderLock)) return taken;
    taken.release();
    return null;
  }

  private takeLock(data: unknown, onMessage: (message: unknown) => unknown): Promise<FolderLock | Answered> {
    const launch: Launch = { commandLine: process.argv, workingDirectory: process.cwd(), data };
    return FolderLock.take(this.getPath('userData'), launch, onMessage);
  }

  setAsDefaultProtocolClient(scheme: string): Promise<boolean> {
    const { platform, launchCommand, name } = this.options;
    return registerProtocolClient(platform, { scheme, applicationName: name, launchCommand });
  }

  focus(): void {
    // A window that takes the focus takes it for the whole application.
  }

  quit(): void {
    this.isQuitting = true;
    if (!this.host.closeWindows()) void this.end();
  }

  /** The last window has closed. Listeners decide what happens now. */
  handleAllClosed(): void {
    this.isEnding = true;
    if (this.events.has('window-all-closed')) this.events.emit('window-all-closed');
    else if (this.isQuitting) void this.end();
  }

  exit(exitCode = this.exitCode): void {
    this.events.emit('quit', exitCode);
    // The browsers end when this process does.
    this.options.endProcess(exitCode);
  }

  private async end(): Promise<void> {
    await this.host.end();
    this.lock?.release();
    this.exit();
  }
}
