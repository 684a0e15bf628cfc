import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { finished } from 'node:stream/promises';
import { setTimeout as delay } from 'node:timers/promises';
import type { FolderLock } from '../system/FolderLock';
import { type Conversation, DebuggingPipe } from './DebuggingPipe';
import { explainFailure } from './explainFailure';
import { closingTime, recordBrowser, waitForFormerBrowser } from './formerBrowser';
import type { TargetInfo } from './protocol';
import { turnOffPasswordManager } from './turnOffPasswordManager';

export interface BrowserOptions {
  /** Under this name the desktop groups the windows. */
  applicationName: string;
  /** The browser's program. */
  program: string;
  /** Its profile folder, which only one browser can use at a time. */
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

/** How long it may take to start. On a slow disk, the first start takes many seconds. */
const startingTime = 60_000;

/** How long its pages wait at most for its storage process. */
const storingTime = 5000;

/** The tail of the browser's output, for when it fails. */
const longestComplaint = 2000;

/** Each of these would contact the browser vendor's hosts, or cost time for features that the app's pages don't need. */
const unwantedFeatures = [
  // It would be asked about every form with a password.
  'AutofillServerCommunication',
  'Translate',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'OptimizationHintsFetching',
  'OptimizationGuideModelDownloading',
  // Each further headless window would load the pages of an address bar, which takes longer than many of the app's.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  // With it, the browser keeps the compiled code of modules, and never uses it again.
  'BackgroundResourceFetch',
];

/** Nothing answers there. */
const nobody = 'http://127.0.0.1:9/';

const getSwitches = ({ applicationName, profile, isHeadless, hostRule }: BrowserOptions): string[] => [
  `--user-data-dir=${profile}`,
  `--class=${applicationName}`,
  // Without a size, the screen of a headless browser has 800 x 600 pixels. When a test makes a page larger than that, clicks
  // on its frames can reach the page around them instead. Older browsers ignore this switch.
  ...(isHeadless ? ['--headless=new', '--screen-info={1920x1080}'] : []),
  // The sandbox doesn't work as root, as in containers and on build machines.
  ...(process.getuid?.() === 0 || process.env['KELVARO_NO_SANDBOX'] ? ['--no-sandbox'] : []),
  // Host resolver rules. Spell-check dictionaries would come from an outside host.
  `--host-resolver-rules=${hostRule}, MAP redirector.gvt1.com 127.0.0.1:9`,
  // The browser is part of the app: no first-run screens, telemetry or background downloads.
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
  // Services without a switch of their own are pointed at a dead host: the sign-in check and component updates.
  `--gaia-url=${nobody}`,
  `--component-updater=url-source=${nobody}`,
  '--password-store=basic',
  // Page storage is flushed within a second instead of five, so that a crash loses as little as possible.
  '--enable-aggressive-domstorage-flushing',
  // Games and the assistant keep running while their window is covered or minimised, and games may play sounds.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
  // Pop-outs open without a click; which windows may open is decided by the shell.
  '--disable-popup-blocking',
  // 3D runs on the fast GPU of computers that have two, and in software where there is none.
  '--force_high_performance_gpu',
  // Otherwise a window flashes white until its page has loaded, for the app and for every game.
  '--force-dark-mode',
  '--enable-unsafe-swiftshader',
  // While a page is watched, each new error looks up where it was made. Unless that is known, its whole script is parsed
  // again, and libraries make errors while they load.
  '--js-flags=--no-enable-lazy-source-positions',
];

/** The events that a browser reports to the shell. */
export interface BrowserListener {
  /** A page starts, whoever opened it: commands sent now are run before its first script runs. */
  onPage(page: OpenedPage, browser: BrowserProcess): void;
  onPageChanged(info: TargetInfo, browser: BrowserProcess): void;
  onPageCrashed(targetId: string): void;
  onPageClosed(targetId: string): void;
  /** With a reason if it ended by itself, or was killed. */
  onExit(browser: BrowserProcess, failure: string | null): void;
}

/** One running browser: all windows that share a storage partition. */
export class BrowserProcess {
  readonly exit: Promise<void>;
  private isClosing = false;
  /** The pages that are to stay open. */
  private readonly pages = new Set<string>();
  private stored: Promise<unknown> = Promise.resolve();

  private constructor(
    private readonly options: BrowserOptions,
    private readonly child: ChildProcess,
    private readonly pipe: DebuggingPipe,
  ) {
    this.exit = new Promise((resolve) => {
      child.once('exit', () => resolve());
      // It couldn't even be started.
      child.once('error', () => resolve());
    });
  }

  /** Starts the browser with its first window. */
  static async start(
    options: BrowserOptions,
    firstUrl: string,
    listener: BrowserListener,
  ): Promise<BrowserProcess> {
    await waitForFormerBrowser(options.profile);
    turnOffPasswordManager(options.profile);
    const child = spawn(
      options.program,
      [...getSwitches(options), '--remote-debugging-pipe', `--app=${firstUrl}`],
      { stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'] },
    );
    if (child.pid) recordBrowser(options.profile, child.pid);
    let complaints = '';
    child.stderr?.on('data', (text) => {
      complaints = (complaints + text).slice(-longestComplaint);
    });
    const pipe = new DebuggingPipe(child.stdio[3] as Writable, child.stdio[4] as Readable);
    const browser = new BrowserProcess(options, child, pipe);
    void browser.exit.then(() => {
      pipe.close();
      options.lock.release();
      const { exitCode, signalCode } = child;
      const hasFailed = !browser.isClosing && exitCode !== 0;
      listener.onExit(
        browser,
        hasFailed ? `${signalCode ?? `exit code ${exitCode}`}. ${complaints}`.trim() : null,
      );
    });

    pipe.browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
      // Pages that aren't windows are ones that the shell itself has made: see `attach`.
      if (targetInfo.type !== 'page') return;
      const page = pipe.openConversation(sessionId);
      browser.pages.add(targetInfo.targetId);
      listener.onPage({ info: targetInfo, page }, browser);
      page.send('Runtime.runIfWaitingForDebugger', {}).catch(() => {});
    });
    pipe.browser.on('Target.detachedFromTarget', ({ sessionId }) => pipe.endConversation(sessionId));
    pipe.browser.on('Target.targetInfoChanged', ({ targetInfo }) =>
      listener.onPageChanged(targetInfo, browser),
    );
    pipe.browser.on('Target.targetCrashed', ({ targetId }) => listener.onPageCrashed(targetId));
    pipe.browser.on('Target.targetDestroyed', ({ targetId }) => {
      browser.pages.delete(targetId);
      listener.onPageClosed(targetId);
    });
    let isSilent = false;
    const limit = setTimeout(() => {
      isSilent = true;
      browser.kill();
    }, startingTime);
    try {
      await pipe.browser.send('Target.setDiscoverTargets', { discover: true });
      await pipe.browser.send('Target.setAutoAttach', {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: 'page' }],
      });
    } catch {
      // The pipe can close before what the program printed has been read.
      if (child.stderr) await finished(child.stderr, { signal: AbortSignal.timeout(2000) }).catch(() => {});
      throw new Error(explainFailure({ ...options, complaints, isSilent }));
    } finally {
      clearTimeout(limit);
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

  /** Opens another window, unless the browser exits because its last one has just been closed. */
  async open(url: string): Promise<void> {
    if (this.isHeadless) {
      await this.conversation.send('Target.createTarget', { url, newWindow: true });
      return;
    }
    // A second start with the same profile passes the URL to the running browser, and exits. The protocol's own command
    // would show an address bar.
    const messenger = spawn(this.options.program, [...getSwitches(this.options), `--app=${url}`], {
      stdio: 'ignore',
    });
    await Promise.race([
      once(messenger, 'exit'),
      this.exit.then(() => {
        // With no running browser to pass the URL to, it would stay alive as an uncontrolled browser.
        messenger.kill('SIGKILL');
        throw new Error('The browser ended before it could open the window.');
      }),
    ]);
  }

  /** Whether it has exited, or does so within the time that it may take for that. */
  hasEnded(): Promise<boolean> {
    return Promise.race([this.exit.then(() => true), delay(closingTime, false, { ref: false })]);
  }

  /** A session that the browser has opened by itself, for a frame. It ends with `endConversation`. */
  openConversation(sessionId: string): Conversation {
    return this.pipe.openConversation(sessionId);
  }
  endConversation(sessionId: string): void {
    this.pipe.endConversation(sessionId);
  }

  /** Attaches to a page that the browser doesn't report as a window. */
  async attach(targetId: string): Promise<Conversation> {
    const { sessionId } = await this.conversation.send('Target.attachToTarget', { targetId, flatten: true });
    return this.pipe.openConversation(sessionId);
  }

  /**
   * A browser ends without waiting for its storage process. While the computer is busy, that may not even have got what the
   * page has stored: only an answer from it shows that. Nobody has data of this origin.
   *
   * A window that its user closes can't be held up from here: with the last one, the browser ends by itself. The editor's
   * page waits then.
   */
  untilStored(page: Conversation): Promise<unknown> {
    const nobody = { origin: 'http://nobody.localhost', storageTypes: 'local_storage' };
    this.stored = Promise.race([
      page.send('Storage.clearDataForOrigin', nobody).catch(() => {}),
      delay(storingTime, null, { ref: false }),
    ]);
    return this.stored;
  }

  /** Closes a page without asking it. Only the last one waits: the browser ends with it. */
  async closePage(targetId: string, page: Conversation): Promise<void> {
    this.pages.delete(targetId);
    if (this.pages.size === 0) await this.untilStored(page);
    // It may have closed by itself.
    await this.conversation.send('Target.closeTarget', { targetId }).catch(() => {});
  }

  get isRunning(): boolean {
    return this.child.exitCode === null && this.child.signalCode === null && this.child.pid !== undefined;
  }

  /** Lets the browser flush its storage and exit, and kills it if it doesn't. */
  async close(): Promise<void> {
    this.isClosing = true;
    if (!this.isRunning) return;
    await this.stored;
    const timer = setTimeout(() => this.kill(), closingTime);
    this.conversation.send('Browser.close', {}).catch(() => {});
    await this.exit;
    clearTimeout(timer);
  }

  kill(): void {
    this.child.kill('SIGKILL');
  }
}
