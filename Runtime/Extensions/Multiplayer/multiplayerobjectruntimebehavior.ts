import {
  addGameCompanion,
  ConfiguredBehavior,
  perScene,
  type RuntimeGame,
  type RuntimeObject,
  type RuntimeScene,
  registerBehavior,
} from '@runtime/engine';
import { type Encoded, FieldReader, FieldWriter, type SavedFields } from '../internal/savedFields';
import { isRecord } from './internal/isRecord';
import { objectProperties } from './internal/objectProperties';
import { RecentChanges } from './internal/RecentChanges';
import { sharedStates } from './messageManager';
import { peers } from './peerJsHelper';

const behaviorType = 'Multiplayer::MultiplayerObjectBehavior';

/** In milliseconds. */
const behaviorsInterval = 200;
/** So long a player who deleted an instance ignores its owner, who may delete it as well. */
const deletionGrace = 1000;
/** So long an instance may wait for its owner to tell about it. */
const creationGrace = 1000;

/** What is told about an instance: only what has changed, but for its object and its owner. */
interface ObjectState {
  object: string;
  owner: number;
  values?: Record<string, unknown>;
}

interface SharedObjects {
  members: Set<MultiplayerObjectRuntimeBehavior>;
  /** By the id that all players know. */
  byId: Map<string, MultiplayerObjectRuntimeBehavior>;
  /** When this player deleted instances of others, and its own. */
  deletions: Map<string, number>;
  ownDeletions: Map<string, number>;
  /** The owners that the host has told of. */
  owners: Map<string, number>;
}
const getObjects = perScene<SharedObjects>(() => ({
  members: new Set(),
  byId: new Map(),
  deletions: new Map(),
  ownDeletions: new Map(),
  owners: new Map(),
}));

let game: RuntimeGame | null = null;
addGameCompanion((page) => {
  game = page.game;
});
/** Those under the current one have instances, too. */
const getOpenScenes = (): readonly RuntimeScene[] => game?.getSceneStack()._stack ?? [];

let lastId = 0;
/** While an update is applied, deletions and creations are those of another player. */
let isFollowing = false;

export class MultiplayerObjectRuntimeBehavior extends ConfiguredBehavior(objectProperties)<RuntimeObject> {
  static readonly notSaved: readonly string[] = ['id', 'changes', 'createdAt', 'lastBehaviors'];

  /** Empty until the owner has given one. */
  id = '';
  private changes = new RecentChanges();
  readonly createdAt = performance.now();
  private lastBehaviors = 0;
  private readonly notSynchronized = new Set<string>();

  override onCreated(): void {
    const { members, byId } = getObjects(this.getScene());
    members.add(this);
    // Instances that were placed in the editor are the same for all.
    const { persistentUuid } = this.owner;
    if (persistentUuid && !byId.has(persistentUuid)) this.setId(persistentUuid);
    for (const behavior of this.owner.data.behaviors ?? [])
      if (behavior.synchronizedOverNetwork === false) this.notSynchronized.add(behavior.name);
  }
  override onDestroy(): void {
    const objects = getObjects(this.getScene());
    objects.members.delete(this);
    if (!this.id) return;
    objects.byId.delete(this.id);
    const deletions = this.isOwn() ? objects.ownDeletions : objects.deletions;
    if (!isFollowing) deletions.set(this.id, performance.now());
  }
  setId(id: string): void {
    this.id = id;
    getObjects(this.getScene()).byId.set(id, this);
  }
  isOwnedBy(player: number): boolean {
    return peers.resolve(this.properties.playerNumber) === player;
  }
  isOwn(): boolean {
    return this.isOwnedBy(peers.lobby?.own ?? 0);
  }

  // --- State

  collect(writer: FieldWriter, now: number, isWhole: boolean): ObjectState | undefined {
    if (!this.id) this.setId(`${peers.lobby!.own}:${++lastId}:${Math.random().toString(36).slice(2, 8)}`);
    const values = this.changes.pick(this.write(writer, now, isWhole), now, isWhole);
    return values || isWhole
      ? { object: this.owner.name, owner: this.properties.playerNumber, values }
      : undefined;
  }
  private write(writer: FieldWriter, now: number, isWhole: boolean): Record<string, unknown> {
    const { owner } = this;
    const values: Record<string, unknown> = {};
    for (const [name, value] of Object.entries(writer.writeFields(owner))) values[`field ${name}`] = value;
    for (const [name, variable] of Object.entries(owner.getVariables()._variables.items))
      values[`variable ${name}`] = variable.toObject();
    // Most behaviors follow from the object: theirs is only corrected from time to time.
    if (!isWhole && now - this.lastBehaviors < behaviorsInterval) return values;
    this.lastBehaviors = now;
    for (const behavior of owner.behaviors)
      if (behavior !== this && !this.notSynchronized.has(behavior.name))
        values[`behavior ${behavior.name}`] = { isActive: behavior.activated(), ...writer.write(behavior) };
    return values;
  }

  /** Accepts only what this instance would tell itself, with values of the same kind. */
  follow(values: Record<string, unknown>, writer: FieldWriter, reader: FieldReader): void {
    const { owner } = this;
    const own = writer.writeFields(owner);
    const fields: Record<string, Encoded> = {};
    for (const [key, value] of Object.entries(values)) {
      const [, kind, name = ''] = /^(\w+) (.*)$/s.exec(key) ?? [];
      if (kind === 'field' && Object.hasOwn(own, name) && isSameKind(own[name]!, value)) fields[name] = value;
      else if (kind === 'variable' && owner.getVariables().has(name))
        owner.getVariables().get(name).fromObject(value);
      else if (kind === 'behavior') this.followBehavior(name, value, writer, reader);
    }
    reader.read(owner, { fields });
    owner.showAgain();
  }
  private followBehavior(name: string, state: unknown, writer: FieldWriter, reader: FieldReader): void {
    const behavior = this.owner.behaviors.find((each) => each.name === name);
    if (!behavior || behavior === this || !isRecord(state) || !isRecord(state['fields'])) return;
    behavior.activate(state['isActive'] === true);
    const own = writer.write(behavior);
    const fields = Object.fromEntries(
      Object.entries(state['fields']).filter(
        ([field, value]) => Object.hasOwn(own.fields, field) && isSameKind(own.fields[field]!, value),
      ),
    ) as SavedFields['fields'];
    const hasState = own.state !== undefined && isSameShape(own.state, state['state']);
    reader.read(behavior, hasState ? { fields, state: state['state'] as Encoded } : { fields });
  }

  // --- For events

  getPlayerObjectOwnership(): number {
    return this.properties.playerNumber;
  }
  setPlayerObjectOwnership(player: number): void {
    if (player === this.properties.playerNumber) return;
    this.properties.playerNumber = player;
    if (this.id && peers.isPlaying())
      peers.send('object owner', { id: this.id, owner: player }, { inOrder: true });
  }
  isObjectOwnedByCurrentPlayer(): boolean {
    return this.isOwn();
  }
  takeObjectOwnership(): void {
    this.setPlayerObjectOwnership(peers.lobby?.own ?? 0);
  }
  removeObjectOwnership(): void {
    this.setPlayerObjectOwnership(0);
  }
  enableBehaviorSynchronization(behaviorName: string, isEnabled: boolean): void {
    if (isEnabled) this.notSynchronized.delete(behaviorName);
    else this.notSynchronized.add(behaviorName);
  }
}
registerBehavior(behaviorType, MultiplayerObjectRuntimeBehavior);

const kindOf = (value: unknown): string =>
  isRecord(value) ? String(value['$']) : Array.isArray(value) ? 'array' : typeof value;
const isNothing = (value: unknown) => value === null || kindOf(value) === 'undefined';
/** A field that is empty here may hold something there. */
const isSameKind = (own: Encoded, value: unknown): value is Encoded =>
  kindOf(own) === kindOf(value) || isNothing(own) || isNothing(value);
const isSameShape = (own: Encoded, value: unknown): boolean => {
  if (Array.isArray(own))
    return (
      Array.isArray(value) &&
      own.length === value.length &&
      own.every((item, i) => isSameShape(item, value[i]))
    );
  if (!isRecord(own)) return typeof own === typeof value;
  return isRecord(value) && Object.keys(own).every((key) => isSameShape(own[key]!, value[key]));
};

const makeWriter = () =>
  new FieldWriter(
    () => undefined,
    (object) => object.findBehavior<MultiplayerObjectRuntimeBehavior>(behaviorType)?.id ?? '',
  );
const makeReader = ({ byId }: SharedObjects) =>
  new FieldReader(
    { has: (id) => byId.has(String(id)), get: (id) => byId.get(String(id))?.owner },
    () => undefined,
  );

sharedStates['objects'] = {
  collect(scene, now, isWhole) {
    const objects = getObjects(scene);
    const writer = makeWriter();
    const states: Record<string, ObjectState> = {};
    const owners: Record<string, number> = {};
    const isHost = peers.lobby?.own === peers.lobby?.host;
    for (const member of objects.members) {
      if (member.isOwn()) {
        const state = member.collect(writer, now, isWhole);
        if (state) states[member.id] = state;
      } else if (isHost && isWhole && member.id) owners[member.id] = member.getPlayerObjectOwnership();
    }
    for (const [id, time] of objects.ownDeletions)
      if (now - time > deletionGrace) objects.ownDeletions.delete(id);
    return { states, owners, deleted: [...objects.ownDeletions.keys()] };
  },
  receive(scene, content, from, isWhole) {
    if (!isRecord(content)) return;
    isFollowing = true;
    try {
      follow(scene, content, from, isWhole);
    } finally {
      isFollowing = false;
    }
  },
  onPlayerLeft(player) {
    for (const scene of getOpenScenes())
      for (const member of [...getObjects(scene).members]) {
        const { properties, owner } = member;
        if (properties.playerNumber !== player) continue;
        if (properties.actionOnPlayerDisconnect === 'DestroyObject') owner.deleteFromScene();
        else if (properties.actionOnPlayerDisconnect === 'GiveOwnershipToHost') properties.playerNumber = 0;
      }
  },
};

function follow(
  scene: RuntimeScene,
  { states, owners, deleted }: Record<string, unknown>,
  from: number,
  isWhole: boolean,
): void {
  const objects = getObjects(scene);
  const now = performance.now();
  if (from === peers.lobby?.host && isRecord(owners))
    for (const [id, owner] of Object.entries(owners)) {
      if (typeof owner !== 'number') continue;
      objects.owners.set(id, owner);
      const known = objects.byId.get(id);
      if (known && !known.isOwn()) known.properties.playerNumber = owner;
    }
  for (const id of Array.isArray(deleted) ? deleted : []) {
    const member = objects.byId.get(String(id));
    if (member?.isOwnedBy(from)) member.owner.deleteFromScene();
  }
  if (!isRecord(states)) return;
  const writer = makeWriter();
  const reader = makeReader(objects);
  for (const [id, state] of Object.entries(states)) {
    if (!isRecord(state)) continue;
    const member = objects.byId.get(id) ?? meet(scene, id, state, from, now);
    if (member?.isOwnedBy(from) && isRecord(state['values'])) member.follow(state['values'], writer, reader);
  }
  reader.finish();
  if (!isWhole) return;
  for (const member of [...objects.members])
    if (member.isOwnedBy(from) && !Object.hasOwn(states, member.id) && now - member.createdAt > creationGrace)
      member.owner.deleteFromScene();
}

/** An instance that this player doesn't know by its id: its own events may have created it, too. */
function meet(
  scene: RuntimeScene,
  id: string,
  { object: name, owner, values }: Record<string, unknown>,
  from: number,
  now: number,
): MultiplayerObjectRuntimeBehavior | undefined {
  const objects = getObjects(scene);
  const isOfSender =
    id.startsWith(`${from}:`) || objects.owners.get(id) === from || from === peers.lobby?.host;
  if (!isOfSender || typeof owner !== 'number' || peers.resolve(owner) !== from) return undefined;
  if (now - (objects.deletions.get(id) ?? Number.NEGATIVE_INFINITY) < deletionGrace) return undefined;
  objects.deletions.delete(id);
  const data = scene._objects.get(String(name));
  if (!data?.behaviors?.some(({ type }) => type === behaviorType)) return undefined;
  let member = [...objects.members].find(
    (each) => !each.id && each.owner.name === name && each.isOwnedBy(from),
  );
  if (!member) {
    const { 'field x': x, 'field y': y, 'field layer': layer } = isRecord(values) ? values : {};
    const place = { x: Number(x) || 0, y: Number(y) || 0, layer: String(layer ?? '') };
    const made = scene.createObject(data.name, place);
    member = made?.findBehavior<MultiplayerObjectRuntimeBehavior>(behaviorType) ?? undefined;
  }
  if (!member) return undefined;
  member.properties.playerNumber = owner;
  member.setId(id);
  return member;
}

peers.on('object owner', (content, from) => {
  if (!isRecord(content) || typeof content['owner'] !== 'number') return;
  for (const scene of getOpenScenes()) {
    const member = getObjects(scene).byId.get(String(content['id']));
    const mayDecide = member?.isOwnedBy(from) || from === peers.lobby?.host || from === content['owner'];
    if (member && mayDecide) member.properties.playerNumber = content['owner'];
  }
});
