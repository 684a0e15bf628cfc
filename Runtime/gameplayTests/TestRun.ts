import { forgetReportedErrors, type GamePage, type RuntimeGame, RuntimeObject, Variable } from '../engine';
import { loggedText } from '../loggedText';
import { captureConsole, type ToText } from './captureConsole';
import { FramePace, frameMs } from './FramePace';
import { GameplayTestHarness } from './GameplayTestHarness';
import { shortenText, type TestRequest, type TestResult, type TestStatus } from './messages';
import { readObjectState, readSceneState } from './readState';
import { compileScript, describeScriptError, findScriptLine } from './script';
import { seedRandom } from './seedRandom';
import { clearTestStorage } from './testStorage';

const mostLogs = 200;
/** A script may assert in each frame of an endless loop. */
const mostAssertions = 500;
const defaultScreenshots = 10;
/** A heartbeat: the editor takes silence for a crash. */
const progressEveryMs = 250;

/** Thrown to abort the script of a test that was stopped externally. */
class TestEnded extends Error {
  constructor(readonly status: TestStatus) {
    super(`The test has ended: ${status}.`);
  }
}

/** One test, from the fresh start of the game to its result. */
export class TestRun {
  readonly game: RuntimeGame;
  private readonly pace: FramePace;
  private readonly start = performance.now();
  private readonly result: TestResult;
  private isLoading = true;
  private loadingSince = this.start;
  private playingMs = 0;
  private failuresCount = 0;
  /** Scripts that steer in each frame fill the log with keys: their own texts still have to fit in. */
  private readonly logRoom = { event: mostLogs, text: mostLogs };
  private lastWatch = this.start;
  private sceneName = '';
  /** Agents pay for every word of it, and rarely need that of a test that has passed. */
  isStateWanted = false;
  private endSeed = () => {};
  /** For each call of the harness that goes on, the error of a script that doesn't wait for it. */
  private readonly openCalls = new Set<Error>();
  private ended: TestEnded | null = null;
  private end: (reason: TestEnded) => void = () => {};

  constructor(
    private readonly page: GamePage,
    private readonly pageStarted: Promise<void>,
    readonly request: TestRequest,
    private readonly reportProgress: (progress: { isLoading: boolean; frame: number }) => void,
  ) {
    this.game = page.game;
    this.pace = new FramePace(request.speedFactor);
    this.result = {
      testName: request.testName,
      status: 'passed',
      framesExecuted: 0,
      durationMs: 0,
      loadingMs: 0,
      timeoutMs: request.timeoutMs,
      hiddenStallMs: 0,
      gameTimeMs: 0,
      assertions: [],
      errors: [],
      warnings: [],
      consoleLogs: [],
      eventLog: [],
      finalState: null,
      screenshots: [],
      screenshotsTakenCount: 0,
      droppedScreenshots: 0,
      profiles: [],
      performance: { averageFrameMs: 0, slowestFrameMs: 0 },
    };
  }

  /** Never fails: whatever goes wrong is part of the result. */
  async run(): Promise<TestResult> {
    const { result } = this;
    const wasEnded = new Promise<never>((_, reject) => {
      this.end = reject;
    });
    const endCapture = captureConsole((log, isFailure) => {
      if (result.consoleLogs.length < mostLogs) result.consoleLogs.push(log);
      if (isFailure) result.errors.push(log.message);
    }, this.toText);
    const watch = setInterval(() => this.watch(), progressEveryMs);
    forgetReportedErrors();
    try {
      await Promise.race([this.playScript(), wasEnded]);
      if (result.errors.length > 0) result.status = 'error';
      else if (result.assertions.some(({ passed }) => !passed)) result.status = 'failed';
    } catch (error) {
      result.status = error instanceof TestEnded ? error.status : 'error';
      if (!(error instanceof TestEnded)) result.errors.push(describeScriptError(error));
    }
    this.stop(result.status);
    clearInterval(watch);
    this.endSeed();
    endCapture();
    await this.complete();
    this.warn();
    return result;
  }
  /** Warnings about a result that looks good. */
  private warn(): void {
    const { status, assertions, droppedScreenshots, warnings } = this.result;
    if (status === 'passed' && assertions.length === 0)
      warnings.push('The test has checked nothing: say what must be true with harness.assert.');
    if (droppedScreenshots > 0)
      warnings.push(`${droppedScreenshots} screenshots were dropped: there were too many.`);
  }
  private async playScript(): Promise<void> {
    await this.load(async () => {
      await this.pageStarted;
      if (this.ended) throw this.ended;
      // Scenes may still store something while they unload.
      this.game.getSceneStack().clear();
      await clearTestStorage();
      this.endSeed = seedRandom();
      await this.game.restart();
    });
    await this.playFrame();
    await compileScript(this.request.source)(this.makeHarness());
    for (const error of this.openCalls) throw error;
  }
  /** A loop that forgets `await` lets no timer run, so each use of the harness checks the time itself. */
  private makeHarness(): GameplayTestHarness {
    const harness: GameplayTestHarness = new Proxy(new GameplayTestHarness(this), {
      get: (target, key) => {
        if (!this.ended && performance.now() - this.lastWatch > 4 * progressEveryMs) this.watch();
        if (this.ended) throw this.ended;
        const member = Reflect.get(target, key);
        if (typeof member !== 'function') return member;
        return (...parameters: unknown[]) => {
          const answer = Reflect.apply(member, harness, parameters);
          if (!(answer instanceof Promise)) return answer;
          const name = `harness.${String(key)}`;
          const error = new Error(`The test ended while ${name} was running. Write "await" before it.`);
          this.openCalls.add(error);
          return answer.finally(() => this.openCalls.delete(error));
        };
      },
    });
    return harness;
  }
  private async complete(): Promise<void> {
    const { result, game } = this;
    const frames = Math.max(1, result.framesExecuted);
    result.durationMs = performance.now() - this.start;
    result.hiddenStallMs = this.pace.stalledMs;
    result.performance.averageFrameMs = this.playingMs / frames;
    const scene = game.getSceneStack().getCurrentScene();
    if (!scene) return;
    // The frame stays open on the last picture.
    this.page.draw();
    game.sounds.stopAll();
    if (result.status !== 'passed' || this.isStateWanted)
      result.finalState = readSceneState(scene, this.request.stateInspectors ?? {});
    if (result.status !== 'passed') await this.takeScreenshot('end');
  }

  /** The script is aborted at its next frame, if any. */
  stop(status: TestStatus): void {
    this.ended ??= new TestEnded(status);
    this.end(this.ended);
  }
  /** Runs even while the script waits for something that never comes. */
  private watch(): void {
    const { timeoutMs, loadingTimeoutMs } = this.request;
    const now = performance.now();
    this.lastWatch = now;
    const loadingMs = this.isLoading ? now - this.loadingSince : 0;
    const playedMs = now - this.start - this.result.loadingMs - loadingMs - this.pace.stalledMs;
    if (loadingMs > loadingTimeoutMs) {
      this.result.errors.push(`The game was still loading after ${loadingTimeoutMs} ms.`);
      this.stop('timeout');
    } else if (playedMs > timeoutMs) {
      this.result.errors.push(`The test was still running after ${timeoutMs} ms.`);
      this.stop('timeout');
    } else this.reportProgress({ isLoading: this.isLoading, frame: this.result.framesExecuted });
  }

  /** Time that the game needs to load isn't time of the test. */
  private async load(load: () => Promise<void>): Promise<void> {
    this.isLoading = true;
    this.loadingSince = performance.now();
    await load();
    this.isLoading = false;
    this.result.loadingMs += performance.now() - this.loadingSince;
    // At once: a loop in the script can keep all later reports from being sent, and the limit for loading is long.
    this.reportProgress({ isLoading: false, frame: this.result.framesExecuted });
    // The browser sends it once the page has paused.
    await this.pace.yield();
    this.pace.restart();
  }

  async playFrame(): Promise<void> {
    if (this.ended) throw this.ended;
    const isSeen = await this.pace.waitForFrame();
    // The next test may have started meanwhile.
    if (this.ended) throw this.ended;
    const { result, game } = this;
    const hadEnded = game.wasStopped();
    const start = performance.now();
    this.page.runFrame(frameMs, isSeen);
    const duration = performance.now() - start;
    this.playingMs += duration;
    result.performance.slowestFrameMs = Math.max(result.performance.slowestFrameMs, duration);
    result.framesExecuted++;
    result.gameTimeMs += frameMs;
    const stack = game.getSceneStack();
    if (stack.isLoading())
      await this.load(async () => {
        while (stack.isLoading() && !this.ended) await this.pace.yield();
      });
    this.noteScene(stack.getCurrentScene()?.getName() ?? '');
    if (game.wasStopped() && !hadEnded) this.note('The game ended itself');
  }
  private noteScene(name: string): void {
    if (name === this.sceneName) return;
    this.sceneName = name;
    this.note(`The scene "${name}" starts`);
  }

  /** Objects of the game refer to each other without end: their state is written. */
  readonly toText: ToText = (value) =>
    loggedText(
      value,
      ({ message }) => message,
      (_, each) => {
        if (each instanceof Variable) return each.toObject();
        return each instanceof RuntimeObject
          ? readObjectState(each, this.request.stateInspectors ?? {})
          : each;
      },
    );

  /** A text is what the script itself logs. */
  note(event: string, kind: 'event' | 'text' = 'event'): void {
    const { eventLog, framesExecuted } = this.result;
    if (this.logRoom[kind]-- > 0) eventLog.push({ frame: framesExecuted, event: shortenText(event) });
  }
  assert(passed: boolean, message: string): void {
    const { assertions } = this.result;
    if (passed) {
      if (assertions.length < mostAssertions)
        assertions.push({ passed: true, message: shortenText(message) });
    } else if (this.failuresCount++ < mostAssertions)
      assertions.push({ passed: false, message: shortenText(message), line: findScriptLine(new Error()) });
  }
  async takeScreenshot(label: string): Promise<void> {
    const { result, page, game } = this;
    const { maxScreenshots = defaultScreenshots } = this.request;
    if (maxScreenshots === 0) return;
    result.screenshotsTakenCount++;
    if (result.screenshots.length >= maxScreenshots) {
      result.droppedScreenshots++;
      return;
    }
    const picture = page.takePicture('image/jpeg');
    page.draw();
    const file = await picture;
    if (!file) return;
    result.screenshots.push({
      label,
      frame: result.framesExecuted,
      width: game.getResolutionWidth(),
      height: game.getResolutionHeight(),
      jpegBase64: toBase64(await file.arrayBuffer()),
    });
  }
}

function toBase64(bytes: ArrayBuffer): string {
  let text = '';
  for (const byte of new Uint8Array(bytes)) text += String.fromCharCode(byte);
  return btoa(text);
}
