import type { RuntimeObject, RuntimeScene } from '@runtime/engine';
import type { Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { isModel } from '../../internal/objectKinds';
import { getDynamicBody, getPlayer } from '../../internal/space';
import { type Area, getTerrain } from '../../internal/Terrain';
import {
  getPlacementHash,
  growGround,
  type KnownPieces,
  NavGeometry,
  NavWorld,
} from '../../NavMeshPathfinding/A_recast-navigation-generators';
import { combat } from '../../Weapons/A_weaponstools';
import { getSceneEnemies } from '../A_enemyaitools';
import type { Mind } from './Mind';

/** In seconds. */
const checkPause = 0.5;
/** In pixels: enemies walk through what is smaller on all sides, like pickups and bullets. */
const smallestObstacle = 40;
/** In pixels, around enemies and their goals. */
const groundMargin = 4000;
const walkingTypes = [
  'Physics3D::PhysicsCharacter3D',
  'NavMeshPathfinding::NavMeshCharacterBehavior',
  'EnemyAI::Enemy',
  'EnemyAI::EnemyPart',
];

/** A room, or the sky, can be one box: whoever is inside of it isn't in a wall. */
const isAround = (box: RuntimeObject3D, enemy: RuntimeObject3D): boolean =>
  box.getLeft() <= enemy.getLeft() &&
  box.getRight() >= enemy.getRight() &&
  box.getTop() <= enemy.getTop() &&
  box.getBottom() >= enemy.getBottom() &&
  box.getDrawableZ() <= enemy.getDrawableZ() &&
  box.getDrawableZ() + box.getDepth() >= enemy.getDrawableZ() + enemy.getDepth();

/** Keeps the navigation mesh of the enemies like the 3D objects of their scene. */
export class Level {
  readonly world = new NavWorld();
  isOutdated = true;

  private built = new Map<RuntimeObject, number>();
  private seen = new Map<RuntimeObject, number>();
  private builtRadius = 0;
  private readonly known = new WeakSet<Mind>();
  private readonly knownPieces: KnownPieces = new WeakMap();
  /** Like a first-person player, an enemy with nothing below it stands on an invisible ground. */
  private ground: Area | null = null;
  private age = 0;

  constructor(private readonly scene: RuntimeScene) {}

  update(enemies: readonly Mind[], seconds: number): void {
    const walking = enemies.filter((enemy) => enemy.state !== 'Dead' && !enemy.isTurret());
    const radius =
      walking.reduce((most, enemy) => Math.max(most, enemy.getNeededRadius()), 0) || this.builtRadius;
    this.age += seconds;
    this.isOutdated ||= radius > this.builtRadius || this.world.isTooWide(radius, seconds);
    if (!this.isOutdated && this.age < checkPause) return;
    this.age = 0;

    const solids = this.findSolids(enemies);
    const before = this.seen;
    this.seen = new Map(solids.map((object) => [object, getPlacementHash(object)]));
    // What keeps moving, like a spinning sign, must not have the mesh built again and again.
    const hasSettledElsewhere = ([object, hash]: [RuntimeObject, number]) =>
      hash === before.get(object) && hash !== this.built.get(object);
    const hasChanged =
      [...this.seen].some(hasSettledElsewhere) ||
      [...this.built.keys()].some((object) => !this.seen.has(object));
    const newcomers = enemies.filter((enemy) => !this.known.has(enemy));
    for (const enemy of newcomers) this.known.add(enemy);
    const needsGround = newcomers.some((enemy) => !this.hasFloor(enemy));
    if (this.isOutdated || hasChanged || needsGround) this.build(solids, enemies, radius);
  }

  /** Has the invisible ground, if there is one, reach to these points. */
  cover(...points: Vector3Like[]): void {
    const { ground } = this;
    if (!ground) return;
    this.growGround(points);
    if (this.ground === ground) return;
    this.isOutdated = true;
    this.update([...getSceneEnemies(this.scene).enemies], 0);
  }
  private growGround(points: readonly Vector3Like[]): void {
    for (const { x, y } of points)
      if (Number.isFinite(x + y)) this.ground = growGround(this.ground, x, y, groundMargin);
  }

  private findSolids(enemies: readonly Mind[]): RuntimeObject3D[] {
    const layers = new Set(enemies.map(({ owner }) => owner.layer));
    const sought = new Set<RuntimeObject | null>(
      enemies.flatMap((enemy) => [enemy.senses.target, ...enemy.patrol.points]),
    );
    return this.scene
      .getAllInstances()
      .filter(combat.isSolid)
      .filter(
        (object) =>
          layers.has(object.layer) &&
          Math.max(object.getWidth(), object.getHeight(), object.getDepth()) >= smallestObstacle &&
          !sought.has(object) &&
          (isModel(object) || getTerrain(object) || !enemies.some(({ owner }) => isAround(object, owner))) &&
          !getPlayer(object) &&
          !getDynamicBody(object) &&
          !object.behaviors.some(({ type }) => walkingTypes.includes(type)),
      );
  }

  private hasFloor({ owner, post }: Mind): boolean {
    const start = { ...post, z: post.z + 50 };
    const isSolid = (object: RuntimeObject) => this.seen.has(object);
    return combat.castRay(this.scene, owner.layer, start, { x: 0, y: 0, z: -1 }, 1000, isSolid) !== null;
  }
  private build(solids: RuntimeObject3D[], enemies: readonly Mind[], radius: number): void {
    const settings = {
      cellSize: 12,
      cellDepth: 6,
      slopeMaxAngle: 50,
      stairHeightMax: 42,
      walkableRadius: radius,
      walkableDepth: enemies.reduce((least, { body }) => Math.min(least, Math.max(60, body.height)), 200),
    };
    const geometry = new NavGeometry(settings, 1, this.knownPieces);
    for (const object of solids) geometry.addObject(object);

    const unsupported = enemies.filter((enemy) => !this.hasFloor(enemy));
    if (unsupported.length === 0) this.ground = null;
    for (const { post, walker } of unsupported) this.growGround([post, walker.position, walker.goal ?? post]);
    if (this.ground) geometry.addGround(this.ground, Math.min(...unsupported.map(({ post }) => post.z)));
    this.world.build(geometry);
    this.built = this.seen;
    this.builtRadius = radius;
    this.isOutdated = false;
  }
}
