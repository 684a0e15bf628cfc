/*
 * Drives the Steamworks functions of the runtime end to end, with the real Electron scripts
 * between them and a Steam client made of plain objects. The setup loads those scripts first, then
 * imports the runtime functions, and finally runs the collected companions, which start Steam.
 * Actions on Steam are logged in one list that the tests compare, and a proxy notes which
 * functions were looked up. The last test compares those names with what the extension declares,
 * so it needs the tests before it to have run.
 */
import { readFileSync } from 'node:fs';
import { compileFunction } from 'node:vm';
import { createCoreLibrary } from '@core/initialize';
import { AsyncTask, Variable } from '@runtime/engine';
import { beforeAll, expect, test } from 'vitest';
import type { GamePage } from '../../game/GamePage';
import * as extension from './JsExtension';

/** What the game made Steam do. */
const done: string[] = [];
/**
 * Makes a function that logs its name and arguments, joined by spaces, and then gives the fixed
 * answer. For example, note('claim', true)('first-win') logs 'claim first-win' and returns true.
 */
const note =
  (name: string, answer?: unknown) =>
  (...values: unknown[]) => {
    done.push([name, ...values].join(' '));
    return answer;
  };
const ada = { steamId64: 76561198000000001n };
const grace = { steamId64: 76561198000000002n };
/**
 * Builds a new attribute map per call. A change in one lobby therefore doesn't show in another,
 * not even in one made later with the same id.
 */
const makeLobby = (id: bigint) => {
  const data = new Map([['map', 'Harbour']]);
  return {
    id,
    leave: note(`leave ${id}`),
    openInviteDialog: note('invite'),
    // The counts are bigints, while the tests expect the plain numbers 2 and 4, so the conversion
    // has to happen on the way to the game.
    getMemberCount: () => 2n,
    getMemberLimit: () => 4n,
    getMembers: () => [ada, grace],
    getOwner: () => ada,
    setJoinable: note('joinable', true),
    getData: (key: string) => data.get(key) ?? null,
    // A map that was just written to holds at least one entry, so this comparison always gives
    // true, as a success flag.
    setData: (key: string, value: string) => data.set(key, value).size > 0,
  };
};
const files = new Map<string, string>();
const controller = {
  activateActionSet: note('action set'),
  // 7n is what getDigitalAction gives for 'jump'. Other names get 0n, so 'duck' counts as not
  // pressed.
  isDigitalActionPressed: (action: bigint) => action === 7n,
  getAnalogActionVector: () => ({ x: 0.5, y: -1 }),
};
const steam = {
  achievement: { activate: note('claim', true), clear: note('unclaim', true), isActivated: () => true },
  localplayer: {
    getSteamId: () => ada,
    getName: () => 'Ada',
    getIpCountry: () => 'GB',
    getLevel: () => 12,
    setRichPresence: note('presence'),
  },
  utils: { getServerRealTime: () => 1_800_000_000, isSteamRunningOnSteamDeck: () => true },
  apps: {
    isVacBanned: () => true,
    isLowViolence: () => true,
    isAppInstalled: (id: number) => id === 480,
    appInstallDir: (id: number) => `/games/${id}`,
    currentGameLanguage: () => 'english',
    currentBetaName: () => null,
    appBuildId: () => 31,
  },
  cloud: {
    isEnabledForAccount: () => true,
    isEnabledForApp: () => true,
    fileExists: (name: string) => files.has(name),
    writeFile: (name: string, content: string) => files.set(name, content).size > 0,
    // Gives false for a name that isn't stored, which is how deleting the same file twice comes to
    // differ.
    deleteFile: (name: string) => files.delete(name),
  },
  matchmaking: {
    createLobby: async (visibility: number, players: number) => {
      // Logs the numbers that arrive here: the test passes 'Public' and finds 'create 2 4', so the
      // name has become a number by then.
      note('create')(visibility, players);
      return makeLobby(109775240000000001n);
    },
    // Resolves for whatever id arrives, so the 'failure' expected for 'nonsense' doesn't come from
    // here.
    joinLobby: async (id: bigint) => makeLobby(id),
    getLobbies: async () => [makeLobby(109775240000000002n)],
  },
  input: {
    init: note('input'),
    getControllers: () => [controller],
    getActionSet: (name: string) => name,
    getDigitalAction: (name: string) => (name === 'jump' ? 7n : 0n),
    getAnalogAction: () => 8n,
  },
};

/** The scripts of the desktop package, joined as Electron joins its processes. */
function startPackage(): void {
  // Listeners for synchronous messages and handlers for requests share this map, so a channel name
  // can serve one of the two.
  const handlers = new Map<string, (event: object, name: string, values: unknown[]) => unknown>();
  const keep = (channel: string, handler: never) => handlers.set(channel, handler);
  const makeEvent = () => ({ returnValue: undefined, senderFrame: { url: 'game://game/index.html' } });
  const modules: Record<string, unknown> = {
    'steamworks.js': { init: note('start', steam), electronEnableSteamOverlay() {} },
    electron: {
      ipcMain: { on: keep, handle: keep },
      ipcRenderer: {
        // A synchronous handler answers by setting returnValue on the event. What it returns is
        // dropped, and the new event per call keeps an earlier answer from being read again.
        sendSync(channel: string, name: string, values: unknown[]) {
          const event = makeEvent();
          handlers.get(channel)!(event, name, values);
          return event.returnValue;
        },
        // Here the handler's return value is the answer. Being async, this turns an exception in
        // the handler into a rejected promise.
        invoke: async (channel: string, name: string, values: unknown[]) =>
          handlers.get(channel)!(makeEvent(), name, values),
      },
      contextBridge: {
        // Puts the bridge on the global object, where steamworkstools looks for it once, while it
        // is being loaded. The package must therefore start before that import.
        exposeInMainWorld: (name: string, bridge: object) => Object.assign(globalThis, { [name]: bridge }),
      },
    },
  };
  // The path is relative to the working directory, so the tests have to run from the folder that
  // contains Runtime. Each script gets a require that looks names up in the modules above.
  for (const script of ['steam.js', 'steamPreload.js'])
    compileFunction(readFileSync(`Runtime/templates/Electron/${script}`, 'utf8'), ['require'])(
      (name: string) => modules[name],
    );
}

type Functions = Record<string, (...values: unknown[]) => unknown>;
let steamworks: Functions;
/**
 * Filled by the proxy in beforeAll and read by the last test.
 */
const called = new Set<string>();
const page = { game: { getExtensionProperty: () => '480' } } as unknown as GamePage;

beforeAll(async () => {
  startPackage();
  const companions: ((page: GamePage) => void)[] = [];
  const { vi } = await import('vitest');
  vi.doMock('@runtime/engine', async (importOriginal) => ({
    ...(await importOriginal<object>()),
    // Keeps the companions instead of registering them, so that the functions can be tried before
    // Steam starts and the companions run by hand afterwards.
    addGameCompanion: (companion: (page: GamePage) => void) => companions.push(companion),
  }));
  const tools = (await import('./steamworkstools')) as unknown as { steamworks: Functions };
  await import('./Z_steamworksinputtools');
  // Notes a name when a test looks it up. The functions for the current lobby call their siblings
  // on the bare object, not through this proxy, so a sibling counts only if a test uses it
  // directly.
  steamworks = new Proxy(tools.steamworks, {
    get(functions, name: string) {
      called.add(name);
      return functions[name];
    },
  });
  // Until a companion has run, nothing is loaded and a text function answers with the empty text.
  expect(steamworks['isSteamworksProperlyLoaded']!()).toBe(false);
  expect(steamworks['getName']!()).toBe('');
  for (const companion of companions) companion(page);
});

/** Runs a function that has a variable for its result, and returns what is in the variable afterwards. */
async function resultOf(name: string, ...values: unknown[]): Promise<unknown> {
  // The variable goes in as the last argument. Functions that return a task are updated repeatedly
  // until the task reports its end, which gives the promise behind it time to settle; the others
  // have already stored their result.
  const variable = new Variable();
  const task = steamworks[name]!(...values, variable);
  if (task instanceof AsyncTask) await expect.poll(() => task.update(16)).toBe(true);
  return variable.toObject();
}

test('games read what Steam knows', () => {
  const expected: [name: string, values: unknown[], answer: unknown][] = [
    ['isSteamworksProperlyLoaded', [], true],
    ['getAppID', [], 480],
    ['hasAchievement', ['first-win'], true],
    ['getSteamId', [], '76561198000000001'],
    ['getName', [], 'Ada'],
    ['getCountry', [], 'GB'],
    ['getLevel', [], 12],
    ['isVacBanned', [], true],
    ['isLowViolence', [], true],
    ['getServerRealTime', [], 1_800_000_000],
    ['isOnSteamDeck', [], true],
    ['isAppInstalled', ['480'], true],
    ['isAppInstalled', ['481'], false],
    ['getAppInstallDirectory', ['480'], '/games/480'],
    ['currentGameLanguage', [], 'english'],
    ['currentBetaName', [], ''],
    ['getBuildId', [], 31],
    ['isCloudEnabled', [], true],
    ['getControllerCount', [], 1],
    ['isDigitalActionPressed', [0, 'jump'], true],
    ['isDigitalActionPressed', [0, 'duck'], false],
    ['isDigitalActionPressed', [3, 'jump'], false],
    ['getAnalogActionVectorX', [0, 'move'], 0.5],
    ['getAnalogActionVectorY', [0, 'move'], -1],
  ];
  // Name and arguments are part of the comparison, so that a failure shows which row it belongs
  // to.
  for (const [name, values, answer] of expected)
    expect([name, ...values, steamworks[name]!(...values)]).toEqual([name, ...values, answer]);
});

test('games act on Steam, and learn whether it worked', async () => {
  // Drops what startup and earlier tests logged, so that the list below holds just the four
  // actions.
  done.length = 0;
  steamworks['claimAchievement']!('first-win');
  steamworks['unclaimAchievement']!('first-win');
  steamworks['setRichPresence']!('status', 'In the harbour');
  steamworks['activateActionSet']!(0, 'menu');
  expect(done).toEqual([
    'claim first-win',
    'unclaim first-win',
    'presence status In the harbour',
    'action set menu',
  ]);

  // The order matters: the file has to be written before it is found, and the second deletion
  // fails because the first removed it.
  expect(await resultOf('writeFile', 'save', '{}')).toBe(true);
  expect(steamworks['fileExists']!('save')).toBe(true);
  expect(await resultOf('deleteFile', 'save')).toBe(true);
  expect(await resultOf('deleteFile', 'save')).toBe(false);
});

test('players meet in lobbies', async () => {
  // Ids travel as text: 109775240000000001 is above 2 to the power of 53 (9007199254740992), so a
  // plain number couldn't hold it exactly.
  const own = '109775240000000001';
  const found = '109775240000000002';
  // Must come before createLobby, because it checks that setting an attribute fails while there is
  // no current lobby.
  expect(await resultOf('setCurrentLobbyAttribute', 'map', 'Castle')).toBe(false);
  expect(await resultOf('joinLobby', 'nonsense')).toBe('failure');
  expect(await resultOf('getLobbiesList')).toEqual([found]);
  expect(await resultOf('getLobbyMembersList', found)).toEqual(['76561198000000001', '76561198000000002']);

  done.length = 0;
  expect(await resultOf('createLobby', 'Public', 4)).toBe(own);
  expect(await resultOf('setCurrentLobbyAttribute', 'map', 'Castle')).toBe(true);
  expect(await resultOf('setCurrentLobbyJoinability', false)).toBe(true);
  steamworks['openDialogForInvitingUsersToTheCurrentLobby']!();
  const ofLobby = ['getLobbyMemberCount', 'getLobbyMemberLimit', 'getLobbyOwner'];
  expect(ofLobby.map((name) => steamworks[name]!(found))).toEqual([2, 4, '76561198000000001']);
  expect([
    steamworks['getCurrentLobbyId']!(),
    steamworks['getCurrentLobbyAttribute']!('map'),
    steamworks['getLobbyAttribute']!(found, 'map'),
    steamworks['getCurrentLobbyMemberCount']!(),
    steamworks['getCurrentLobbyMemberLimit']!(),
    steamworks['getCurrentLobbyOwner']!(),
  ]).toEqual([own, 'Castle', 'Harbour', 2, 4, '76561198000000001']);

  // The log at the end has the own lobby left before the found one, although leaving is asked for
  // once: joining another lobby leaves the current one.
  expect(await resultOf('joinLobby', found)).toBe(found);
  steamworks['leaveCurrentLobby']!();
  expect(steamworks['getCurrentLobbyId']!()).toBe('');
  expect(await resultOf('getCurrentLobbyMembersList')).toEqual([]);
  expect(done).toEqual(['create 2 4', 'joinable false', 'invite', `leave ${own}`, `leave ${found}`]);
});

test('that is all that events can do', () => {
  const vn = createCoreLibrary();
  vn.loadExtension((text) => text, vn, vn.JsPlatform.get(), extension);
  const { extensions } = vn.JsPlatform.get();
  const { actions, conditions, expressions, strExpressions } = extensions.find(
    ({ name }) => name === 'Steamworks',
  )!;
  // An instruction names either a direct function or an asynchronous one, so whichever is filled
  // in counts.
  const declared = [actions, conditions, expressions, strExpressions].flatMap(({ items }) =>
    [...items.values()].map(({ functionName, asyncFunctionName }) => functionName || asyncFunctionName),
  );
  const missing = declared.filter((name) => !called.has(name.replace('vnrt.steamworks.', '')));
  // The count is compared too, so a newly declared instruction fails here until the number is
  // raised, and stays in the missing list until a test calls its function.
  expect([declared.length, missing]).toEqual([46, []]);
});
