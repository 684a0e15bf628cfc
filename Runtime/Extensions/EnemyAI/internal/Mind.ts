import { ConfiguredBehavior, type RuntimeObject, random, turnToward } from '@runtime/engine';
import { Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { getFlatDistance } from '../../internal/getFlatDistance';
import { is3D } from '../../internal/objectKinds';
import { getWay, getYaw, toPlain, toVector } from '../../internal/space';
import { NavWalker } from '../../NavMeshPathfinding/A_recast-navigation-generators';
import { combat } from '../../Weapons/A_weaponstools';
import type { Creature, Hit, ShootableBehavior } from '../../Weapons/shootablebehavior';
import type { WeaponBehavior } from '../../Weapons/weaponbehavior';
import { getSceneEnemies } from '../A_enemyaitools';
import { Attack } from './Attack';
import { Body } from './Body';
import { Figure } from './Figure';
import { Level } from './Level';
import { Patrol } from './Patrol';
import { type EnemyState, enemyProperties } from './properties';
import { getFeet, Senses } from './Senses';
import { states } from './states';

/** In seconds after a stagger, so that automatic fire can't pin an enemy down for good. */
const staggerImmunity = 0.6;

/** The frame of an enemy: it senses and decides, the crowd moves it, and its figure follows. */
export class Mind
  extends ConfiguredBehavior(enemyProperties, 'patrolRoute')<RuntimeObject3D>
  implements Creature
{
  readonly senses = new Senses();
  readonly patrol = new Patrol();
  readonly attack = new Attack();
  readonly body = new Body();
  readonly figure = new Figure();
  readonly walker = Object.assign(new NavWalker(), { acceptsPartialPaths: true });

  /** Keeps enemies from bobbing and missing in step. */
  seed = random(1000);
  state: EnemyState = 'Idle';
  /** In seconds: since its creation, in this state, and until the state's next move. */
  time = 0;
  stateTime = 0;
  wait = 0;
  spottedAt = Number.NEGATIVE_INFINITY;
  searchesUntil = 0;
  yaw = 0;
  post: Vector3Like = { x: 0, y: 0, z: 0 };
  postYaw = 0;
  /** The direction of the latest hit, along the floor. */
  hitDirection: Vector3Like = { x: 1, y: 0, z: 0 };

  /** Events see it in exactly one frame, whenever it happens. */
  protected isSpottingShown = false;
  private hasSpotted = false;
  private isStarted = false;
  private staggersFrom = 0;
  private pushLeft = 0;
  #hasWarned = false;
  #declaredRadius = 0;

  override onCreated(): void {
    this.#declaredRadius = this.getRadius();
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    if (!is3D(this.owner)) return;
    getSceneEnemies(this.getScene()).enemies.add(this);
    this.takeOver(true);
  }
  override onDeActivate(): void {
    const { enemies, level } = getSceneEnemies(this.getScene());
    enemies.delete(this);
    level?.world.remove(this.walker);
    this.isSpottingShown = false;
    this.takeOver(false);
  }
  override onDestroy(): void {
    this.onDeActivate();
    for (const part of this.getParts()) part.deleteFromScene();
  }
  /** Nothing else moves it: with physics, it only pushes others. */
  override holds(): boolean {
    return is3D(this.owner);
  }
  private takeOver(isActive: boolean): void {
    const shootable = this.getShootable();
    if (shootable) shootable.creature = isActive ? this : null;
    // Never given back: the weapon would then listen to the player's mouse.
    for (const behavior of this.owner.behaviors)
      if (behavior.type === 'Weapons::Weapon') (behavior as WeaponBehavior).isAutomated = true;
  }

  getShootable(): ShootableBehavior | null {
    return this.owner.findBehavior('Weapons::Shootable', this.properties.shootable);
  }
  getWeapon(): WeaponBehavior | null {
    const weapon = this.owner.findBehavior<WeaponBehavior>('Weapons::Weapon', this.properties.weaponName);
    return weapon?.activated() ? weapon : null;
  }
  getLevel(): Level {
    const shared = getSceneEnemies(this.getScene());
    shared.level ??= new Level(this.getScene());
    return shared.level;
  }
  play(sound: string): void {
    combat.playSoundAt(
      this.getScene(),
      this.owner.layer,
      sound,
      this.properties.volume,
      this.walker.position,
    );
  }

  // --- The body

  /** Not in `onCreated`: events place a new object after that. */
  private start(): void {
    if (this.isStarted) return;
    const { owner } = this;
    this.isStarted = true;
    // Its owner may have told of those that it has there.
    this.body.limbs = [];
    this.yaw = this.postYaw = owner.angle;
    this.senses.lastSeen = this.post = this.walker.position = getFeet(owner);
    this.body.add(owner, 'Body', this.post, this.yaw);
    this.patrol.chooseRoute(this);
    this.senses.chooseTarget(this);
  }
  addPart(object: RuntimeObject3D, role: string): void {
    this.start();
    const { walker } = this;
    const drop = this.body.add(object, role, this.getFeet(), this.yaw);
    walker.position = { ...walker.position, z: walker.position.z - drop };
    this.post = { ...this.post, z: this.post.z - drop };
  }
  getParts(): RuntimeObject3D[] {
    return this.body.getObjects().filter((object) => object !== this.owner);
  }
  /** Above the floor when it flies. */
  getFeet(): Vector3 {
    return toVector(this.walker.position).add({ x: 0, y: 0, z: this.figure.lift });
  }
  getEye(): Vector3 {
    const { eyeHeight } = this.properties;
    return this.getFeet().add({ x: 0, y: 0, z: eyeHeight > 0 ? eyeHeight : this.body.getEyeHeight() });
  }
  getViewYaw(): number {
    return this.yaw + this.figure.headYaw;
  }
  getDistanceToTarget(): number {
    return this.senses.target ? this.owner.getDistanceToObject3D(this.senses.target) : 0;
  }
  private getRadius(): number {
    const { owner, properties } = this;
    return Math.max(
      1,
      properties.radius > 0 ? properties.radius : Math.max(owner.getWidth(), owner.getHeight()) / 2,
    );
  }
  /** For which the ways must be wide enough. Another player could close them all by making theirs larger. */
  getNeededRadius(): number {
    return this.owner.isSteeredElsewhere ? this.#declaredRadius : this.walker.radius;
  }
  isTurret(): boolean {
    return this.properties.walkSpeed <= 0 && this.properties.runSpeed <= 0;
  }

  // --- A frame

  /** Before the level is built or checked. */
  prepare(): void {
    this.start();
    const { owner, properties, walker } = this;
    this.figure.followEvents(this);
    walker.radius = this.getRadius();
    walker.acceleration = properties.acceleration;
    walker.sightRange = 4 * walker.radius;
    for (const part of this.getParts()) combat.bodyOwners.set(part, owner);
  }
  think(seconds: number): void {
    const { properties, walker, senses } = this;
    this.time += seconds;
    this.stateTime += seconds;
    this.wait -= seconds;
    const isDead = this.getShootable()?.isDead() ?? false;
    if (isDead !== (this.state === 'Dead')) this.enter(isDead ? 'Dead' : 'Idle');

    const { world } = this.getLevel();
    if (isDead || this.isTurret()) world.remove(walker);
    else world.walkers.add(walker);
    if (isDead) return;
    senses.step(this, seconds);
    if (properties.huntAtOnce) this.alert();
    for (const { shooter, position } of combat.getHits(this.getScene()).shots)
      if (shooter === senses.target || !shooter.findBehavior(this.type))
        this.hear(position, Number.POSITIVE_INFINITY);

    states[this.state].step(this, seconds);
    const isRunning = this.state === 'Chase' && properties.runSpeed > 0;
    walker.maxSpeed = isRunning ? properties.runSpeed : properties.walkSpeed || properties.runSpeed;
    if (this.pushLeft < 0.5) return;
    const pushed = this.pushLeft * (1 - Math.exp(-14 * seconds));
    this.pushLeft -= pushed;
    world.push(walker, this.hitDirection.x * pushed, this.hitDirection.y * pushed);
  }
  /** Once the crowd has moved. */
  act(seconds: number): void {
    this.figure.move(this, seconds);
    this.isSpottingShown = this.hasSpotted;
    this.hasSpotted = false;
  }

  enter(state: EnemyState): void {
    if (this.state === 'Dead') this.figure.rise(this);
    this.state = state;
    this.stateTime = 0;
    this.wait = 0;
    this.walker.stop();
    this.attack.cancel();
    states[state].enter?.(this);
  }
  isHunting(): boolean {
    return this.state === 'Chase' || this.state === 'Attack' || this.state === 'Search';
  }
  private isFighting(): boolean {
    return this.state === 'Chase' || this.state === 'Attack' || this.state === 'Hit';
  }

  /** As close to the goal as it can get. */
  goTo(goal: Vector3Like): void {
    if (this.isTurret()) return;
    const level = this.getLevel();
    level.cover(this.walker.position, goal);
    level.world.walkers.add(this.walker);
    level.world.moveTo(this.walker, goal);
  }
  findWay(): NavWalker {
    this.getLevel().world.findWay(this.walker);
    return this.walker;
  }
  warnIfUnreachable(what: string): void {
    if (this.walker.isPathFound || this.walker.hasNewGoal || this.isTurret() || this.#hasWarned) return;
    this.#hasWarned = true;
    console.warn(`The enemy "${this.owner.name}" finds no path to ${what}.`);
  }
  turnTo(yaw: number, seconds: number): void {
    this.yaw = turnToward(this.yaw, yaw, Math.max(0, this.properties.turnSpeed) * seconds);
  }
  face(point: Vector3Like, seconds: number): void {
    if (getFlatDistance(point, this.walker.position) > 1)
      this.turnTo(getYaw(getWay(this.walker.position, point)), seconds);
  }
  faceForward(seconds: number): void {
    if (this.walker.goal && this.walker.getSpeed() > 10)
      this.turnTo(getYaw({ ...this.walker.velocity, z: 0 }), seconds);
  }

  // --- What happens to it

  hear(position: Vector3Like, radius: number): void {
    const { hearing } = this.properties;
    if (this.state === 'Dead' || this.isFighting() || hearing <= 0) return;
    this.start();
    if (!(getWay(this.walker.position, position).length() <= Math.min(radius, hearing))) return;
    this.senses.lastSeen = toPlain(position);
    this.enter('Search');
  }
  /** It learns where the target is. */
  alert(): void {
    if (this.state === 'Dead') return;
    this.start();
    if (!this.senses.target) return;
    this.senses.locateTarget();
    if (this.isFighting()) return;
    this.announce();
    this.enter('Chase');
  }
  /** It finds the target by itself, and calls the others. Those don't pass the call on. */
  spot(): void {
    this.alert();
    this.alertFriends();
  }
  private announce(): void {
    this.spottedAt = this.time;
    this.hasSpotted = true;
    this.play(this.properties.alertSound);
  }
  private alertFriends(): void {
    for (const other of getSceneEnemies(this.getScene()).enemies)
      if (
        other !== this &&
        other.owner.getDistanceToObject3D(this.owner) <= this.properties.alertRadius &&
        other.senses.target === this.senses.target
      )
        other.alert();
  }

  /** Enemies don't hurt each other by accident. */
  isHurtBy({ attacker }: Hit): boolean {
    const other = attacker?.findBehavior<Mind>(this.type);
    return !other || other.senses.target === this.owner;
  }
  getWeakSpotFactor({ part, position }: Hit): number | null {
    const { weakSpot, weakSpotTop, weakSpotMultiplier } = this.properties;
    if (!part || weakSpot === 'None') return null;
    this.start();
    const heads: RuntimeObject[] = this.body.getObjects('Head', 'Eye');
    const usesHead = weakSpot === 'Head' || (weakSpot !== 'Top' && heads.length > 0);
    const isWeak = usesHead
      ? heads.includes(part)
      : position.z >= this.getFeet().z + (1 - weakSpotTop) * this.body.height;
    return isWeak ? weakSpotMultiplier : null;
  }
  onHit({ direction, damage, isKill }: Hit): void {
    const { properties } = this;
    this.start();
    const way = new Vector3(direction.x, direction.y, 0).normalize();
    if (way.lengthSq() > 0) this.hitDirection = toPlain(way);
    this.alertFriends();
    if (isKill) {
      this.enter('Dead');
      return;
    }
    this.play(properties.hurtSound);
    this.figure.flinch();
    this.pushLeft = Math.max(0, properties.pushBack);
    this.alert();
    if (damage < properties.staggerDamage || this.time < this.staggersFrom) return;
    this.staggersFrom =
      this.time + properties.staggerTime + (properties.staggerDamage > 0 ? staggerImmunity : 0);
    this.enter('Hit');
  }
}
