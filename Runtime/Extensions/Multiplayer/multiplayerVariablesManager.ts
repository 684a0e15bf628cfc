import { isRecord } from '@core/tables/isRecord';
import {
  addGameCompanion,
  type RuntimeGame,
  type RuntimeScene,
  type Variable,
  type VariablesContainer,
} from '@runtime/engine';
import { RecentChanges } from './internal/RecentChanges';
import { Room } from './internal/Room';
import { Turns } from './internal/Turns';
import { halve, sharedStates } from './messageManager';
import { peers, settlingTime } from './peerJsHelper';

/** The player that owns a variable, by its key; the host owns all others. */
const owners = new Map<string, number>();
/** When each of these owners was told, or set here. */
const changeTimes = new Map<string, number>();
/** When this player has joined the game. */
let joinedAt = 0;
/** When others have joined it. */
const joinTimes = new Map<number, number>();
/** Others can claim names that they invent. These must fill neither the memory nor what the host tells. */
const mostOwners = 5000;
const mostUnknown = 100;
const longestKey = 300;
/** In characters. Values of this length always find room. */
const longestShort = 10_000;
/**
 * Given to this player in scenes that they have yet to enter. There they ask for the value, since it can change until
 * then. By the keys, with the time when they first asked.
 */
const promised = new Map<string, number>();
/** When this player, as the host, has answered that. In milliseconds: a value can be much longer than the question. */
const answerTimes = new Map<string, number>();
const answerInterval = 1000;
const notShared = new WeakSet<Variable>();
let changes = new RecentChanges();
const turns = new Turns();

let game: RuntimeGame | null = null;
addGameCompanion((page) => {
  game = page.game;
});

/** Both the game and the scene can have a variable of a name. */
const listContainers = (scene: RuntimeScene): [key: string, container: VariablesContainer][] => [
  ['game', scene.getGame().getVariables()],
  [`scene ${scene.getName()}`, scene.getVariables()],
];

function* listVariables(scene: RuntimeScene): Generator<[key: string, variable: Variable]> {
  for (const [container, { _variables }] of listContainers(scene))
    for (const [name, variable] of Object.entries(_variables.items)) yield [`${container}/${name}`, variable];
}
function listCurrentVariables(): Map<string, Variable> {
  const scene = game?.getSceneStack().getCurrentScene();
  return new Map(scene ? listVariables(scene) : []);
}
/** Whether it is a variable of the game or of the current scene, also if no event has used it yet. */
function isHere(key: string): boolean {
  const scene = game?.getSceneStack().getCurrentScene();
  return !!scene && listContainers(scene).some(([container]) => key.startsWith(`${container}/`));
}
function findKey(scene: RuntimeScene, wanted: Variable): string | undefined {
  for (const [key, variable] of listVariables(scene)) if (variable === wanted) return key;
  return undefined;
}

/** What isn't shared takes no room. */
const room = new Room(longestShort, () =>
  [...listCurrentVariables().values()].filter((variable) => !notShared.has(variable)),
);

sharedStates['variables'] = {
  collect(scene, { now, isWhole, isAsked }) {
    const own = peers.lobby?.own;
    if (isWhole) askForPromised(now);
    turns.beginMessage();
    if (isAsked) changes.repeatLong();
    const values: Record<string, unknown> = {};
    for (const [key, variable] of listVariables(scene)) {
      // Others change it, so that nothing told before counts once it is this player's again.
      if (peers.resolve(owners.get(key) ?? 0) !== own) changes.repeat(key);
      else if (!notShared.has(variable) && changes.isDue(key, turns)) values[key] = variable.toObject();
    }
    return changes.pick(values, isWhole);
  },
  receive(scene, content, from) {
    if (!isRecord(content)) return;
    for (const [key, variable] of listVariables(scene)) {
      if (!Object.hasOwn(content, key) || notShared.has(variable)) continue;
      if (peers.resolve(owners.get(key) ?? 0) !== from) continue;
      room.follow(variable, content[key]);
    }
  },
  divide: (content) => (isRecord(content) ? halve(content) : []),
  onPlayerJoined(player) {
    joinTimes.set(player, performance.now());
    if (peers.lobby?.own === peers.lobby?.host) handOver(player);
  },
  onBecomingHost() {
    for (const [player, time] of joinTimes) if (performance.now() - time < settlingTime) handOver(player);
  },
  onPlayerLeft(player) {
    for (const [key, owner] of owners) if (owner === player) owners.delete(key);
  },
  onOwnersUncertain() {
    changeTimes.clear();
  },
};

/** Whoever was cut off for a moment may have missed a change of owner, or told of one in vain. What the host says counts. */
sharedStates['variable owners'] = {
  collect(scene, { isWhole }) {
    if (!isWhole || peers.lobby?.own !== peers.lobby?.host) return undefined;
    const known = new Map(listVariables(scene));
    // Variables are made when events first use them: that may not have happened here yet.
    let left = mostUnknown;
    return Object.fromEntries([...owners].filter(([key]) => known.has(key) || left-- > 0));
  },
  receive(scene, content, from) {
    if (from !== peers.lobby?.host || !isRecord(content)) return;
    for (const [key] of listVariables(scene)) {
      const owner = Object.hasOwn(content, key) ? content[key] : 0;
      if (owner !== peers.lobby?.own) promised.delete(key);
      else if (promised.has(key)) continue;
      // The host may have told them before it heard of the latest change, or of this player: what it has kept for
      // them comes with its value.
      const changedAt =
        changeTimes.get(key) ?? (owner === peers.lobby?.own ? joinedAt : Number.NEGATIVE_INFINITY);
      const isSettled = performance.now() - changedAt > settlingTime;
      if (isSettled && typeof owner === 'number') owners.set(key, owner);
    }
  },
};

peers.on('variable owner', (content, from) => {
  if (!isRecord(content) || typeof content['key'] !== 'string' || typeof content['owner'] !== 'number')
    return;
  const { key, owner } = content as { key: string; owner: number };
  const isTooMuch = !owners.has(key) && (owners.size >= mostOwners || key.length > longestKey);
  if (isTooMuch && !listCurrentVariables().has(key)) return;
  const present = peers.resolve(owners.get(key) ?? 0);
  if (from !== present && from !== peers.lobby?.host && from !== owner) return;
  const { own, host } = peers.lobby ?? {};
  // The message comes back to its sender, who may have changed the value since.
  const isGiven = present !== own && from !== own && peers.resolve(owner) === own && 'value' in content;
  promised.delete(key);
  if (isGiven && own !== host && !isHere(key)) {
    if (promised.size < mostOwners) promised.set(key, Number.POSITIVE_INFINITY);
    return;
  }
  changeOwner(key, owner);
  const variable = isGiven && listCurrentVariables().get(key);
  if (variable && !notShared.has(variable)) room.follow(variable, content['value']);
});
function askForPromised(now: number): void {
  const { own = 0, host } = peers.lobby ?? {};
  const wanted: string[] = [];
  for (const [key, askedAt] of promised) {
    if (!isHere(key)) continue;
    if (now - askedAt > settlingTime) {
      // The host plays an earlier version of the game, which doesn't answer.
      promised.delete(key);
      owners.set(key, own);
    } else {
      promised.set(key, Math.min(askedAt, now));
      wanted.push(key);
    }
  }
  if (wanted.length > 0) peers.send('promised variables', wanted, { to: host });
}
peers.on('promised variables', (content, from) => {
  const { own, host } = peers.lobby ?? {};
  if (own !== host || !Array.isArray(content)) return;
  const variables = listCurrentVariables();
  const now = performance.now();
  for (const key of content) {
    const answeredAt = answerTimes.get(key) ?? Number.NEGATIVE_INFINITY;
    if (owners.get(key) !== from || now - answeredAt < answerInterval) continue;
    answerTimes.set(key, now);
    tellOwner(key, from, variables.get(key));
  }
});

function changeOwner(key: string, owner: number): void {
  owners.set(key, owner);
  changeTimes.set(key, performance.now());
}
/** With the value, if this player had it: the new owner goes on with that. */
function tellOwner(key: string, owner: number, variable?: Variable): void {
  const value = variable && !notShared.has(variable) ? variable.toObject() : undefined;
  peers.send('variable owner', { key, owner, value }, { inOrder: true });
}
/** What was kept for a player who has joined. Whoever has it already ignores the value. */
function handOver(player: number): void {
  const variables = listCurrentVariables();
  let left = mostUnknown;
  for (const [key, owner] of owners)
    if (owner === player && (variables.has(key) || left-- > 0)) tellOwner(key, player, variables.get(key));
}
function setOwner(scene: RuntimeScene, variable: Variable, owner: number): void {
  const key = findKey(scene, variable);
  const present = owners.get(key ?? '') ?? 0;
  if (!key || present === owner || !peers.mayGive(present, owner)) return;
  changeOwner(key, owner);
  tellOwner(key, owner, peers.resolve(present) === peers.lobby?.own ? variable : undefined);
}

/** Each game in a lobby starts with what the events say about it. */
export function resetVariableOwners(): void {
  owners.clear();
  promised.clear();
  answerTimes.clear();
  joinedAt = performance.now();
  changes = new RecentChanges();
}

export const multiplayerVariablesManager = {
  getPlayerVariableOwnership: (scene: RuntimeScene, variable: Variable): number =>
    owners.get(findKey(scene, variable) ?? '') ?? 0,
  setPlayerVariableOwnership: setOwner,
  takeVariableOwnership: (scene: RuntimeScene, variable: Variable) =>
    setOwner(scene, variable, peers.lobby?.own ?? 0),
  removeVariableOwnership: (scene: RuntimeScene, variable: Variable) => setOwner(scene, variable, 0),
  disableVariableSynchronization(_scene: RuntimeScene, variable: Variable): void {
    notShared.add(variable);
  },
};
