/*
 * Gives games their Steam functions by sending a name and values over a bridge that the desktop
 * package puts into the page. A companion receives the page, remembers its game and starts Steam
 * with the game's id; until that succeeds, nothing else is sent. Direct questions fall back to an
 * empty value of the expected kind, while slower requests become tasks that store their answer in
 * a variable. The same functions thus run without Steam, for example in a browser.
 */
import { addGameCompanion, PromiseTask, type RuntimeGame, type Variable } from '@runtime/engine';

/** The preload script of the desktop package puts it into the page. Answers are `undefined` without Steam. */
interface SteamBridge {
  call(name: string, ...values: unknown[]): unknown;
  request(name: string, ...values: unknown[]): Promise<unknown>;
}

/**
 * Read once while this module loads, so the preload script must have set it by then. Elsewhere it
 * stays undefined.
 */
const bridge = (globalThis as { steamBridge?: SteamBridge }).steamBridge;
let game: RuntimeGame | undefined;
let isLoaded = false;

addGameCompanion((page) => {
  // Has to be set before the start call below, because getAppID reads the id from it.
  game = page.game;
  // Steam finds the id itself in games that it started.
  isLoaded = bridge?.call('start', getAppID() || undefined) === true;
});

function getAppID(): number {
  // A missing game or property gives NaN and an empty text gives 0, both of which end as 0. The
  // text '480' becomes 480.
  return Number(game?.getExtensionProperty('Steamworks', 'AppID')) || 0;
}

/**
 * Sends nothing until Steam has started. The start call itself must go to the bridge directly,
 * since isLoaded is still false at that point.
 */
const call = (name: string, ...values: unknown[]) => (isLoaded ? bridge?.call(name, ...values) : undefined);

type Kind = 'boolean' | 'number' | 'string';
type ValueOf<K extends Kind> = { boolean: boolean; number: number; string: string }[K];
/**
 * What a question answers when Steam gives nothing usable.
 */
const empty: { [K in Kind]: ValueOf<K> } = { boolean: false, number: 0, string: '' };

/** A function that the desktop package answers under the same name. */
export const ask =
  <K extends Kind>(kind: K, name: string) =>
  (...values: readonly (string | number | boolean)[]): ValueOf<K> => {
    // The type is checked as well as presence: a null beta name isn't a string and becomes '', and
    // a bigint wouldn't pass as a number but become 0.
    const answer = call(name, ...values);
    return typeof answer === kind ? (answer as ValueOf<K>) : empty[kind];
  };

/** Does something, and stores whether it succeeded. */
const succeed =
  (name: string) =>
  (...parameters: readonly [...(string | boolean)[], Variable]): void =>
    (parameters.at(-1) as Variable).setBoolean(call(name, ...parameters.slice(0, -1)) === true);

/**
 * Starts at once and returns a task for the engine to wait on. Without Steam, or with an answer of
 * null or undefined, the variable gets the text 'failure', so events can tell this from an id or a
 * list.
 */
const request = (result: Variable, name: string, ...values: unknown[]) =>
  new PromiseTask(
    (async () => {
      const answer = isLoaded ? await bridge?.request(name, ...values) : undefined;
      result.fromObject(answer ?? 'failure');
    })(),
  );

export const steamworks = {
  // A function, because the flag changes after this object has been built.
  isSteamworksProperlyLoaded: (): boolean => isLoaded,
  getAppID,

  claimAchievement: ask('boolean', 'claimAchievement'),
  unclaimAchievement: ask('boolean', 'unclaimAchievement'),
  hasAchievement: ask('boolean', 'hasAchievement'),

  getSteamId: ask('string', 'getSteamId'),
  getName: ask('string', 'getName'),
  getCountry: ask('string', 'getCountry'),
  getLevel: ask('number', 'getLevel'),
  isVacBanned: ask('boolean', 'isVacBanned'),
  isLowViolence: ask('boolean', 'isLowViolence'),
  setRichPresence: ask('boolean', 'setRichPresence'),
  getServerRealTime: ask('number', 'getServerRealTime'),
  isOnSteamDeck: ask('boolean', 'isOnSteamDeck'),

  createLobby: (visibility: string, players: number, result: Variable) =>
    request(result, 'createLobby', visibility, players),
  getLobbiesList: (result: Variable) => request(result, 'getLobbiesList'),
  joinLobby: (lobby: string, result: Variable) => request(result, 'joinLobby', lobby),
  // Asks directly rather than through a task, and empties the list when there is no answer.
  getLobbyMembersList: (lobby: string, players: Variable): void =>
    players.fromObject(call('getLobbyMembersList', lobby) ?? []),
  getLobbyAttribute: ask('string', 'getLobbyAttribute'),
  getLobbyMemberCount: ask('number', 'getLobbyMemberCount'),
  getLobbyMemberLimit: ask('number', 'getLobbyMemberLimit'),
  getLobbyOwner: ask('string', 'getLobbyOwner'),

  leaveCurrentLobby: ask('boolean', 'leaveCurrentLobby'),
  openDialogForInvitingUsersToTheCurrentLobby: ask('boolean', 'openInviteDialog'),
  setCurrentLobbyAttribute: succeed('setCurrentLobbyAttribute'),
  setCurrentLobbyJoinability: succeed('setCurrentLobbyJoinability'),
  getCurrentLobbyId: ask('string', 'getCurrentLobbyId'),
  // The functions for the current lobby first ask for its id and then use the general function, so
  // they make two calls. Without a lobby the id is ''. Naming steamworks inside its own definition
  // works because these bodies run later.
  getCurrentLobbyMembersList: (players: Variable): void =>
    steamworks.getLobbyMembersList(steamworks.getCurrentLobbyId(), players),
  getCurrentLobbyAttribute: (attribute: string): string =>
    steamworks.getLobbyAttribute(steamworks.getCurrentLobbyId(), attribute),
  getCurrentLobbyMemberCount: (): number => steamworks.getLobbyMemberCount(steamworks.getCurrentLobbyId()),
  getCurrentLobbyMemberLimit: (): number => steamworks.getLobbyMemberLimit(steamworks.getCurrentLobbyId()),
  getCurrentLobbyOwner: (): string => steamworks.getLobbyOwner(steamworks.getCurrentLobbyId()),

  isAppInstalled: ask('boolean', 'isAppInstalled'),
  getAppInstallDirectory: ask('string', 'getAppInstallDirectory'),
  currentGameLanguage: ask('string', 'currentGameLanguage'),
  currentBetaName: ask('string', 'currentBetaName'),
  getBuildId: ask('number', 'getBuildId'),

  isCloudEnabled: ask('boolean', 'isCloudEnabled'),
  fileExists: ask('boolean', 'fileExists'),
  writeFile: succeed('writeFile'),
  deleteFile: succeed('deleteFile'),
};
