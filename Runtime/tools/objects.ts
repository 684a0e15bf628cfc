import { toRadians } from '../angles';
import { type RuntimeBehavior, restingReach } from '../behaviors/RuntimeBehavior';
import { MovingGrid } from '../collisions/MovingGrid';
import { type Bounded, SpatialGrid } from '../collisions/SpatialGrid';
import type { PlacedObject } from '../objects/PlacedObject';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { type AsyncTask, PreloadTask } from '../scene/AsyncTask';
import type { InstanceContainer, ObjectsContext } from '../scene/InstanceContainer';
import type { RuntimeScene } from '../scene/RuntimeScene';
import type { Variable } from '../variables/Variable';
import { addTo, allIn, keep, keepIn, type ObjectLists } from './lists';

const keepOnly = (lists: ObjectLists, one: RuntimeObject | undefined): boolean =>
  keep(lists, (object) => object === one);

// --- Creating

export function create(
  context: ObjectsContext,
  lists: ObjectLists,
  x: number,
  y: number,
  layer: string,
): void {
  const [name] = lists.keys();
  if (name !== undefined) createByName(context, lists, name, x, y, layer);
}
/** An object of the given group, by its name. */
export function createByName(
  context: ObjectsContext,
  lists: ObjectLists,
  name: string,
  x: number,
  y: number,
  layer: string,
): void {
  const list = lists.get(name);
  const object = list && context.createObject(name, { x, y, layer });
  if (object) addTo([list], [object]);
}

export function preload(scene: RuntimeScene, lists: ObjectLists): AsyncTask {
  const task = new PreloadTask([...lists.keys()]);
  task.start(scene);
  return task;
}

// --- Collisions and distances

/** Up to these numbers of pairs and of searches, brute force is faster than building a grid. */
const fewPairs = 200;
const fewSearches = 4;
const isGridFaster = (objects: readonly unknown[], others: readonly unknown[]): boolean =>
  objects.length > fewSearches && objects.length * others.length > fewPairs;

/** The center of an object, as a box without a size. */
class Center implements Bounded {
  private readonly x: number;
  private readonly y: number;

  constructor(object: PlacedObject) {
    this.x = object.getCenterXInScene();
    this.y = object.getCenterYInScene();
  }
  getLeft(): number {
    return this.x;
  }
  getTop(): number {
    return this.y;
  }
  getRight(): number {
    return this.x;
  }
  getBottom(): number {
    return this.y;
  }
}

/**
 * Keeps the instances of both lists that form a pair; when inverted, those of the first that form none. `reach` is
 * how far beyond its box an instance of the first list looks for the boxes of the others. `findPartners` adds some that
 * may be farther away.
 */
function keepPairs(
  first: ObjectLists,
  second: ObjectLists,
  isInverted: boolean,
  reach: number,
  isPair: (object: RuntimeObject, other: RuntimeObject) => boolean,
  findPartners: ((behavior: RuntimeBehavior) => readonly RuntimeObject[]) | null = null,
  getBox: (object: PlacedObject) => Bounded = (object) => object,
): boolean {
  const objects = allIn(first);
  const others = allIn(second);
  let allOthers: Set<RuntimeObject> | null = null;
  const picked = new Set<RuntimeObject>();
  const pickedOthers = new Set<RuntimeObject>();
  const pick = (object: RuntimeObject, other: RuntimeObject) => {
    picked.add(object);
    pickedOthers.add(other);
  };
  const usesGrid = isGridFaster(objects, others);
  let grid: SpatialGrid<Bounded> | null = null;
  let container: InstanceContainer | null = null;
  for (const object of objects) {
    const test = (_: unknown, index: number) => {
      const other = others[index]!;
      if (other === object || !isPair(object, other)) return false;
      pick(object, other);
      // One match is enough.
      return isInverted;
    };
    if (findPartners)
      for (const behavior of object.behaviors)
        for (const partner of findPartners(behavior)) {
          allOthers ??= new Set(others);
          if (allOthers.has(partner)) pick(object, partner);
        }
    if (usesGrid && object.container !== container) {
      // Each container has its own coordinates.
      container = object.container;
      grid = new SpatialGrid(others.map((other) => getBox(object.seeFromHere(other))));
    }
    if (grid) {
      const box = getBox(object);
      grid.search(
        box.getLeft() - reach,
        box.getTop() - reach,
        box.getRight() + reach,
        box.getBottom() + reach,
        test,
      );
    } else others.some(test);
  }
  return keepPicked(first, second, isInverted, picked, pickedOthers);
}

/** The same, for objects that know their partners, such as the bodies that they touch. */
export function keepPartners(
  first: ObjectLists,
  second: ObjectLists,
  isInverted: boolean,
  getPartners: (object: RuntimeObject) => Iterable<RuntimeObject>,
): boolean {
  const others = new Set(allIn(second));
  const picked = new Set<RuntimeObject>();
  const pickedOthers = new Set<RuntimeObject>();
  for (const object of allIn(first))
    for (const partner of getPartners(object)) {
      if (!others.has(partner)) continue;
      picked.add(object);
      pickedOthers.add(partner);
    }
  return keepPicked(first, second, isInverted, picked, pickedOthers);
}

function keepPicked(
  first: ObjectLists,
  second: ObjectLists,
  isInverted: boolean,
  picked: ReadonlySet<RuntimeObject>,
  pickedOthers: ReadonlySet<RuntimeObject>,
): boolean {
  if (isInverted) return keep(first, (object) => !picked.has(object));
  // The same list may be on both sides: a rock that hits another rock.
  const firstLists = new Set(first.values());
  const secondLists = new Set(second.values());
  for (const list of new Set([...firstLists, ...secondLists]))
    keepIn(
      list,
      (object) =>
        (firstLists.has(list) && picked.has(object)) || (secondLists.has(list) && pickedOthers.has(object)),
    );
  return picked.size > 0;
}

export const collide = (first: ObjectLists, second: ObjectLists, isInverted: boolean): boolean =>
  keepPairs(
    first,
    second,
    isInverted,
    restingReach,
    (object, other) =>
      object.touches(other) && !object.behaviors.some((behavior) => behavior.overlapsWithoutHit(other)),
    (behavior) => behavior.findTouched(),
  );

export const areNear = (
  first: ObjectLists,
  second: ObjectLists,
  distance: number,
  isInverted: boolean,
): boolean =>
  keepPairs(
    first,
    second,
    isInverted,
    // The grid doesn't find boxes that only touch the searched area.
    distance + 1,
    (object, other) => object.getDistanceToObject(other) <= distance,
    null,
    (object) => new Center(object),
  );

export const areTurnedToward = (
  first: ObjectLists,
  second: ObjectLists,
  tolerance: number,
  isInverted: boolean,
): boolean =>
  keepPairs(first, second, isInverted, Number.POSITIVE_INFINITY, (object, other) =>
    object.isTurnedToward(other, tolerance),
  );

/** Moves the objects out of the others. */
export function separate(lists: ObjectLists, others: ObjectLists): void {
  const objects = allIn(lists);
  const obstacles = allIn(others);
  const container = objects[0]?.container;
  const isHere = (object: RuntimeObject) => object.container === container;
  if (!isGridFaster(objects, obstacles) || !objects.every(isHere) || !obstacles.every(isHere)) {
    for (const object of objects) object.pushOutOf(obstacles);
    return;
  }
  const grid = new MovingGrid(obstacles);
  for (const object of objects) {
    const hasMoved = object.pushOutOf(grid.search(...object.getSurroundings()));
    // It can be in the way of the next ones.
    if (hasMoved) grid.update(object);
  }
}

/** Keeps the instance that a ray hits first, and stores the hit point. When inverted: whether it hits none. */
export function raycast(
  lists: ObjectLists,
  x: number,
  y: number,
  angle: number,
  length: number,
  hitX: Variable,
  hitY: Variable,
  isInverted: boolean,
): boolean {
  const toX = x + Math.cos(toRadians(angle)) * length;
  const toY = y + Math.sin(toRadians(angle)) * length;
  let nearest: { object: RuntimeObject; at: number } | null = null;
  for (const object of allIn(lists)) {
    const at = object.castRay(x, y, toX, toY);
    if (at !== null && (!nearest || at < nearest.at)) nearest = { object, at };
  }
  if (isInverted || !nearest) return isInverted && !nearest;
  hitX.setNumber(x + (toX - x) * nearest.at);
  hitY.setNumber(y + (toY - y) * nearest.at);
  return keepOnly(lists, nearest.object);
}

// --- Picking

export function pickAll(context: ObjectsContext, lists: ObjectLists): boolean {
  for (const [name, list] of lists) {
    keepIn(list, () => false);
    addTo([list], context.getLivingObjects(name));
  }
  return allIn(lists).length > 0;
}
export function pickRandom(lists: ObjectLists): boolean {
  const objects = allIn(lists);
  return keepOnly(lists, objects[Math.floor(Math.random() * objects.length)]);
}
/** The farthest one when inverted. */
export function pickNearest(lists: ObjectLists, x: number, y: number, isInverted: boolean): boolean {
  let best: RuntimeObject | undefined;
  let bestDistance = isInverted ? -1 : Number.POSITIVE_INFINITY;
  for (const object of allIn(lists)) {
    const distance = object.getDistanceToPosition(x, y);
    if (isInverted ? distance <= bestDistance : distance >= bestDistance) continue;
    best = object;
    bestDistance = distance;
  }
  return keepOnly(lists, best);
}
export const countPicked = (lists: ObjectLists): number => allIn(lists).length;
export const countOnScene = (context: ObjectsContext, lists: ObjectLists): number =>
  [...lists.keys()].reduce((count, name) => count + context.getLivingObjects(name).length, 0);
