/*
 * Keeps one navigation mesh per character behavior name and builds it again when obstacles,
 * settings or radii call for it. Obstacle behaviors enter a set that the scene's manager shares
 * with its areas, and each such change marks the areas as outdated. Before the events of a frame,
 * every area with characters looks for moved obstacles at intervals, reads the objects, builds if
 * outdated, steps its world and moves the objects. Changes only set a flag, so several of them
 * lead to a single build.
 */
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent } from '@core/tables/savedFormat';
import {
  ConfiguredBehavior,
  perScene,
  type RuntimeObject,
  type RuntimeScene,
  registerBehavior,
  registerExtensionCallbacks,
} from '@runtime/engine';
import { getSharedTime } from '../internal/getSharedTime';
import { is3D } from '../internal/objectKinds';
import {
  getPlacementHash,
  growGround,
  type KnownPieces,
  NavGeometry,
  NavWorld,
} from './A_recast-navigation-generators';
import type { NavPoint } from './internal/NavWalker';
import { meshProperties, obstacleProperties } from './internal/properties';
import type { NavMeshCharacterRuntimeBehavior } from './NavMeshCharacterRuntimeBehavior';

/** In seconds: obstacles that keep moving don't have the mesh built more often. */
const rebuildPause = 0.4;
const groundMargin = 400;
/** In pixels: a character that events put farther outside of the level is out of the game for now. */
export const farthestMove = 2000;

const areObstaclesMarked = (obstacles: Iterable<NavMeshObstacleRuntimeBehavior>): boolean =>
  [...obstacles].some(({ properties }) => properties.obstacleOnly);

/** The mesh that the characters of one behavior name share. */
class NavMeshArea {
  readonly world = new NavWorld();
  readonly characters = new Set<NavMeshCharacterRuntimeBehavior>();
  settings = readPropertyValues(meshProperties);
  scaleY = 1;
  isOutdated = true;

  private builtHash = 0;
  private builtRadius = 0;
  private age = 0;
  /** Without floors, all is walkable, and the ground grows to wherever characters are or go. */
  private ground: { left: number; top: number; right: number; bottom: number } | null = null;
  private hasFloors = false;
  private readonly knownPieces: KnownPieces = new WeakMap();
  private sharedData?: BehaviorContent;
  /**
   * Keeps characters that were removed, so one that is added again doesn't count as starting anew
   * and can't turn what it then stands on into a floor.
   */
  private readonly started = new WeakSet<NavMeshCharacterRuntimeBehavior>();
  private readonly newcomers = new Set<NavMeshCharacterRuntimeBehavior>();
  /** The 2D objects on which characters have started. */
  private readonly floorNames = new Set<string>();

  /**
   * This is the manager's own set, not a copy, so later changes to it show here at once.
   */
  constructor(private readonly obstacles: ReadonlySet<NavMeshObstacleRuntimeBehavior>) {}

  /** Hot reloads replace the data. */
  configure(sharedData?: BehaviorContent): void {
    // The manager calls this every frame through getArea. Without the early return, each frame
    // would build the mesh anew.
    if (sharedData === this.sharedData) return;
    this.sharedData = sharedData;
    this.settings = readPropertyValues(meshProperties, sharedData);
    this.scaleY = this.settings.speedScaleY > 0 ? this.settings.speedScaleY : 1;
    this.isOutdated = true;
  }

  add(character: NavMeshCharacterRuntimeBehavior): void {
    this.characters.add(character);
    if (!this.started.has(character)) this.newcomers.add(character);
  }
  remove(character: NavMeshCharacterRuntimeBehavior): void {
    this.characters.delete(character);
    this.newcomers.delete(character);
  }
  /** Has the mesh ready for a way between these points of the scene. */
  prepare(...points: NavPoint[]): void {
    // Newcomers come before the build below, since the floors and the ground they bring can make
    // the mesh outdated.
    for (const character of this.newcomers) {
      this.started.add(character);
      this.noteFloors(character);
      this.coverObject(character);
    }
    this.newcomers.clear();
    for (const { x, y } of points) this.cover(x, y);
    if (this.isOutdated) this.build();
  }
  noteRadius(radius: number): void {
    // With a negative walkableRadius, the mesh is built for the largest character. Only growth
    // matters here: after a build for 20, a radius of 30 makes the mesh outdated, but 15 doesn't.
    if (this.settings.walkableRadius < 0 && radius > this.builtRadius) this.isOutdated = true;
  }
  step(seconds: number): void {
    if (this.characters.size === 0) return;
    this.age += seconds;
    if (this.age >= rebuildPause) {
      this.age = 0;
      // Nothing reports that an obstacle moved, so placements are compared by hash. If the mesh is
      // outdated anyway, the hash isn't computed.
      this.isOutdated ||= this.getHash() !== this.builtHash;
      for (const character of this.characters) character.tryAgain(this.isOutdated);
    }
    for (const character of this.characters) character.readObject();
    // After a load, they are on their way already.
    for (const walker of this.world.walkers) {
      const goal = walker.goal ?? walker.lostGoal;
      // Goals are in mesh coordinates, while cover takes those of the scene: with a scaleY of 0.5,
      // a goal at y 300 needs ground at 150.
      if (goal) this.cover(goal.x, goal.y * this.scaleY);
    }
    if (this.settings.walkableRadius < 0 && this.world.isTooWide(this.getLargestRadius(), seconds))
      this.isOutdated = true;
    // Even without points this takes in newcomers and builds an outdated mesh, so the world never
    // steps on an old one.
    this.prepare();
    this.world.step(seconds);
    for (const character of this.characters) character.moveObject(seconds);
  }

  /**
   * Nothing in 2D is higher than something else, so only where characters start tells a floor from a wall. Those that
   * events create don't count, unless users have marked the obstacles: they may come out of a house.
   */
  private noteFloors({ owner }: NavMeshCharacterRuntimeBehavior): void {
    const isPlaced = owner.persistentUuid !== '';
    if (is3D(owner) || !(isPlaced || areObstaclesMarked(this.obstacles))) return;
    const [x, y] = [owner.getCenterXInScene(), owner.getCenterYInScene()];
    for (const { owner: other, properties } of this.obstacles)
      if (
        other.name !== owner.name &&
        !properties.obstacleOnly &&
        !this.floorNames.has(other.name) &&
        other.isPointInside(x, y)
      ) {
        // Floors are noted by name, so a character that starts on one tile makes all obstacles of
        // that name floors. Names are never taken out again.
        this.floorNames.add(other.name);
        this.isOutdated = true;
      }
  }
  /** Once users have marked obstacles as such, whatever else they flagged is a floor, too. */
  private findFlatFloors(obstacles: readonly NavMeshObstacleRuntimeBehavior[]): Set<RuntimeObject> {
    // An empty result leaves every flat obstacle a wall. As soon as one obstacle is 3D, no flat
    // floors are sought.
    if (this.floorNames.size === 0 || obstacles.some(({ owner }) => is3D(owner))) return new Set();
    const areMarked = areObstaclesMarked(obstacles);
    const floors = obstacles.filter(
      ({ owner, properties }) => !properties.obstacleOnly && (areMarked || this.floorNames.has(owner.name)),
    );
    return new Set(floors.map(({ owner }) => owner));
  }

  /** Has the ground reach to a point of the scene, unless it is farther away than that. */
  cover(x: number, y: number, farthest = Infinity): void {
    // The sum is finite only if both coordinates are, so one check stops NaN and infinity from
    // getting into the ground.
    if (this.hasFloors || !Number.isFinite(x + y)) return;
    const { left, top, right, bottom } = this.ground ?? { left: x, top: y, right: x, bottom: y };
    // The distance is the largest one along an axis, and negative inside. With a right edge at
    // 1000 and a limit of 2000, x 2900 is covered and x 3100 is not. Without any ground yet, the
    // distance is 0 and the first point counts.
    if (Math.max(left - x, top - y, x - right, y - bottom) > farthest) return;
    const ground = growGround(this.ground, x, y, groundMargin);
    // Relies on growGround returning the same object if nothing grew. A new object each time would
    // mean a build each frame.
    if (ground === this.ground) return;
    this.ground = ground;
    this.isOutdated = true;
  }
  private coverObject({ owner }: { owner: RuntimeObject }, farthest?: number): void {
    // The two corners are checked separately, so the near one can count while the far one is
    // beyond the limit.
    this.cover(owner.getLeft(), owner.getTop(), farthest);
    this.cover(owner.getRight(), owner.getBottom(), farthest);
  }
  private getLargestRadius(): number {
    let largest = 0;
    for (const character of this.characters) largest = Math.max(largest, character.getLargestRadius());
    return largest;
  }
  private getHash(): number {
    let hash = 0;
    // A sum doesn't depend on the order in the set, so an obstacle that is removed and added again
    // gives the same hash. The bitwise or wraps it to 32 bits.
    for (const { owner, properties } of this.obstacles)
      hash = (hash + getPlacementHash(owner, properties.meshShapeResourceName)) | 0;
    return hash;
  }
  private build(): void {
    const obstacles = [...this.obstacles];
    const flatFloors = this.findFlatFloors(obstacles);
    // Has to be known before the ground is extended below, because cover does nothing once there
    // are floors.
    this.hasFloors =
      flatFloors.size > 0 ||
      obstacles.some(({ owner, properties }) => is3D(owner) && !properties.obstacleOnly);
    this.builtHash = this.getHash();
    this.builtRadius = this.getLargestRadius();
    const { walkableRadius, cellSize } = this.settings;
    const isFlat = !obstacles.some(({ owner }) => is3D(owner));
    const geometry = new NavGeometry(
      {
        ...(isFlat ? readPropertyValues(meshProperties, { cellSize }) : this.settings),
        walkableRadius: walkableRadius < 0 ? this.builtRadius : walkableRadius,
      },
      this.scaleY,
      this.knownPieces,
    );
    for (const { owner, properties } of obstacles)
      geometry.addObject(owner, {
        usesMesh: properties.shape === 'Mesh',
        meshName: properties.meshShapeResourceName,
        isObstacleOnly: properties.obstacleOnly,
        isFlatFloor: flatFloors.has(owner),
      });
    for (const obstacle of obstacles) this.coverObject(obstacle);
    for (const character of this.characters) this.coverObject(character, farthestMove);
    if (this.ground && !this.hasFloors) geometry.addGround(this.ground, 0);
    // Comes after the calls that cover objects, since they can set the flag themselves and would
    // cause another build in the next frame.
    this.isOutdated = false;
    // Any build restarts the pause, so the next look for moved obstacles is a full rebuildPause
    // away.
    this.age = 0;
    this.world.build(geometry);
  }
}

/** The floors and obstacles of a scene, and the meshes made of them. */
export class NavMeshObstaclesManager {
  static readonly of = perScene((scene) => new NavMeshObstaclesManager(scene));
  static enableDebugDraw(scene: RuntimeScene, isEnabled: boolean): void {
    NavMeshObstaclesManager.of(scene).isDebugDrawn = isEnabled;
  }

  readonly areas = new Map<string, NavMeshArea>();
  isDebugDrawn = false;
  private readonly obstacles = new Set<NavMeshObstacleRuntimeBehavior>();

  constructor(private readonly scene: RuntimeScene) {}

  getArea(behaviorName: string): NavMeshArea {
    const area = this.areas.get(behaviorName) ?? new NavMeshArea(this.obstacles);
    this.areas.set(behaviorName, area);
    // Done on every call, not just for a new area, so that replaced shared data is noticed.
    area.configure(this.scene.getBehaviorSharedData(behaviorName)?.content);
    return area;
  }
  setObstacle(obstacle: NavMeshObstacleRuntimeBehavior, isThere: boolean): void {
    if (isThere) this.obstacles.add(obstacle);
    else this.obstacles.delete(obstacle);
    for (const area of this.areas.values()) area.isOutdated = true;
  }
}

export class NavMeshObstacleRuntimeBehavior extends ConfiguredBehavior(obstacleProperties) {
  override onCreated(): void {
    this.register();
  }
  override onActivate(): void {
    this.register();
  }
  override onDeActivate(): void {
    this.register();
  }
  override onDestroy(): void {
    this.register(false);
  }
  override onHotReloading(changed: BehaviorContent): void {
    super.onHotReloading(changed);
    // The obstacle is usually in the set already, but registering marks the areas as outdated,
    // which brings the changed properties into the meshes.
    this.register();
  }
  /**
   * The default is evaluated at each call, so the same method adds or removes depending on the
   * current state. Destruction passes false and doesn't rely on that state.
   */
  private register(isThere = this.activated() && !this.owner.wasDeleted()): void {
    NavMeshObstaclesManager.of(this.getScene()).setObstacle(this, isThere);
  }
}

registerBehavior('NavMeshPathfinding::NavMeshObstacleBehavior', NavMeshObstacleRuntimeBehavior);
registerExtensionCallbacks('NavMeshPathfinding', {
  onScenePreEvents(scene) {
    const manager = NavMeshObstaclesManager.of(scene);
    // Goes through getArea instead of the values to have the settings checked. The key exists
    // already, so setting it again doesn't prolong the loop.
    for (const name of manager.areas.keys()) {
      const area = manager.getArea(name);
      area.step(getSharedTime(scene, area.characters));
    }
  },
  onSceneUnloading(scene) {
    for (const { world } of NavMeshObstaclesManager.of(scene).areas.values()) world.dispose();
  },
});
