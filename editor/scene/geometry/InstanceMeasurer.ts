import type { InitialInstance, InitialInstancesContainer, LayersContainer } from '@core/library';
import { rotatePoint } from '@editor/geometry/Point';
import { Rectangle } from '@editor/geometry/Rectangle';
import { Signal } from '@foundation/Signal';
import type { ScenePoint } from './ViewPosition';

/** What a renderer makes of an instance. The origin and the centre are shares of the width and height. */
export interface InstanceShape {
  defaultWidth: number;
  defaultHeight: number;
  defaultDepth: number;
  originX: number;
  originY: number;
  centerX: number;
  centerY: number;
  isRenderedIn3D: boolean;
}

/** An instance with its box after rotation and flipping. */
export class MeasuredInstance extends Rectangle {
  /** Its position in the container: of two with the same Z order, the later one is on top. */
  order = -1;
  /** Changes whenever it is measured, so that its renderer knows that it is out of date. */
  revision = 0;

  constructor(
    readonly instance: InitialInstance,
    public shape: InstanceShape,
  ) {
    super();
  }

  /** What instances of a layer are stacked by. */
  get sortKey(): number {
    return this.shape.isRenderedIn3D ? this.zMax : this.instance.zOrder;
  }
}

function getFrame({ instance, shape }: MeasuredInstance) {
  const width = instance.customSize ? instance.width : shape.defaultWidth;
  const height = instance.customSize ? instance.height : shape.defaultHeight;
  const left = instance.x - shape.originX * width;
  const top = instance.y - shape.originY * height;
  const center = { x: left + shape.centerX * width, y: top + shape.centerY * height };
  // Flipping mirrors the box across its centre, which need not be in the middle.
  const x = instance.isFlippedX() ? 2 * center.x - left - width : left;
  const y = instance.isFlippedY() ? 2 * center.y - top - height : top;
  return { box: Rectangle.between({ x, y }, { x: x + width, y: y + height }), center };
}

/** The four corners of an instance as it is drawn. */
function getCorners(measured: MeasuredInstance): ScenePoint[] {
  const { box, center } = getFrame(measured);
  return [
    { x: box.left, y: box.top },
    { x: box.right, y: box.top },
    { x: box.right, y: box.bottom },
    { x: box.left, y: box.bottom },
  ].map((corner) => rotatePoint(corner, center, measured.instance.angle));
}

/** The cosine of 90° isn't quite 0: without this, the edge of a turned instance would miss the grid by a hair. */
const withoutNoise = (value: number) => Math.round(value * 1e6) / 1e6;

function measure(measured: MeasuredInstance): void {
  const { instance, shape } = measured;
  if (instance.angle === 0) {
    const { box } = getFrame(measured);
    measured.left = box.left;
    measured.top = box.top;
    measured.right = box.right;
    measured.bottom = box.bottom;
  } else {
    const corners = getCorners(measured);
    const xs = corners.map(({ x }) => withoutNoise(x));
    const ys = corners.map(({ y }) => withoutNoise(y));
    measured.left = Math.min(...xs);
    measured.top = Math.min(...ys);
    measured.right = Math.max(...xs);
    measured.bottom = Math.max(...ys);
  }
  measured.zMin = instance.getZ();
  measured.zMax =
    measured.zMin + (instance.hasCustomDepth() ? instance.getCustomDepth() : shape.defaultDepth);
  instance.defaultWidth = shape.defaultWidth;
  instance.defaultHeight = shape.defaultHeight;
  instance.defaultDepth = shape.defaultDepth;
  measured.revision++;
}

/**
 * The boxes of all instances of a container, cached until it is told of a change. There is no spatial index:
 * scanning 100,000 boxes takes less than a millisecond, and keeping an index up to date would cost more.
 */
export class InstanceMeasurer {
  /** Instances were added, removed or changed; during a drag, at each step. Tells which changed, unless any may have. */
  readonly changed = new Signal<Iterable<InitialInstance> | undefined>();
  /** How often that was. */
  changesCount = 0;
  /** The container's, at the last update: instances were added, removed or reordered since if that has another one. */
  listRevision = 0;
  /** In the order of the container. */
  readonly #all: MeasuredInstance[] = [];
  /** The same again, packed for scans: the instances, and the four sides of each. There is room for more boxes. */
  readonly #instances: InitialInstance[] = [];
  #boxes = new Float64Array();
  readonly #byInstance = new Map<InitialInstance, MeasuredInstance>();
  readonly #hidden = new Set<MeasuredInstance>();
  #isListStale = true;
  #stale: Set<InitialInstance> | 'all' = new Set();

  constructor(
    private readonly container: InitialInstancesContainer,
    private readonly layers: LayersContainer,
    private readonly getShape: (instance: InitialInstance) => InstanceShape,
  ) {}

  /** These instances changed; without a list, any may have. Additions and removals are noticed in any case. */
  invalidate(instances?: Iterable<InitialInstance>): void {
    this.#isListStale = true;
    if (!instances) this.#stale = 'all';
    else if (this.#stale !== 'all') for (const instance of instances) this.#stale.add(instance);
    this.changesCount++;
    this.changed.emit(instances);
  }

  /** The renderer of an instance knows better than the shape that similar instances share: a text wraps, for example. */
  refine(measured: MeasuredInstance, shape: InstanceShape): void {
    measured.shape = shape;
    this.#measure(measured);
  }

  getAll(): readonly MeasuredInstance[] {
    if (this.#isListStale) this.#update();
    return this.#all;
  }

  #update(): void {
    const stale = this.#stale;
    this.#stale = new Set();
    this.#isListStale = false;
    for (const each of stale === 'all' ? this.#all : Array.from(stale, (key) => this.#byInstance.get(key))) {
      if (!each?.instance.isAlive) continue;
      each.shape = this.getShape(each.instance);
      this.#measure(each);
    }
    this.#followContainer();
  }

  /** In place as far as instances were only removed: new lists of 100,000 take longer than all the rest. */
  #followContainer(): void {
    const { instances } = this.container;
    const [all, known] = [this.#all, this.#instances];
    if (this.listRevision === this.container.listRevision) return;
    this.listRevision = this.container.listRevision;

    let [next, length] = [0, 0];
    for (; next < known.length; next++) {
      const instance = known[next]!;
      if (instance !== instances[length]) {
        if (instance.isAlive) break;
        this.#byInstance.delete(instance);
        continue;
      }
      if (next > length) {
        all[length] = all[next]!;
        all[length]!.order = length;
        known[length] = instance;
        for (let side = 0; side < 4; side++) this.#boxes[4 * length + side] = this.#boxes[4 * next + side]!;
      }
      length++;
    }
    const others = all.slice(next);
    all.length = known.length = length;
    this.#followInsertions(others);
  }

  /** The others are those that came next. Most still follow each other, which spares 100,000 lookups. */
  #followInsertions(others: readonly MeasuredInstance[]): void {
    const { instances } = this.container;
    if (this.#boxes.length < 4 * instances.length) {
      const boxes = new Float64Array(5 * instances.length);
      boxes.set(this.#boxes);
      this.#boxes = boxes;
    }
    let next = 0;
    for (let order = this.#all.length; order < instances.length; order++) {
      const instance = instances[order]!;
      while (others[next]?.instance.isAlive === false) this.#byInstance.delete(others[next++]!.instance);
      const measured = others[next]?.instance === instance ? others[next++]! : this.#findOrAdd(instance);
      this.#all.push(this.#place(measured, order));
      this.#instances.push(instance);
    }
    for (const { instance } of others.slice(next)) if (!instance.isAlive) this.#byInstance.delete(instance);
  }

  #place(measured: MeasuredInstance, order: number): MeasuredInstance {
    measured.order = order;
    this.#boxes[4 * order] = measured.left;
    this.#boxes[4 * order + 1] = measured.top;
    this.#boxes[4 * order + 2] = measured.right;
    this.#boxes[4 * order + 3] = measured.bottom;
    return measured;
  }

  #findOrAdd(instance: InitialInstance): MeasuredInstance {
    let measured = this.#byInstance.get(instance);
    if (measured) return measured;
    measured = new MeasuredInstance(instance, this.getShape(instance));
    this.#measure(measured);
    this.#byInstance.set(instance, measured);
    return measured;
  }

  #measure(measured: MeasuredInstance): void {
    measure(measured);
    if (measured.order >= 0) this.#place(measured, measured.order);
    if (measured.instance.isHidden()) this.#hidden.add(measured);
    else if (this.#hidden.size > 0) this.#hidden.delete(measured);
  }

  /** The instances that start hidden in the game. */
  getHidden(): ReadonlySet<MeasuredInstance> {
    this.getAll();
    for (const measured of this.#hidden) if (!measured.instance.isAlive) this.#hidden.delete(measured);
    return this.#hidden;
  }

  /** The box after rotation and flipping. It is live: clone it to keep it. */
  getInstanceAABB(instance: InitialInstance): MeasuredInstance {
    this.getAll();
    return this.#findOrAdd(instance);
  }

  getUnrotatedInstanceSize(instance: InitialInstance): [width: number, height: number, depth: number] {
    const measured = this.getInstanceAABB(instance);
    const { defaultWidth, defaultHeight } = measured.shape;
    return instance.customSize
      ? [instance.width, instance.height, measured.depth()]
      : [defaultWidth, defaultHeight, measured.depth()];
  }

  getAABBOf(instances: readonly InitialInstance[]): Rectangle | null {
    return Rectangle.around(instances.map((instance) => this.getInstanceAABB(instance)));
  }

  getContentAABB(): Rectangle | null {
    return Rectangle.around(this.getAll());
  }

  /** The instances whose boxes touch the area, in the order of the container. */
  findTouching({ left, top, right, bottom }: Rectangle): MeasuredInstance[] {
    const all = this.getAll();
    const boxes = this.#boxes;
    const found: MeasuredInstance[] = [];
    for (let at = 0; at < 4 * all.length; at += 4)
      if (boxes[at]! <= right && boxes[at + 1]! <= bottom && boxes[at + 2]! >= left && boxes[at + 3]! >= top)
        found.push(all[at / 4]!);
    return found;
  }

  /** The instances that lie wholly inside the area. */
  findInside(area: Rectangle): InitialInstance[] {
    return this.findTouching(area)
      .filter((measured) => area.contains(measured))
      .map(({ instance }) => instance);
  }

  /** The topmost instance at a point that takes the pointer. */
  findAt(point: ScenePoint): InitialInstance | null {
    const rankOf = ({ instance }: MeasuredInstance) => this.layers.getLayerPosition(instance.layer);
    return (
      this.findTouching(Rectangle.between(point, point))
        .filter((measured) => this.#takesPointer(measured, point))
        .sort((a, b) => rankOf(a) - rankOf(b) || a.sortKey - b.sortKey || a.order - b.order)
        .at(-1)?.instance ?? null
    );
  }

  #takesPointer(measured: MeasuredInstance, point: ScenePoint): boolean {
    const { instance } = measured;
    if (!this.layers.hasLayerNamed(instance.layer) || (instance.isLocked() && instance.isSealed()))
      return false;
    const layer = this.layers.getLayer(instance.layer);
    if (layer.isLocked() || !layer.getVisibility()) return false;
    const { box, center } = getFrame(measured);
    return box.containsPoint(rotatePoint(point, center, -instance.angle));
  }
}
