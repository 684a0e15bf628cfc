import { anchorProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import type { Area } from '../scene/InstanceContainer';
import { RuntimeBehavior } from './RuntimeBehavior';

const defaults = readPropertyValues(anchorProperties);

/** The new position of an edge when its anchor area changes from one span to another. */
function moveEdge(
  anchor: string,
  edge: number,
  [oldMin, oldMax]: readonly [number, number],
  [min, max]: readonly [number, number],
): number {
  if (anchor === 'WindowLeft' || anchor === 'WindowTop') return edge + min - oldMin;
  if (anchor === 'WindowRight' || anchor === 'WindowBottom') return edge + max - oldMax;
  if (anchor === 'WindowCenter') return edge + (min + max - oldMin - oldMax) / 2;
  if (anchor === 'Proportional' && oldMax > oldMin)
    return min + ((edge - oldMin) / (oldMax - oldMin)) * (max - min);
  return edge;
}

/** Rounding doesn't count: an object that is given a size keeps it, such as a text that then wraps there. */
const isResized = (old: number, size: number): boolean => Math.abs(size - old) > 1e-6;

/** Its place in the new span. An object that can't take that size, such as a text, stays aligned in it. */
const getOrigin = (origin: number, ownSize: number, size: number): number =>
  ownSize > 0 ? (origin / ownSize) * size : origin;

/** Keeps the edges of an object at their distance to those of the window, or of the custom object that it is in. */
export class AnchorBehavior extends RuntimeBehavior {
  static override readonly changesOwner = true;

  private settings: typeof defaults;
  private area: Area | null = null;
  /** The size it was given last, and what it made of that: nothing gets smaller than 0, and texts have their own height. */
  private given = { width: 0, height: 0 };
  private taken = { width: -1, height: -1 };

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.settings = { ...defaults, ...data.content };
  }
  override onHotReloading(changed: BehaviorContent): void {
    Object.assign(this.settings, changed);
  }

  override onCreated(): void {
    const { container, layer } = this.owner;
    this.area = container.getAnchorArea(layer, this.settings.relativeToOriginalWindowSize);
    this.follow();
  }
  /** Before the events, so that they see the object where it belongs. */
  override doStepPreEvents(): void {
    this.follow();
  }
  override doStepPostEvents(): void {
    this.follow();
  }

  private follow(): void {
    const { owner, settings, area: old } = this;
    const area = owner.container.getAnchorArea(owner.layer, false);
    if (!old) return;
    this.area = area;
    if (
      old.left === area.left &&
      old.right === area.right &&
      old.top === area.top &&
      old.bottom === area.bottom
    )
      return;
    const { given, taken } = this;
    const [ownWidth, ownHeight] = [owner.getWidth(), owner.getHeight()];
    const width = ownWidth === taken.width ? given.width : ownWidth;
    const height = ownHeight === taken.height ? given.height : ownHeight;
    const left = owner.getX() - getOrigin(owner.getOriginX(), ownWidth, width);
    const top = owner.getY() - getOrigin(owner.getOriginY(), ownHeight, height);
    const across = this.moveSpan(
      [settings.leftEdgeAnchor, settings.rightEdgeAnchor],
      [left, left + width],
      [old.left, old.right],
      [area.left, area.right],
    );
    const down = this.moveSpan(
      [settings.topEdgeAnchor, settings.bottomEdgeAnchor],
      [top, top + height],
      [old.top, old.bottom],
      [area.top, area.bottom],
    );
    if (isResized(width, across.size)) owner.setWidth(across.size);
    if (isResized(height, down.size)) owner.setHeight(down.size);
    this.given = { width: across.size, height: down.size };
    this.taken = { width: owner.getWidth(), height: owner.getHeight() };
    owner.setPosition(
      across.start + getOrigin(owner.getOriginX(), owner.getWidth(), across.size),
      down.start + getOrigin(owner.getOriginY(), owner.getHeight(), down.size),
    );
  }
  /** With one edge anchored, the object keeps its size and goes with that edge. */
  private moveSpan(
    [minAnchor, maxAnchor]: readonly [string, string],
    [min, max]: readonly [number, number],
    old: readonly [number, number],
    area: readonly [number, number],
  ): { start: number; size: number } {
    const start = moveEdge(minAnchor, min, old, area);
    const end = moveEdge(maxAnchor, max, old, area);
    if (minAnchor !== 'None' && maxAnchor !== 'None') return { start, size: end - start };
    return {
      start: minAnchor === 'None' && maxAnchor !== 'None' ? end - (max - min) : start,
      size: max - min,
    };
  }
}
