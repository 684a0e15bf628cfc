/** Which instances of a scene players have in common, and who tells the others about each. */

import { isRecord } from '@core/tables/isRecord';
import type { InstanceData } from '@core/tables/savedFormat';
import { perScene, type RuntimeScene } from '@runtime/engine';
import { FieldReader, FieldWriter } from '../../internal/savedFields';
import type { SharedState } from '../messageManager';
import type { MultiplayerObjectRuntimeBehavior } from '../multiplayerobjectruntimebehavior';
import { peers, settlingTime } from '../peerJsHelper';
import { type InstanceValues, isShowable, isWholeDescription, readInstance } from './instanceState';
import { behaviorType } from './objectProperties';
import { Turns } from './Turns';

type Shared = MultiplayerObjectRuntimeBehavior;

/** In milliseconds. Events that run for all create and delete the same things, but not at the same moment. */
const grace = 1000;
const wholeInterval = 2000;
/** How long deletions are remembered. Owners use an id again before that, and the others learn it from them. */
const longestMemory = 2 * settlingTime;
/** How many instances a message describes in full: of those that others know, and with those that are new. */
const mostRepeated = 25;
const mostDescribed = 50;
/** More than players can tell of in time: others can't fill a scene with them. */
const mostShared = 5000;
/** How many unknown ids of a message are looked into. Those with a whole description come first. */
const mostMet = 200;

/** What its owner tells of an instance: only what has changed, but for its object and its owner. */
export interface InstanceNews {
  object: string;
  owner: number;
  /** The time of the scene when it was created. Only with a whole description. */
  sceneTime?: number;
  values?: InstanceValues;
}

/** Whether the same events may have created both. Whoever loads a scene more slowly runs them later. */
const isAsOld = (member: Shared, { sceneTime }: Record<string, unknown>): boolean =>
  member.getAge() < grace || Math.abs(member.sceneTime - Number(sceneTime)) < grace;

/** Whether the events of its owner, who has loaded the scene later, may still create it, too. */
const isEarly = (member: Shared, ownersSceneTime: unknown): boolean => {
  // Earlier versions of the game don't tell it.
  if (typeof ownersSceneTime !== 'number') return true;
  const timeLeft = member.sceneTime + grace - ownersSceneTime;
  // Nobody waits longer for that.
  return timeLeft > 0 && timeLeft < 2 * settlingTime;
};

const toCoordinate = (value: unknown): number => (isShowable(Number(value)) ? Number(value) : 0);

class SharedInstances {
  readonly members = new Set<Shared>();
  /** By the id that all players know. */
  readonly byId = new Map<string, Shared>();
  /** When instances were deleted here, whether this player owned them, and who else has told of it. */
  private readonly deletions = new Map<string, { time: number; isOwn: boolean; toldBy?: number }>();
  /** The owners that the host has told of last. */
  readonly owners = new Map<string, number>();
  /** While news are followed, creations and deletions aren't those of this player's events. */
  isFollowing = false;
  /** Where this scene was last shared with others: who comes back there finds what they had left. */
  lobby = '';
  /** The ids of what was placed in the editor. A hot reload can change them. */
  private placed: { instances: InstanceData[] | undefined; ids: ReadonlySet<unknown> } | null = null;

  readonly turns = new Turns();
  readonly writer = new FieldWriter(
    () => undefined,
    (object) => object.findBehavior<Shared>(behaviorType)?.id ?? '',
  );
  private readonly reader = new FieldReader(
    { has: (id) => this.byId.has(String(id)), get: (id) => this.byId.get(String(id))?.owner },
    () => undefined,
  );

  constructor(private readonly scene: RuntimeScene) {}

  add(member: Shared): void {
    this.members.add(member);
    // Instances that were placed in the editor are the same for all. Some may still hear that a former one was deleted.
    const { persistentUuid } = member.owner;
    const isTaken =
      this.byId.has(persistentUuid) ||
      this.wasDeleted(persistentUuid, member.isOwn() ? settlingTime : longestMemory);
    if (persistentUuid && !isTaken) this.name(member, persistentUuid);
  }
  remove(member: Shared): void {
    this.members.delete(member);
    if (!member.id) return;
    this.byId.delete(member.id);
    if (!this.isFollowing) this.noteDeletion(member.id, member.isOwn());
  }
  /** What leaves with its owner can come back at any time. */
  dismiss(member: Shared): void {
    member.owner.deleteFromScene();
    this.deletions.delete(member.id);
  }
  private noteDeletion(id: string, isOwn: boolean, toldBy?: number): void {
    this.deletions.set(id, { time: performance.now(), isOwn, toldBy });
  }
  private wasDeleted(id: string, within: number): boolean {
    const deletion = this.deletions.get(id);
    return deletion !== undefined && performance.now() - deletion.time < within;
  }
  name(member: Shared, id: string): void {
    if (this.byId.get(member.id) === member) this.byId.delete(member.id);
    member.id = id;
    this.byId.set(id, member);
  }

  /**
   * Everything is told again from time to time, for others to correct what their own events did to it. Each message has
   * only a part of that: hundreds of instances at once would hold up the game, and what happens meanwhile.
   */
  collect({ now, isWhole, isAsked }: Parameters<SharedState['collect']>[1]) {
    this.turns.beginMessage();
    const states: Record<string, InstanceNews> = {};
    const own: Shared[] = [];
    for (const member of this.members)
      if (member.isOwn() && !member.isStale) own.push(member);
      else member.forgetTold();
    this.give(now, isAsked);
    if (isAsked) for (const member of own) member.lastWhole = Number.NEGATIVE_INFINITY;
    // Those that have waited longest come first: otherwise the last of many would never have their turn.
    own.sort((one, other) => one.lastWhole - other.lastWhole || 0);
    let described = 0;
    for (const member of own) {
      const isDue = now - member.lastWhole > wholeInterval;
      const isDescribed = isDue && described < (member.isTold ? mostRepeated : mostDescribed);
      if (isDescribed) described++;
      else if (!member.isTold) continue;
      const news = member.tell(now, isDescribed);
      if (news) states[member.id] = news;
    }
    for (const [id, { time }] of this.deletions) if (now - time > longestMemory) this.deletions.delete(id);
    const recent = [...this.deletions].filter(([, { time, isOwn }]) => isOwn && now - time <= grace);
    const deleted = recent.map(([id]) => id);
    if (!isWhole) return { states, deleted };
    // What others may still take for this player's isn't gone, either.
    const present = [...this.members].filter(
      (member) => (member.isOwn() && !member.isStale) || member.isGiven || member.isHeld(),
    );
    const ids = present.map(({ id }) => id).filter(Boolean);
    // Of many new ones, some come in the next messages. Until then, others keep all that they don't know by an id.
    if (own.some(({ id }) => !id)) ids.push('');
    const sceneTime = this.scene.getTimeManager().getTimeFromStart();
    return { states, deleted, ids, owners: this.listOwners(), sceneTime };
  }
  /** Until its new owner tells of it, that player may not know it. */
  private give(now: number, isAsked: boolean): void {
    const given = [...this.members].filter((member) => member.isGiven && !member.isOwn());
    if (isAsked) for (const member of given) member.lastGiven = Number.NEGATIVE_INFINITY;
    given.sort((one, other) => one.lastGiven - other.lastGiven || 0);
    for (const member of given.slice(0, mostRepeated))
      if (now - member.lastGiven > wholeInterval)
        member.give(now, member.lastGiven === Number.NEGATIVE_INFINITY);
  }
  /** Null for what is held for a player who has just joined: if they know it, they go on with it under its id. */
  private listOwners(): Record<string, number | null> | undefined {
    if (peers.lobby?.own !== peers.lobby?.host) return undefined;
    // Also the host's own: others may have missed that it has taken them.
    const listed = [...this.members].filter((member) => member.id && (member.isOwn() || !member.isGiven));
    const findOwner = (member: Shared) =>
      member.isHeld() && !member.isOwn() ? null : member.getPlayerObjectOwnership();
    return Object.fromEntries(listed.map((member) => [member.id, findOwner(member)]));
  }

  follow({ states, owners, deleted, ids, sceneTime }: Record<string, unknown>, from: number): void {
    this.isFollowing = true;
    this.lobby = peers.lobby?.id ?? '';
    try {
      const present = new Set(Array.isArray(ids) ? ids : []);
      if (from === peers.lobby?.host && isRecord(owners)) this.followOwners(owners, present);
      for (const id of Array.isArray(deleted) ? deleted : []) {
        const member = this.byId.get(String(id));
        if (!member?.isOwnedBy(from)) continue;
        member.owner.deleteFromScene();
        this.noteDeletion(member.id, false, from);
      }
      if (isRecord(states)) this.followStates(states, from);
      if (Array.isArray(ids)) this.deleteMissing(present, { owners, sceneTime }, from);
      this.reader.finish();
      this.deleteDoubles();
    } finally {
      this.isFollowing = false;
    }
  }
  private followOwners(owners: Record<string, unknown>, present: ReadonlySet<unknown>): void {
    for (const member of this.members)
      if (!Object.hasOwn(owners, member.id) && !present.has(member.id)) member.isStale = false;
    this.renameUnknown(owners);
    this.owners.clear();
    for (const [id, owner] of Object.entries(owners)) {
      if (typeof owner !== 'number') continue;
      this.owners.set(id, owner);
      // The host hasn't heard yet that this player is there, and will hand over what it has kept.
      if (present.has(id) && peers.resolve(owner) !== peers.lobby?.host) continue;
      const member = this.byId.get(id);
      // A change reaches all players in one order; this list may be older.
      if (!member || member.hasNewOwner()) continue;
      if (owner === member.properties.playerNumber) continue;
      // The host was still in another scene when this player took it.
      if (member.isOwn() && Number.isFinite(member.ownerChangedAt)) member.tellOwner();
      else member.properties.playerNumber = owner;
    }
  }
  /** Whoever comes back can have things that others had named. Players who don't know them refuse these names. */
  private renameUnknown(known: Record<string, unknown>): void {
    const now = performance.now();
    for (const member of this.members) {
      const { id } = member;
      if (
        !id ||
        !member.isOwn() ||
        member.isStale ||
        Object.hasOwn(known, id) ||
        this.mayName(id, peers.lobby?.own)
      )
        continue;
      // What the host has just given to this player isn't listed yet.
      if (now - member.ownerChangedAt < grace) continue;
      this.noteDeletion(id, true);
      this.byId.delete(id);
      member.id = '';
      member.forgetTold();
    }
  }
  /** Deleted by its owner, who is this player. */
  private isGone(id: string): boolean {
    return this.deletions.get(id)?.isOwn === true && this.wasDeleted(id, settlingTime);
  }
  private mayName(id: string, player: number | undefined): boolean {
    return id.startsWith(`${player}:`) || player === peers.lobby?.host || this.isPlaced(id);
  }
  private isPlaced(id: string): boolean {
    const { instances } = this.scene.data;
    if (this.placed?.instances !== instances) this.placed = null;
    this.placed ??= { instances, ids: new Set(instances?.map(({ persistentUuid }) => persistentUuid)) };
    return this.placed.ids.has(id);
  }
  /** This player's events have created it. Those of others may have done so, too, and know it by another id. */
  private mayHaveTwin(member: Shared): boolean {
    return !member.isCopy && !member.isFamiliar && !this.isPlaced(member.id);
  }
  private isExpected(member: Shared): boolean {
    return !member.id || ((member.isAwaited || member.isHeld()) && this.mayHaveTwin(member));
  }
  private followStates(states: Record<string, unknown>, from: number): void {
    const expected = [...this.members].filter((member) => this.isExpected(member));
    let left = mostMet;
    for (const [id, news] of Object.entries(states)) {
      if (!isRecord(news)) continue;
      const member = this.byId.get(id) ?? (left-- > 0 ? this.meet(id, news, from, expected) : undefined);
      if (!member?.isOwnedBy(from)) continue;
      member.isGiven = member.isAwaited = false;
      member.heldFor = null;
      if (isRecord(news['values'])) this.read(member, news['values']);
    }
  }
  private read(member: Shared, values: Record<string, unknown>): void {
    readInstance(member.owner, values, this.writer, this.reader, (name) => member.isShared(name));
  }
  /** What its owner doesn't have is gone, unless that player has just joined: the host hands over what it has held. */
  private deleteMissing(
    ids: ReadonlySet<unknown>,
    { owners, sceneTime }: Record<string, unknown>,
    from: number,
  ): void {
    const isHost = peers.lobby?.own === peers.lobby?.host;
    const isAllKnown = [...ids].every((id) => this.byId.has(String(id)));
    for (const member of [...this.members]) {
      if (!member.isOwnedBy(from) || ids.has(member.id)) continue;
      // The host inherits what others leave. It may have told this before: not yet as the host, or of the former owner.
      const isInherited = member.properties.playerNumber !== from;
      if (isInherited && (!isRecord(owners) || Object.hasOwn(owners, member.id))) continue;
      if (member.isHeld()) {
        member.awaitOwner(isHost);
        continue;
      }
      // What this player has given is told until its owner knows it.
      if (member.isGiven || (member.isAwaited && member.hasNewOwner())) continue;
      if (!member.id && member.getAge() <= grace) continue;
      // The host's events create things for players whose own events don't. So do saved games.
      if (member.id || !isHost) member.owner.deleteFromScene();
      else if (isAllKnown) member.awaitOwner(member.isAwaited || !isEarly(member, sceneTime));
    }
  }

  /** Somebody gives an instance away, or takes it. */
  followChange(id: string, owner: number, news: unknown, from: number): void {
    const known = this.byId.get(id);
    if (known && !known.isOwnedBy(from) && from !== peers.lobby?.host && from !== owner) return;
    const wasOwn = known?.isOwn() && !known.isStale;
    this.isFollowing = true;
    try {
      const member = known ?? this.receive(id, owner, news, from);
      if (!member) return;
      member.properties.playerNumber = owner;
      member.ownerChangedAt = performance.now();
      member.isAwaited = !member.isOwn();
      member.isStale = false;
      // Its new owner goes on with what the former one had.
      const isNews = !known || (member.isOwn() && !wasOwn);
      if (!isNews || !isRecord(news) || !isRecord(news['values'])) return;
      this.read(member, news['values']);
      this.reader.finish();
    } finally {
      this.isFollowing = false;
    }
  }
  private receive(id: string, owner: number, news: unknown, from: number): Shared | undefined {
    // This player has given it, or had it before, and knows by now that it is gone, or has another id.
    if (from === peers.lobby?.own || this.isGone(id)) return undefined;
    if (this.members.size >= mostShared || !isRecord(news) || !isWholeDescription(news['values']))
      return undefined;
    const isTwin = (each: Shared) =>
      this.mayHaveTwin(each) &&
      each.owner.name === news['object'] &&
      each.isOwnedBy(peers.resolve(owner)) &&
      isAsOld(each, news);
    if ([...this.members].some(isTwin)) return undefined;
    return this.create(id, String(news['object']), owner, news['values']);
  }

  /** An instance that isn't known by its id. It may be one of those that are expected from other players. */
  private meet(
    id: string,
    news: Record<string, unknown>,
    from: number,
    expected: readonly Shared[],
  ): Shared | undefined {
    const { object, owner, values } = news;
    const mayName = this.mayName(id, from) || this.owners.get(id) === from;
    if (!mayName || typeof owner !== 'number' || peers.resolve(owner) !== from) return undefined;
    // What others have told before they heard of a deletion can still come. Who told of it has restarted the scene.
    const isLate = this.wasDeleted(id, grace) && this.deletions.get(id)?.toldBy !== from;
    if (this.isGone(id) || isLate || this.members.size >= mostShared) return undefined;
    // This player's events may have created it, too, or somebody else's for its owner.
    const known = expected.find(
      (each) =>
        each.owner.name === object &&
        this.isExpected(each) &&
        (!each.id || each.isHeld() || isAsOld(each, news)) &&
        each.isOwnedBy(from),
    );
    if (known) {
      this.name(known, id);
      return known;
    }
    return isWholeDescription(values) ? this.create(id, String(object), owner, values) : undefined;
  }
  private create(id: string, name: string, owner: number, values: InstanceValues): Shared | undefined {
    const data = this.scene._objects.get(name);
    if (!data?.behaviors?.some(({ type }) => type === behaviorType)) return undefined;
    const { x, y, layer } = values.fields ?? {};
    const made = this.scene.createObject(name, {
      x: toCoordinate(x),
      y: toCoordinate(y),
      layer: String(layer),
    });
    const member = made?.findBehavior<Shared>(behaviorType);
    if (!member) return undefined;
    member.isCopy = true;
    member.properties.playerNumber = owner;
    this.name(member, id);
    return member;
  }

  /** This player's events have created something after its owner had told of it. */
  private deleteDoubles(): void {
    for (const member of [...this.members]) {
      if (member.id || member.isOwn()) continue;
      const copy = [...this.members].find(
        (each) =>
          each.isCopy &&
          each.owner.name === member.owner.name &&
          each.getPlayerObjectOwnership() === member.getPlayerObjectOwnership() &&
          each.getAge() > member.getAge() &&
          each.getAge() - member.getAge() < grace,
      );
      if (!copy) continue;
      copy.isCopy = false;
      member.owner.deleteFromScene();
    }
  }
}

export const getSharedInstances = perScene((scene) => new SharedInstances(scene));
