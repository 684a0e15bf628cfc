import { platformProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import { SpatialGrid } from '../../collisions/SpatialGrid';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { RuntimeBehavior } from '../RuntimeBehavior';

export type PlatformType = 'Platform' | 'JumpThru' | 'Ladder';

const defaults = readPropertyValues(platformProperties);

/** The platforms of a scene. Their positions are indexed once a frame. */
interface Platforms {
  all: Map<RuntimeObject, PlatformBehavior>;
  grid: SpatialGrid<RuntimeObject> | null;
  frame: number;
}
const platformsOf = new WeakMap<InstanceContainer, Platforms>();

/** Platforms can move after the grid was made, by about this much in a frame. */
const movedMeanwhile = 50;

/** Makes an object something that platformer characters stand on, jump through or climb. */
export class PlatformBehavior extends RuntimeBehavior {
  private platformType = defaults.platformType as PlatformType;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.onHotReloading(data.content ?? {});
  }
  override onHotReloading({ platformType }: BehaviorContent): void {
    if (platformType) this.setPlatformType(String(platformType));
  }

  private get platforms(): Platforms {
    const { container } = this.owner;
    const known = platformsOf.get(container);
    if (known) return known;
    const made: Platforms = { all: new Map(), grid: null, frame: 0 };
    platformsOf.set(container, made);
    return made;
  }
  private add(): void {
    this.platforms.all.set(this.owner, this);
    this.platforms.grid = null;
  }
  private remove(): void {
    this.platforms.all.delete(this.owner);
    this.platforms.grid = null;
  }
  override onCreated(): void {
    if (this.activated()) this.add();
  }
  override onActivate(): void {
    this.add();
  }
  override onDeActivate(): void {
    this.remove();
  }
  override onDestroy(): void {
    this.remove();
  }

  getPlatformType(): PlatformType {
    return this.platformType;
  }
  setPlatformType(type: string): void {
    this.platformType = type === 'JumpThru' || type === 'Ladder' ? type : 'Platform';
  }
}

/** The platforms whose boxes touch that of a character. */
export function findPlatforms(character: RuntimeObject): PlatformBehavior[] {
  const platforms = platformsOf.get(character.container);
  if (!platforms || platforms.all.size === 0) return [];
  const frame = character.getScene().getFrameNumber();
  if (!platforms.grid || platforms.frame !== frame) {
    platforms.grid = new SpatialGrid([...platforms.all.keys()]);
    platforms.frame = frame;
  }
  const [left, top] = [character.getLeft(), character.getTop()];
  const [right, bottom] = [character.getRight(), character.getBottom()];
  const found: PlatformBehavior[] = [];
  platforms.grid.search(
    left - movedMeanwhile,
    top - movedMeanwhile,
    right + movedMeanwhile,
    bottom + movedMeanwhile,
    (object) => {
      if (object.isNear(left, top, right, bottom)) found.push(platforms.all.get(object)!);
      return false;
    },
  );
  return found;
}
