import type { GamePage, RuntimeGame } from '../engine';
import { findDumped, getDumpMessages } from './dumpGame';
import { type HotReloadRequest, hotReload } from './hotReload/hotReload';
import type { DebuggerMessage, LogType } from './messages';
import { Profiler } from './Profiler';

type CommandHandler = (client: AbstractDebuggerClient, message: DebuggerMessage) => void;

/** Other scripts, such as the in-game editor, handle commands of their own. */
const handlers = new Map<string, CommandHandler>();
export function registerDebuggerCommands(commands: Record<string, CommandHandler>): void {
  for (const [command, handler] of Object.entries(commands)) handlers.set(command, handler);
}

/** Commands that don't wait for the end of a hot reload, which may take long. */
const urgentCommands: readonly string[] = ['getStatus', 'hardReload'];

/** The game's end of the connection to the editor. Without a connection the game plays all the same. */
export abstract class AbstractDebuggerClient {
  readonly game: RuntimeGame;
  /** Overrides how a hot reload applies to scenes, for the in-game editor. */
  updateScenes: Parameters<typeof hotReload>[2];
  /** The scene editor whose scene the in-game editor shows. */
  editorId: string | undefined;

  private hasReportedCrash = false;
  /** What is received during a hot reload is about the reloaded game. */
  private held: DebuggerMessage[] | null = null;

  constructor(readonly page: GamePage) {
    this.game = page.game;
    page.onCrash = (error) => this.sendCrash(error);
    const { onSceneChanged } = this.game;
    this.game.onSceneChanged = (scene) => {
      onSceneChanged(scene);
      this.sendStatus();
    };
  }

  /** Sends the string to the editor, if connected. */
  protected abstract sendText(text: string): void;

  send(message: DebuggerMessage): void {
    try {
      this.sendText(JSON.stringify(message));
    } catch (error) {
      // Logging it to the console would recurse into this method.
      this.sendText(JSON.stringify({ command: 'console.log', payload: makeLog('error', String(error)) }));
    }
  }
  log(type: LogType, message: string, group = 'JavaScript', internal = false): void {
    this.send({ command: 'console.log', payload: makeLog(type, message, group, internal) });
  }

  sendStatus(messageId?: DebuggerMessage['messageId']): void {
    const { game } = this;
    this.send({
      command: 'status',
      editorId: this.editorId,
      messageId,
      payload: {
        isPaused: game.isPaused(),
        isInGameEdition: game.options.isInGameEdition ?? false,
        sceneName: game.getSceneStack().getCurrentScene()?.getName() ?? '',
        is3DRenderingAvailable: game.renderer?.is3DRenderingAvailable() ?? false,
        gameFrameLoadId: new URLSearchParams(location.search).get('gameFrameLoadId') ?? undefined,
      },
    });
  }
  private sendDump(): void {
    for (const message of getDumpMessages(this.game)) this.send(message);
  }
  sendCrash(error: unknown): void {
    const { message, name, stack } = error instanceof Error ? error : new Error(String(error));
    const isInGameEdition = this.game.options.isInGameEdition ?? false;
    // The editor answers with a dialog, which an error in every frame would reopen as soon as it is closed.
    if (isInGameEdition && this.hasReportedCrash) return;
    this.hasReportedCrash = true;
    this.send({ command: 'game.crashed', payload: { isInGameEdition, exception: { name, message, stack } } });
  }

  protected receive(message: DebuggerMessage): void {
    const handler = handlers.get(message.command);
    if (!handler) return;
    if (this.held && !urgentCommands.includes(message.command)) {
      this.held.push(message);
      return;
    }
    try {
      handler(this, message);
    } catch (error) {
      this.log('error', `The command "${message.command}" of the editor failed: ${error}`, 'Debugger');
    }
  }

  // --- Commands of the debugger panel

  pause(isPaused: boolean): void {
    this.game.pause(isPaused);
    this.sendStatus();
    if (isPaused) this.sendDump();
  }
  refresh(): void {
    this.sendDump();
  }
  private find(path: readonly string[]): Record<string, unknown> {
    const found = findDumped(this.game, path);
    if (typeof found !== 'object' || found === null) throw new Error(`There is nothing at ${path.join('.')}`);
    return found as Record<string, unknown>;
  }
  set(path: readonly string[], newValue: unknown): void {
    this.find(path.slice(0, -1))[path.at(-1) ?? ''] = newValue;
    this.game.showAgain();
  }
  call(path: readonly string[], args: readonly unknown[]): void {
    const owner = this.find(path.slice(0, -1));
    const method = owner[path.at(-1) ?? ''];
    if (typeof method !== 'function') throw new Error(`There is no function at ${path.join('.')}`);
    method.apply(owner, args);
    this.game.showAgain();
  }

  startProfiler(): void {
    // Discards the earlier measurements.
    this.game.renderer?.getStatistics?.();
    this.game.profiler = new Profiler();
    this.send({ command: 'profiler.started' });
  }
  stopProfiler(): void {
    const { profiler, renderer } = this.game;
    this.game.profiler = null;
    this.send({ command: 'profiler.stopped' });
    if (!(profiler instanceof Profiler)) return;
    const stats = { framesCount: profiler.getFramesCount(), ...renderer?.getStatistics?.() };
    this.send({
      command: 'profiler.output',
      payload: { framesAverageMeasures: profiler.getAverage(), stats },
    });
  }

  async hotReload(request: HotReloadRequest): Promise<void> {
    const held: DebuggerMessage[] = [];
    this.held = held;
    const logs = await hotReload(this.game, request, this.updateScenes);
    this.held = null;
    this.hasReportedCrash = false;
    const isInGameEdition = this.game.options.isInGameEdition ?? false;
    this.send({ command: 'hotReloader.logs', payload: { isInGameEdition, logs } });
    for (const message of held) this.receive(message);
  }
}

const makeLog = (type: LogType, message: string, group = '', internal = false) => ({
  type,
  timestamp: performance.now(),
  group,
  message,
  internal,
});

registerDebuggerCommands({
  getStatus: (client, { messageId }) => client.sendStatus(messageId),
  play: (client) => client.pause(false),
  pause: (client) => client.pause(true),
  refresh: (client) => client.refresh(),
  set: (client, { path = [], newValue }) => client.set(path, newValue),
  call: (client, { path = [], args = [] }) => client.call(path, args),
  'profiler.start': (client) => client.startProfiler(),
  'profiler.stop': (client) => client.stopProfiler(),
  hotReload: (client, { payload }) => client.hotReload(payload as HotReloadRequest),
  hardReload: () => location.reload(),
});
