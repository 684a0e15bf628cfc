/** The scenes of the host: all players are in the same one, and its timers agree. */

import { isRecord } from '@core/tables/isRecord';
import { perScene, type RuntimeScene } from '@runtime/engine';
import { sharedStates } from '../messageManager';
import { peers } from '../peerJsHelper';
import { isShowable } from './instanceState';

/** In milliseconds. Events that run for all change the scene for all, but not at the same moment. */
const grace = 1000;
/** More than a game has open at once, also if it pauses each level to start the next one. */
const mostScenes = 200;
/** A host can invent timers. The next one has them, too, and tells of them in every message. */
const mostTimers = 100;
const longestTimerName = 100;

interface HostScenes {
  names: string[];
  /** Another one for each start of the current scene: names alone don't tell of a restart. */
  starts: number;
}
/** As the host has told last. */
let known: HostScenes | null = null;
let isMigrating = false;
/** The number that the host has told of each scene of this player. */
let heardStarts = new WeakMap<RuntimeScene, number>();

let lastStart = 0;
/** Who was away during a pause finds the scene with the number that it had. */
const getStart = perScene(() => ({ number: ++lastStart }));
/** The names when a scene has started, or gone on, last. */
let started: string[] | null = null;
/** When this player's own events restarted the scene. */
let lastRestart = Number.NEGATIVE_INFINITY;
/** The scene change with which this player follows the host. */
let following: RuntimeScene['request'] = null;
let differentSince = 0;
/** Where this player's own events have been, and when they left: the host may only be on its way there. */
const leftAt = new Map<string, number>();

export const isMigratingHost = (): boolean => isMigrating;
export function forgetHostScenes(waitsForNewHost = false): void {
  known = null;
  heardStarts = new WeakMap();
  isMigrating = waitsForNewHost;
}
export function noteSceneStart(scene: RuntimeScene): void {
  const names = getNames(scene);
  // Where the host still was at last: a short scene between, such as "Loading", may never be told.
  const wasThere = [started, known?.names].some((former) => former && isSame(names, former));
  if (!following && wasThere) lastRestart = performance.now();
  noteSceneResumed(scene);
}
export function noteSceneResumed(scene: RuntimeScene): void {
  if (!following && started) leftAt.set(JSON.stringify(started), performance.now());
  started = getNames(scene);
  following = null;
}

const getStack = (scene: RuntimeScene) => scene.getGame().getSceneStack()._stack;
const getNames = (scene: RuntimeScene): string[] => getStack(scene).map((each) => each.getName());
const isSame = (some: readonly string[], others: readonly string[]) =>
  JSON.stringify(some) === JSON.stringify(others);

sharedStates['scenes'] = {
  collect(scene) {
    if (peers.lobby?.own !== peers.lobby?.host) return undefined;
    const timers = Object.values(scene.getTimers().items).map((timer) => [
      timer._name,
      timer._time,
      timer._paused,
    ]);
    const numbers = getStack(scene).map((each) => getStart(each).number);
    const allStarts = numbers.length > 1 ? numbers : undefined;
    return { names: getNames(scene), starts: getStart(scene).number, allStarts, timers };
  },
  receive(scene, content, from) {
    if (from !== peers.lobby?.host || !isRecord(content) || !Array.isArray(content['names'])) return;
    if (content['names'].length > mostScenes) return;
    isMigrating = false;
    const before = known;
    const names = content['names'].map(String);
    known = { names, starts: Number(content['starts']) };
    const hasMoved = before !== null && !isSame(names, before.names);
    const hasRestarted =
      before !== null && known.starts !== before.starts && (!hasMoved || isOtherStart(scene, known));
    const now = performance.now();
    if (!isSame(names, getNames(scene))) {
      // This player's events may have gone there a moment before the host's do. These can still be where they have been.
      const leftHere = leftAt.get(JSON.stringify(names)) ?? Number.NEGATIVE_INFINITY;
      const isBehind = hasMoved && !hasRestarted && now - leftHere < grace;
      if (isBehind || !differentSince) differentSince = now;
      if ((hasMoved && !isBehind) || now - differentSince > grace) follow(scene, names, hasRestarted);
      return;
    }
    differentSince = 0;
    if (hasMoved || hasRestarted) leftAt.clear();
    if (hasRestarted) {
      const hasFollowed = now - lastRestart < grace;
      lastRestart = Number.NEGATIVE_INFINITY;
      if (!hasFollowed) return follow(scene, names, true);
    }
    heardStarts.set(scene, known.starts);
    // A new host can restart the level from a pause. Earlier versions of the game only tell of the current scene.
    const allStarts = Array.isArray(content['allStarts']) ? content['allStarts'] : [];
    for (const [index, each] of getStack(scene).entries())
      if (index in allStarts && !heardStarts.has(each)) heardStarts.set(each, Number(allStarts[index]));
    // The next message of the same frame can agree with the scene again, but a restart still has to come.
    if (following && scene.request === following && !isRestart(following, scene)) scene.request = null;
    if (Array.isArray(content['timers'])) followTimers(scene, content['timers']);
  },
};

/** Whether the host has left a pause for another run of the scene under it, which this player still has. */
function isOtherStart(scene: RuntimeScene, { names, starts }: HostScenes): boolean {
  const own = getStack(scene)[names.length - 1];
  if (!own || own.getName() !== names.at(-1)) return false;
  const heard = heardStarts.get(own);
  return heard !== undefined && heard !== starts;
}
const isRestart = (request: RuntimeScene['request'], scene: RuntimeScene): boolean =>
  request?.kind === 'replace' && request.sceneName === scene.getName();

/** One step at a time: whoever joins during a pause needs the scene under it, too. */
function follow(scene: RuntimeScene, names: readonly string[], hasRestarted: boolean): void {
  const own = getNames(scene);
  let same = 0;
  while (same < own.length && own[same] === names[same]) same++;
  // For a restart, the last one starts again.
  if (hasRestarted) same = Math.min(same, names.length - 1);
  const sceneName = names[same];
  if (names.length === 0 || (sceneName && !scene.getGame().findScene(sceneName))) return;
  let next = own.slice(0, -1);
  if (!sceneName || (same > 0 && own.length > same + 1)) scene.request = { kind: 'pop' };
  else {
    next = [...own.slice(0, same), sceneName];
    if (same === own.length) scene.request = { kind: 'push', sceneName };
    else scene.request = { kind: 'replace', sceneName, stopsOthers: same === 0 };
  }
  // The next message leads to the next step.
  differentSince = isSame(names, next) ? 0 : Number.NEGATIVE_INFINITY;
  following = scene.request;
  leftAt.clear();
}
function followTimers(scene: RuntimeScene, listed: readonly unknown[]): void {
  const timers = scene.getTimers();
  let left = mostTimers - timers.values().length;
  for (const entry of listed) {
    if (!Array.isArray(entry)) continue;
    const [name, time, isPaused] = entry;
    if (typeof name !== 'string' || typeof time !== 'number' || !isShowable(time)) continue;
    const own = timers.get(name);
    if (!own && (name.length > longestTimerName || left-- <= 0)) continue;
    // Smaller differences are the time that the message took.
    if (own && own._paused === isPaused && Math.abs(own._time - time) < 250) continue;
    timers.start(name);
    const timer = timers.get(name)!;
    timer._time = time;
    timer.setPaused(isPaused === true);
  }
}
