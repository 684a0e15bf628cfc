import { isRecord } from '@core/tables/isRecord';
import {
  addGameCompanion,
  type GamePage,
  type RuntimeScene,
  registerExtensionCallbacks,
} from '@runtime/engine';
import { authenticatePlayer } from '../PlayerAuthentication/playerauthenticationtools';
import type { ListedLobby, Lobby, LobbyRequest, Refusal } from './editor/lobbyProtocol';
import { Happenings } from './internal/Happenings';
import { forgetHostScenes, isMigratingHost, noteSceneResumed, noteSceneStart } from './internal/sharedScenes';
import { stepWhileHidden } from './internal/stepWhileHidden';
import {
  beginMessagesFrame,
  forgetMessages,
  halve,
  notePlayerJoined,
  notePlayerLeft,
  receiveCustomMessage,
  sharedStates,
} from './messageManager';
import { LobbiesWindow, showLobbyLoader } from './multiplayercomponents';
import { resetVariableOwners } from './multiplayerVariablesManager';
import { LobbyConnection, warnOfLength } from './peer';
import { peers } from './peerJsHelper';

/** In milliseconds. All that a player owns is sent again, for others to correct what their own events did to it. */
const wholeInterval = 2000;

let page: GamePage | null = null;
addGameCompanion((started) => {
  page = started;
});

const happened = new Happenings<'started' | 'ended' | 'host changed' | 'quick join failed'>();
let failureReason: Refusal | '' = '';
let endsWithHost = false;
/** Who was the host, and has lost the connection. */
let absentHost = 0;
let rate = 30;
let lastSent = 0;
let lastWhole = 0;
/** Somebody needs all that this player owns. */
let isWholeAsked = false;

// --- The lobby

const unreachable = "The lobbies can't be reached. Try again later.";
let lobbies: ListedLobby[] | null = null;
let lobbiesWindow: LobbiesWindow | null = null;
let canCloseWindow = true;
let endSteppingWhileHidden = () => {};

function showWindow(): void {
  lobbiesWindow?.show({ lobby: peers.lobby, lobbies, canClose: canCloseWindow });
}
function closeWindow(): void {
  lobbiesWindow?.close();
  lobbiesWindow = null;
}

function onLobby(lobby: Lobby | null): void {
  const before = peers.lobby;
  if (before?.id !== lobby?.id) peers.reset();
  // Whoever leaves may still read what was said last.
  if (lobby && before?.id !== lobby.id) forgetMessages();
  peers.lobby = lobby;
  const numbersOf = (one: Lobby | null) =>
    (one?.id === lobby?.id ? (one?.players ?? []) : []).map(({ number }) => number);
  const [had, has] = [numbersOf(before), numbersOf(lobby)];
  const newcomers = before?.id === lobby?.id ? has.filter((number) => !had.includes(number)) : [];
  if (lobby && before?.id === lobby.id) {
    for (const player of newcomers) onPlayerJoined(player);
    for (const player of had.filter((number) => !has.includes(number))) onPlayerLeft(player);
    if (before.host !== lobby.host) onHostChanged(before.host, lobby);
    const absent = lobby.players.find(({ number }) => number === absentHost);
    if (absent?.isConnected) absentHost = 0;
    else if (absentHost && !absent) onHostLeft(lobby);
  }
  if (lobby?.isRunning && !before?.isRunning) startGame(lobby.id !== before?.id && lobby.own !== lobby.host);
  if (before?.isRunning && !lobby?.isRunning) endGame();
  // Who joins a lobby that waits can start its game by that.
  if (lobby?.isRunning)
    for (const player of newcomers)
      for (const state of Object.values(sharedStates)) state.onPlayerJoined?.(player);
  if (!lobby) {
    lobbies = null;
    if (peers.connection?.isOpen()) ask({ do: 'list' });
    else lobbiesWindow?.showProblem(unreachable);
  }
  // From a waiting lobby, too, a player searches for a game that runs.
  if (lobby?.isRunning) finishSearch();
  if (lobby || peers.connection?.isOpen()) showWindow();
}
function startGame(hasJoinedOthers: boolean): void {
  absentHost = 0;
  resetVariableOwners();
  forgetHostScenes();
  for (const state of Object.values(sharedStates)) state.onOwnersUncertain?.(hasJoinedOthers);
  isWholeAsked = true;
  happened.add('started');
  closeWindow();
  if (page) endSteppingWhileHidden = stepWhileHidden(page);
}
function endGame(): void {
  happened.add('ended');
  endSteppingWhileHidden();
}
function onPlayerJoined(player: number): void {
  notePlayerJoined(player);
  isWholeAsked = true;
  if (isHost()) tellWhatEnds();
}
function onPlayerLeft(player: number): void {
  notePlayerLeft(player);
  // Before the start, nobody shares anything.
  if (!peers.isPlaying()) return;
  for (const state of Object.values(sharedStates)) state.onPlayerLeft?.(player);
}
function onHostChanged(former: number, { own, host }: Lobby): void {
  absentHost = former;
  isWholeAsked = true;
  forgetHostScenes(own !== host);
  if (own !== host) happened.add('host changed');
  else for (const state of Object.values(sharedStates)) state.onBecomingHost?.();
}
/** For good: whoever only loses the connection for a moment keeps the place. */
function onHostLeft({ own, host }: Lobby): void {
  absentHost = 0;
  if (endsWithHost && own === host) ask({ do: 'end' });
}

const isHost = (): boolean => peers.lobby !== null && peers.lobby.own === peers.lobby.host;

/** The events of the host may be the only ones that have set it, and the next host needs to know. */
const tellWhatEnds = () => peers.deliver('ends with host', endsWithHost);
peers.on('ends with host', (ends, from) => {
  if (from === peers.lobby?.host) endsWithHost = ends === true;
});

/** What others told meanwhile is missing here, and the other way around. */
function onReconnected(): void {
  isWholeAsked = true;
  for (const state of Object.values(sharedStates)) state.onOwnersUncertain?.(false);
  peers.send('whole state', null);
}

type Outcome = 'connected' | 'cancelled' | 'unreachable';
let connecting: Promise<Outcome> | null = null;
function connect(): Promise<Outcome> {
  if (peers.connection?.isOpen()) return Promise.resolve('connected');
  connecting ??= open().finally(() => {
    connecting = null;
  });
  return connecting;
}
async function open(): Promise<Outcome> {
  const serviceUrl = page?.game.options.playServiceUrl;
  if (!page || !serviceUrl) {
    // Not an error of the game: its events see that joining failed.
    console.log('This game was exported by an editor that has no service for lobbies.');
    return 'unreachable';
  }
  const player = await authenticatePlayer(page);
  if (!player) return 'cancelled';
  const game = page.game.data.properties?.projectUuid ?? '';
  try {
    peers.connection = await LobbyConnection.open(
      serviceUrl,
      { game, ...player },
      {
        onLobby,
        onLobbies(listed) {
          lobbies = listed;
          showWindow();
        },
        onRefused: failSearch,
        onMessage: (from, data) => peers.onMessage(from, data),
        onReconnected,
      },
    );
    return 'connected';
  } catch (error) {
    console.warn(error);
    return 'unreachable';
  }
}
const ask = (request: LobbyRequest) => peers.connection?.ask(request);

async function openLobbiesWindow(): Promise<void> {
  if (!page || lobbiesWindow) return;
  lobbiesWindow = new LobbiesWindow(page.element, ask, closeWindow);
  showWindow();
  const outcome = await connect();
  if (outcome === 'connected') ask({ do: 'list' });
  else if (outcome === 'cancelled') closeWindow();
  else lobbiesWindow?.showProblem(unreachable);
}

// --- Quick joining

interface Search {
  hideLoader(): void;
  showsLobbies: boolean;
}
let search: Search | null = null;

function finishSearch(): void {
  search?.hideLoader();
  search = null;
}
function failSearch(reason: Refusal): void {
  if (!search) return;
  const { showsLobbies } = search;
  finishSearch();
  failureReason = reason;
  happened.add('quick join failed');
  if (showsLobbies) void openLobbiesWindow();
}
async function quickJoin(showsLoader: boolean, showsLobbies: boolean, lobby?: string): Promise<void> {
  if (search || !page || peers.isPlaying()) return;
  const cancel = () => {
    ask({ do: 'leave' });
    failSearch('UNKNOWN');
  };
  const started: Search = {
    hideLoader: showsLoader ? showLobbyLoader(page.element, cancel) : () => {},
    showsLobbies,
  };
  search = started;
  // An empty variable, for example. It isn't a wish for any lobby.
  if (lobby === '') return failSearch('UNKNOWN');
  const outcome = await connect();
  // The player may have cancelled meanwhile.
  if (search !== started) return;
  if (outcome === 'connected') {
    ask({ do: 'quickJoin', lobby });
    return;
  }
  // The lobbies would ask for the name again.
  if (outcome === 'cancelled') started.showsLobbies = false;
  failSearch('UNKNOWN');
}

// --- Playing together

function sendState(scene: RuntimeScene): void {
  // The others would follow into a scene that is about to end.
  if (scene.request) return;
  const now = performance.now();
  const { connection } = peers;
  // A little early is better than a frame late.
  if (!connection || connection.isBusy() || now - lastSent < 1000 / rate - 4) return;
  lastSent = now;
  const isWhole = isWholeAsked || now - lastWhole > wholeInterval;
  const options = { now, isWhole, isAsked: isWholeAsked };
  if (isWhole) lastWhole = now;
  isWholeAsked = false;
  const states: Record<string, unknown> = {};
  for (const [name, state] of Object.entries(sharedStates)) {
    const content = state.collect(scene, options);
    if (content !== undefined) states[name] = content;
  }
  tellStates(connection, scene.getName(), states);
}
/** What is too long for one message comes in several. */
function tellStates(connection: LobbyConnection, scene: string, states: Record<string, unknown>): void {
  if (connection.sendState({ kind: 'state', content: { scene, states } })) return;
  const parts = divide(states);
  if (parts.length === 0) warnOfLength(JSON.stringify(states));
  for (const part of parts) tellStates(connection, scene, part);
}
function divide(states: Record<string, unknown>): Record<string, unknown>[] {
  const [[name, content] = ['', null], ...others] = Object.entries(states);
  if (others.length > 0) return halve(states);
  return (sharedStates[name]?.divide?.(content) ?? []).map((part) => ({ [name]: part }));
}
peers.on('state', (content, from) => {
  const scene = page?.game.getSceneStack().getCurrentScene();
  if (!scene || !peers.isPlaying() || !isRecord(content) || !isRecord(content['states'])) return;
  const { states } = content;
  for (const [name, state] of Object.entries(sharedStates)) {
    // Instances and scene variables only make sense in the same scene.
    const isHere = content['scene'] === scene.getName() || name === 'scenes';
    const received = (states as Record<string, unknown>)[name];
    if (isHere && received !== undefined) state.receive(scene, received, from);
  }
});

/** No game changes the scene so often: it would only hold up what there is to tell. In milliseconds. */
const mostAsked = 5;
const askedInterval = 5000;
let asked: { from: number; time: number }[] = [];

/** Whoever enters a scene, or comes back, needs all that is there. */
peers.on('whole state', (_, from) => {
  const now = performance.now();
  asked = asked.filter(({ time }) => now - time < askedInterval);
  if (asked.filter((each) => each.from === from).length >= mostAsked) return;
  asked.push({ from, time: now });
  isWholeAsked = true;
});

registerExtensionCallbacks('Multiplayer', {
  onSceneLoaded(scene) {
    noteSceneStart(scene);
    if (!peers.isPlaying()) return;
    peers.send('whole state', null);
    // The others hand over what they have kept for this player once they know what is here.
    isWholeAsked = true;
  },
  onSceneResumed: noteSceneResumed,
  onScenePreEvents() {
    happened.beginFrame();
    beginMessagesFrame(performance.now());
    peers.receiveAll();
  },
  onScenePostEvents(scene) {
    if (peers.isPlaying() && peers.getOthers().length > 0) scene.runAtEndOfStep(() => sendState(scene));
  },
});

export const multiplayer = {
  getLobbyID: (): string => peers.lobby?.id ?? '',
  authenticateAndQuickJoinWithLobbyID: (
    _scene: RuntimeScene,
    lobby: string,
    showsLoader: boolean,
    showsLobbies: boolean,
  ) => quickJoin(showsLoader, showsLobbies, lobby),
  authenticateAndQuickJoinLobby: (_scene: RuntimeScene, showsLoader: boolean, showsLobbies: boolean) =>
    quickJoin(showsLoader, showsLobbies),
  isSearchingForLobbyToJoin: (): boolean => search !== null,
  hasQuickJoinJustFailed: (): boolean => happened.has('quick join failed'),
  getQuickJoinFailureReason: (): string => failureReason,

  openLobbiesWindow,
  closeLobbiesWindow: closeWindow,
  isLobbiesWindowOpen: (): boolean => lobbiesWindow !== null,
  showLobbiesCloseButton(_scene: RuntimeScene, isShown: boolean): void {
    canCloseWindow = isShown;
    showWindow();
  },

  endLobbyGame: () => ask({ do: 'end' }),
  leaveGameLobby(): void {
    finishSearch();
    ask({ do: 'leave' });
  },
  hasLobbyGameJustStarted: (): boolean => happened.has('started'),
  isLobbyGameRunning: (): boolean => peers.isPlaying(),
  hasLobbyGameJustEnded: (): boolean => happened.has('ended'),
  isCurrentPlayerHost: isHost,
  /** For one frame at least, however soon the new host is heard. */
  isMigratingHost: (): boolean => isMigratingHost() || happened.has('host changed'),
  endLobbyWhenHostLeaves(ends: boolean): void {
    if (ends === endsWithHost) return;
    endsWithHost = ends;
    if (isHost()) tellWhatEnds();
  },

  getPlayersInLobbyCount: (): number => peers.lobby?.players.length ?? 0,
  isPlayerConnected: (player: number): boolean =>
    peers.lobby?.players.some(({ number, isConnected }) => number === player && isConnected) ?? false,
  getCurrentPlayerNumber: (): number => peers.lobby?.own ?? 0,
  getPlayerUsername,
  getCurrentPlayerUsername: (): string => getPlayerUsername(peers.lobby?.own ?? 0),

  getObjectsSynchronizationRate: (): number => rate,
  setObjectsSynchronizationRate(wanted: number): void {
    if (!Number.isNaN(wanted)) rate = Math.min(60, Math.max(1, wanted));
  },

  /** For gameplay tests, which have no service. */
  playInLobby(lobby: Lobby): void {
    onLobby(lobby);
  },
  /** The next test begins without what events have set, or seen, in this one. */
  forgetLobby(): void {
    if (peers.isPlaying()) endGame();
    peers.reset();
    closeWindow();
    forgetMessages();
    happened.forget();
    [endsWithHost, canCloseWindow, rate, failureReason] = [false, true, 30, ''];
  },
  receiveMessage: receiveCustomMessage,
};

function getPlayerUsername(player: number): string {
  return peers.lobby?.players.find(({ number }) => number === player)?.name ?? '';
}
