import {
  type DebuggerId,
  embeddedGameFrameDebuggerId,
  type PreviewDebuggerMessage,
  type PreviewDebuggerServer,
  type PreviewDebuggerServerState,
} from '@editor/preview/PreviewDebuggerServer';
import { Store } from '@foundation/Store';
import { LogsManager, readDebuggerLog } from './console/LogsManager';
import { type DumpedInstances, mergeDumpedInstances, type Path } from './inspectors/dump';
import type { ProfilerOutput } from './profiler/profilerFigures';

/** What the debugger knows of one running game. */
export interface DebuggedGame {
  status?: { isPaused: boolean; isInGameEdition: boolean };
  /** Its last dump. */
  gameData?: unknown;
  profilerOutput?: ProfilerOutput;
  profilingInProgress?: boolean;
}

export interface DebuggerState {
  serverState: PreviewDebuggerServerState;
  serverError: Error | null;
  debuggerIds: DebuggerId[];
  selectedId: DebuggerId;
  games: Readonly<Record<DebuggerId, DebuggedGame>>;
}

const unknownGame: DebuggedGame = {};
/** Lets the game run a frame with an edit before it is asked for the outcome. */
const refreshDelayMs = 100;
/** Other parts of the editor handle these. */
const ignoredCommands = [
  'hotReloader.logs',
  'updateInstances',
  'game.crashed',
  'gameplayTest.progress',
  'gameplayTest.result',
];

/** Null when the selected connection is closed, or is the in-game editor. */
export function getSelectedGame({ debuggerIds, selectedId, games }: DebuggerState): DebuggedGame | null {
  const game = games[selectedId] ?? unknownGame;
  return debuggerIds.includes(selectedId) && !game.status?.isInGameEdition ? game : null;
}

/** The state of the debugger tab: follows all running games, and sends commands to the selected one. */
export class DebuggerSession {
  readonly store: Store<DebuggerState>;
  private readonly logsManagers = new Map<DebuggerId, LogsManager>();
  /** The instances that came ahead of the next dump. */
  private readonly pendingInstances = new Map<DebuggerId, DumpedInstances[]>();

  constructor(private readonly server: PreviewDebuggerServer) {
    this.store = new Store<DebuggerState>({ serverError: null, games: {}, ...this.readServer() });
  }
  private readServer(): Pick<DebuggerState, 'serverState' | 'debuggerIds' | 'selectedId'> {
    const debuggerIds = this.server.getExistingDebuggerIds();
    return {
      serverState: this.server.getServerState(),
      debuggerIds,
      selectedId: debuggerIds.at(-1) ?? '0',
    };
  }

  /** Returns the function that disconnects. */
  connect(): () => void {
    const { server, store } = this;
    const unregister = server.registerCallbacks({
      onErrorReceived: (serverError) => store.update({ serverError }),
      onServerStateChanged: () => store.update({ serverState: server.getServerState() }),
      onConnectionOpened: ({ id, debuggerIds }) => store.update({ debuggerIds, selectedId: id }),
      onConnectionClosed: ({ id, debuggerIds }) => {
        this.logsManagers.delete(id);
        this.pendingInstances.delete(id);
        store.update(({ selectedId, games: { [id]: _closed, ...games } }) => ({
          debuggerIds,
          games,
          selectedId: selectedId === id ? (debuggerIds.at(-1) ?? id) : selectedId,
        }));
      },
      onConnectionErrored: ({ id, errorMessage }) =>
        this.getLogsManager(id).addLog({
          type: 'error',
          timestamp: performance.now(),
          group: 'Debugger connection',
          message: `The debugger connection errored: ${errorMessage}`,
          internal: false,
        }),
      onHandleParsedMessage: ({ id, parsedMessage }) => this.handleMessage(id, parsedMessage),
    });
    // A game may have connected since the tab was drawn.
    store.update(this.readServer());
    for (const id of server.getExistingDebuggerIds()) server.sendMessage(id, { command: 'getStatus' });
    return unregister;
  }

  private handleMessage(id: DebuggerId, { command, payload }: PreviewDebuggerMessage): void {
    const update = (changes: DebuggedGame) =>
      this.store.update(({ games }) => ({ games: { ...games, [id]: { ...games[id], ...changes } } }));
    switch (command) {
      case 'console.log':
        this.getLogsManager(id).addLog(readDebuggerLog(payload));
        break;
      case 'status':
        update({ status: payload as DebuggedGame['status'] });
        break;
      case 'dump.instances':
        this.pendingInstances.set(id, [...(this.pendingInstances.get(id) ?? []), payload as DumpedInstances]);
        break;
      case 'dump': {
        const instances = this.pendingInstances.get(id) ?? [];
        this.pendingInstances.delete(id);
        mergeDumpedInstances(payload, instances);
        update({ gameData: payload });
        break;
      }
      case 'profiler.output':
        update({ profilerOutput: payload as ProfilerOutput });
        break;
      case 'profiler.started':
      case 'profiler.stopped':
        update({ profilingInProgress: command === 'profiler.started' });
        break;
      default:
        if (id !== embeddedGameFrameDebuggerId && !ignoredCommands.includes(command))
          console.warn('Unknown command received from debugger client:', command);
    }
  }

  getLogsManager(id: DebuggerId): LogsManager {
    if (!this.logsManagers.has(id)) this.logsManagers.set(id, new LogsManager());
    return this.logsManagers.get(id)!;
  }

  send(command: 'play' | 'pause' | 'refresh' | 'profiler.start' | 'profiler.stop'): void {
    this.server.sendMessage(this.store.getState().selectedId, { command });
  }

  set = (path: Path, newValue: unknown): void => this.sendEdit({ command: 'set', path, newValue });
  call = (path: Path, args: unknown[]): void => this.sendEdit({ command: 'call', path, args });

  private sendEdit(message: PreviewDebuggerMessage): void {
    const id = this.store.getState().selectedId;
    this.server.sendMessage(id, message);
    setTimeout(() => {
      if (this.store.getState().debuggerIds.includes(id)) this.server.sendMessage(id, { command: 'refresh' });
    }, refreshDelayMs);
  }
}
