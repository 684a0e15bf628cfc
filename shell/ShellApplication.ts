import type { Application, ApplicationEvents, FolderName } from './api';
import { Emitter } from './Emitter';
import { FolderLock } from './system/FolderLock';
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

interface Launch {
  commandLine: string[];
  workingDirectory: string;
  data: unknown;
}

export class ShellApplication implements Application {
  readonly events = new Emitter<ApplicationEvents>();
  readonly on = this.events.on;
  /** The default exit code. */
  exitCode = 0;
  private lock: FolderLock | null = null;
  private isQuitting = false;
  /** An instance launched from now on gets its own process, as soon as this one has released its storage. */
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

  async requestSingleInstanceLock(data: unknown): Promise<boolean> {
    const launch: Launch = { commandLine: process.argv, workingDirectory: process.cwd(), data };
    this.lock = await FolderLock.take(this.getPath('userData'), launch, (message) => {
      if (!this.isEnding) this.events.emit('second-instance', message as Launch);
      return !this.isEnding;
    });
    return this.lock !== null;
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
