import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { FolderLock } from '../system/FolderLock';
import { type Conversation, DebuggingPipe } from './DebuggingPipe';
import type { TargetInfo } from './protocol';

export interface BrowserOptions {
  /** Under this name the desktop groups the windows. */
  applicationName: string;
  /** The browser's program. */
  program: string;
  /** Where it keeps its storage: one browser at a time for each folder. */
  profile: string;
  lock: FolderLock;
  isHeadless: boolean;
  hostRule: string;
}

/** A page that the browser has opened, before any of its scripts runs. */
export interface OpenedPage {
  info: TargetInfo;
  page: Conversation;
}

/** How long a browser may take to write down its storage when it is asked to end. */
const closingTime = 5000;

/** What a browser said before it failed: the end says most. */
const longestComplaint = 2000;

/** Each would speak with hosts of the browser's maker, or offer what pages of the program have no use for. */
const unwantedFeatures = [
  'Translate',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'OptimizationHintsFetching',
  'OptimizationGuideModelDownloading',
];

/** Nothing answers there. */
const nobody = 'http://127.0.0.1:9/';

const getSwitches = ({ applicationName, profile, isHeadless, hostRule }: BrowserOptions): string[] => [
  `--user-data-dir=${profile}`,
  `--class=${applicationName}`,
  ...(isHeadless ? ['--headless=new'] : []),
  // The superuser has no sandbox to run in: containers and build machines.
  ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
  // Where names are looked up. Dictionaries for the spelling would come from an outside host.
  `--host-resolver-rules=${hostRule}, MAP redirector.gvt1.com 127.0.0.1:9`,
  // The browser is a part of the program: it greets nobody, reports nothing and fetches nothing by itself.
  '--no-first-run',
  '--no-default-browser-check',
  '--test-type',
  '--hide-crash-restore-bubble',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-domain-reliability',
  '--disable-sync',
  '--disable-breakpad',
  `--disable-features=${unwantedFeatures.join()}`,
  // What has no switch of its own finds nobody: the look for a signed-in person, and for parts to update.
  `--gaia-url=${nobody}`,
  `--component-updater=url-source=${nobody}`,
  '--password-store=basic',
  // What pages store is written down within a second, and not after five: a crash loses as little as can be.
  '--enable-aggressive-domstorage-flushing',
  // Games and the assistant go on while their window is covered or minimised, and games may play sounds.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  // Pop-outs open without a click; which windows may open is decided by the shell.
  '--disable-popup-blocking',
  // 3D runs on the fast graphics card of computers that have two, and in software where there is none.
  '--force_high_performance_gpu',
  // A window is white until its page is there, otherwise: a flash before the program's and before every game's.
  '--force-dark-mode',
  '--enable-unsafe-swiftshader',
];

/** What a browser tells the shell. */
export interface BrowserListener {
  /** A page begins, whoever opened it: commands sent now are carried out before its first script runs. */
  onPage(page: OpenedPage, browser: BrowserProcess): void;
  onPageChanged(info: TargetInfo, browser: BrowserProcess): void;
  onPageClosed(targetId: string): void;
  onExit(browser: BrowserProcess): void;
}

/** One running browser: all windows that share a storage partition. */
export class BrowserProcess {
  private readonly exit: Promise<unknown>;

  private constructor(
    private readonly options: BrowserOptions,
    private readonly child: ChildProcess,
    private readonly pipe: DebuggingPipe,
  ) {
    this.exit = new Promise((resolve) => {
      child.once('exit', resolve);
      // It couldn't even be started.
      child.once('error', resolve);
    });
  }

  /** Starts the browser with its first window. */
  static async start(
    options: BrowserOptions,
    firstUrl: string,
    listener: BrowserListener,
  ): Promise<BrowserProcess> {
    const child = spawn(
      options.program,
      [...getSwitches(options), '--remote-debugging-pipe', `--app=${firstUrl}`],
      { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'] },
    );
    let complaints = '';
    child.stderr?.on('data', (text) => {
      complaints = (complaints + text).slice(-longestComplaint);
    });
    const pipe = new DebuggingPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
    const browser = new BrowserProcess(options, child, pipe);
    void browser.exit.then(() => {
      pipe.close();
      options.lock.release();
      listener.onExit(browser);
    });

    pipe.browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      // Pages that aren't windows are ones that the shell itself has made: see `attach`.
      if (targetInfo.type !== 'page') return;
      const page = pipe.openConversation(sessionId);
      listener.onPage({ info: targetInfo, page }, browser);
      page.send('Runtime.runIfWaitingForDebugger', {}).catch(() => {});
    });
    pipe.browser.on('Target.detachedFromTarget', ({ sessionId }) => pipe.endConversation(sessionId));
    pipe.browser.on('Target.targetInfoChanged', ({ targetInfo }) =>
      listener.onPageChanged(targetInfo, browser),
    );
    pipe.browser.on('Target.targetDestroyed', ({ targetId }) => listener.onPageClosed(targetId));
    try {
      await pipe.browser.send('Target.setDiscoverTargets', { discover: true });
      await pipe.browser.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'page' }],
      });
    } catch {
      throw new Error(`${options.program} could not be started. ${complaints}`);
    }
    return browser;
  }

  get conversation(): Conversation {
    return this.pipe.browser;
  }

  get processId(): number {
    return this.child.pid ?? 0;
  }

  get isHeadless(): boolean {
    return this.options.isHeadless;
  }

  /** Opens another window. */
  async open(url: string): Promise<void> {
    if (this.isHeadless) {
      await this.conversation.send('Target.createTarget', { url, newWindow: true });
      return;
    }
    // A second start with the same profile hands the address to the running browser, and ends. The protocol's own
    // command would show an address bar.
    const messenger = spawn(this.options.program, [...getSwitches(this.options), `--app=${url}`], {
      stdio: 'ignore',
    });
    await Promise.race([
      once(messenger, 'exit'),
      this.exit.then(() => {
        // With nobody to hand the address to, it would stay as a browser that nobody guides.
        messenger.kill('SIGKILL');
        throw new Error('The browser ended before it could open the window.');
      }),
    ]);
  }

  /** Begins to speak with a page that the browser doesn't report as a window. */
  async attach(targetId: string): Promise<Conversation> {
    const { sessionId } = await this.conversation.send('Target.attachToTarget', { targetId, flatten: true });
    return this.pipe.openConversation(sessionId);
  }

  get isRunning(): boolean {
    return this.child.exitCode === null && this.child.signalCode === null && this.child.pid !== undefined;
  }

  /** Lets the browser write down its storage and end, and ends it when it doesn't. */
  async close(): Promise<void> {
    if (!this.isRunning) return;
    const timer = setTimeout(() => this.kill(), closingTime);
    this.conversation.send('Browser.close', {}).catch(() => {});
    await this.exit;
    clearTimeout(timer);
  }

  kill(): void {
    this.child.kill('SIGKILL');
  }
}
