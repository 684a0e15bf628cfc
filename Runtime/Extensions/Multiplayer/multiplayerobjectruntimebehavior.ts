import { isRecord } from '@core/tables/isRecord';
import {
  addGameCompanion,
  ConfiguredBehavior,
  type RuntimeGame,
  type RuntimeObject,
  registerBehavior,
  registerExtensionCallbacks,
} from '@runtime/engine';
import { type Choice, InstanceChanges } from './internal/instanceState';
import { behaviorType, objectProperties } from './internal/objectProperties';
import { getSharedInstances, type InstanceNews } from './internal/sharedInstances';
import { halve, sharedStates } from './messageManager';
import { peers, settlingTime } from './peerJsHelper';

/** In milliseconds. */
const behaviorsInterval = 100;
/** By then, others usually know what this player has created. */
const usualDelay = 200;

let lastId = 0;
const makeId = () => `${peers.lobby?.own}:${++lastId}:${Math.random().toString(36).slice(2, 8)}`;

/** Shares an instance with the other players: its owner plays it, and tells the others what it does. */
export class MultiplayerObjectRuntimeBehavior extends ConfiguredBehavior(
  objectProperties,
  'playerNumber',
  'actionOnPlayerDisconnect',
)<RuntimeObject> {
  static readonly notSaved: readonly string[] = [
    ...['id', 'isGiven', 'isAwaited', 'isFamiliar', 'isStale', 'heldFor', 'ownerChangedAt', 'lastGiven'],
    ...['isCopy', 'changes', 'createdAt', 'sceneTime', 'isTold', 'lastWhole', 'lastBehaviors'],
  ];

  /** Empty until the owner has given one. */
  id = '';
  /** This player gave it to one who hasn't told of it yet. */
  isGiven = false;
  lastGiven = Number.NEGATIVE_INFINITY;
  /** Its new owner hasn't told of it yet: what that player sent before doesn't mean that it is gone. */
  isAwaited = false;
  /** Its new owner knew it by its id before: no events of that player have created it, too. */
  isFamiliar = false;
  /** This player has come back, and had it before. If the host has kept it for them, its latest state is there. */
  isStale = false;
  /** The number of its owner, when somebody has taken it during the game. Until then, the host had it. */
  heldFor: number | null = null;
  ownerChangedAt = Number.NEGATIVE_INFINITY;
  /** Created because another player told of it. */
  isCopy = false;
  private changes = new InstanceChanges();
  private readonly createdAt = performance.now();
  /** The time of the scene then. */
  sceneTime = 0;
  /** Others know it, or will in a moment. */
  isTold = false;
  /** When all of it was told. */
  lastWhole = Number.NEGATIVE_INFINITY;
  private lastBehaviors = 0;
  private readonly notSynchronized = new Set<string>();

  override onCreated(): void {
    this.sceneTime = this.getScene().getTimeManager().getTimeFromStart();
    getSharedInstances(this.getScene()).add(this);
    for (const behavior of this.owner.data.behaviors ?? [])
      if (behavior.synchronizedOverNetwork === false) this.notSynchronized.add(behavior.name);
  }
  override onDestroy(): void {
    getSharedInstances(this.getScene()).remove(this);
  }
  override doStepPreEvents(): void {
    this.noteSteering();
  }
  noteSteering(): void {
    this.owner.isSteeredElsewhere = peers.isPlaying() && !this.isOwn();
  }

  getAge(): number {
    return performance.now() - this.createdAt;
  }
  hasNewOwner(): boolean {
    return performance.now() - this.ownerChangedAt < settlingTime;
  }
  isOwnedBy(player: number): boolean {
    return peers.resolve(this.properties.playerNumber) === player;
  }
  /** Its owner, who has just joined, may not know it. */
  isHeld(): boolean {
    return this.heldFor === this.properties.playerNumber;
  }
  isOwn(): boolean {
    return this.isOwnedBy(peers.lobby?.own ?? 0);
  }

  /** Whether players tell each other of that behavior, and listen to what is told of it. */
  isShared(behaviorName: string): boolean {
    return behaviorName !== this.name && !this.notSynchronized.has(behaviorName);
  }

  // --- Telling the others

  /** What has changed, or all that others need to create it. */
  tell(now: number, isWhole: boolean): InstanceNews | undefined {
    if (!this.id) getSharedInstances(this.getScene()).name(this, makeId());
    if (!this.isTold) this.changes = new InstanceChanges();
    if (isWhole) {
      // Somebody has asked, or nobody knows it yet.
      if (this.lastWhole === Number.NEGATIVE_INFINITY) this.changes.repeat();
      this.lastWhole = now;
    }
    this.isTold = true;
    const hasBehaviors = isWhole || now - this.lastBehaviors >= behaviorsInterval;
    if (hasBehaviors) this.lastBehaviors = now;
    return this.describe({ isWhole, hasBehaviors });
  }
  /** Others change it, so that nothing told before counts once it is this player's again. */
  forgetTold(): void {
    this.isTold = false;
    this.lastWhole = Number.NEGATIVE_INFINITY;
  }
  private describe(choice: Choice): InstanceNews | undefined {
    const { writer, turns } = getSharedInstances(this.getScene());
    const isShared = (name: string) => this.isShared(name);
    const values = this.changes.pick(this.owner, writer, choice, isShared, turns);
    const news = values && { object: this.owner.name, owner: this.properties.playerNumber, values };
    // If the events of its new owner had created it, too, that player would have told of it by then.
    const mayHaveTwin = this.isOwn() || this.getAge() < settlingTime;
    return news && choice.isWhole && mayHaveTwin ? { ...news, sceneTime: this.sceneTime } : news;
  }
  /** Until its new owner tells of it, nobody deletes it. */
  awaitOwner(isGiver: boolean): void {
    this.heldFor = null;
    this.ownerChangedAt = performance.now();
    this.isAwaited = !this.isOwn();
    this.isFamiliar = false;
    this.isGiven = isGiver && this.isAwaited;
    this.lastGiven = Number.NEGATIVE_INFINITY;
  }
  /** With all that the new owner needs to go on with it. Newcomers also need what was told before they came. */
  give(now: number, isToNewcomer = false): void {
    this.lastGiven = now;
    if (isToNewcomer) this.changes.repeat();
    if (!this.id) getSharedInstances(this.getScene()).name(this, makeId());
    this.tellOwner(this.describe({ isWhole: true, hasBehaviors: true, isGiven: true }));
  }
  /** The events that created it have set it up by now. */
  private giveNew(): void {
    const isThere = getSharedInstances(this.getScene()).members.has(this);
    if (isThere && this.isGiven && !this.id) this.give(performance.now());
  }
  tellOwner(news?: InstanceNews): void {
    const { id, properties } = this;
    const change = { scene: this.getScene().getName(), id, owner: properties.playerNumber, news };
    peers.send('object owner', change, { inOrder: true });
  }

  // --- For events

  getPlayerObjectOwnership(): number {
    return this.properties.playerNumber;
  }
  setPlayerObjectOwnership(player: number): void {
    const { playerNumber } = this.properties;
    if (player === playerNumber || (this.id && !peers.mayGive(playerNumber, player))) return;
    // Without an id, it hasn't left yet.
    const isGiver = this.isOwn() || (this.isGiven && !this.id);
    this.properties.playerNumber = player;
    if (!peers.isPlaying()) return;
    this.awaitOwner(isGiver);
    this.isFamiliar = this.id !== '' && this.getAge() > usualDelay;
    if (this.isGiven && !this.id) this.getScene().runAtEndOfStep(() => this.giveNew());
    else if (this.isGiven) this.give(performance.now());
    else if (this.id) this.tellOwner();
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
registerExtensionCallbacks('Multiplayer objects', {
  // Some have just come, or have a new owner: what runs after the events must not take them for this player's.
  onScenePostEvents(scene) {
    if (!peers.isPlaying()) return;
    for (const member of getSharedInstances(scene).members) if (member.activated()) member.noteSteering();
  },
});

let game: RuntimeGame | null = null;
addGameCompanion((page) => {
  game = page.game;
});
/** Scenes under the current one have instances, too. */
const getOpenScenes = () => game?.getSceneStack()._stack ?? [];

sharedStates['objects'] = {
  collect: (scene, options) => getSharedInstances(scene).collect(options),
  receive(scene, content, from) {
    if (isRecord(content)) getSharedInstances(scene).follow(content, from);
  },
  divide(content) {
    const { states = {}, ...lists } = content as { states?: Record<string, InstanceNews> };
    if (Object.keys(lists).length === 0) return halve(states).map((half) => ({ states: half }));
    // They also say what is gone, once others know the rest.
    return Object.keys(states).length > 0 ? [{ states }, lists] : [];
  },
  onPlayerJoined(player) {
    for (const scene of getOpenScenes())
      for (const member of getSharedInstances(scene).members)
        if (member.properties.playerNumber === player) {
          member.heldFor = player;
          member.isFamiliar = false;
        }
  },
  onBecomingHost() {
    for (const scene of getOpenScenes())
      for (const member of getSharedInstances(scene).members) {
        member.isStale = false;
        if (member.isAwaited && !member.isOwn()) member.isGiven = true;
      }
  },
  onPlayerLeft(player) {
    for (const scene of getOpenScenes()) {
      const instances = getSharedInstances(scene);
      for (const member of [...instances.members]) {
        const { properties } = member;
        if (properties.playerNumber !== player) continue;
        if (properties.actionOnPlayerDisconnect === 'DestroyObject') instances.dismiss(member);
        else if (properties.actionOnPlayerDisconnect === 'GiveOwnershipToHost') properties.playerNumber = 0;
      }
    }
  },
  onOwnersUncertain(hasJoined) {
    for (const scene of getOpenScenes()) {
      const { members, lobby } = getSharedInstances(scene);
      const isBack = hasJoined && lobby === peers.lobby?.id;
      for (const member of members) {
        // The host's next list of owners counts again.
        member.ownerChangedAt = Number.NEGATIVE_INFINITY;
        if (hasJoined) member.isStale = isBack && member.id !== '' && member.isOwn();
      }
    }
  },
};

peers.on('object owner', (content, from) => {
  if (!isRecord(content) || typeof content['owner'] !== 'number') return;
  const { scene: sceneName, id, owner, news } = content;
  for (const scene of getOpenScenes())
    if (scene.getName() === sceneName)
      getSharedInstances(scene).followChange(String(id), owner as number, news, from);
});
