import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { OnceTriggers } from '../scene/OnceTriggers';
import type { RuntimeScene } from '../scene/RuntimeScene';

/** In pixels. An object still rests against another one at this distance: a crate that it pushes is a little ahead of it. */
export const restingReach = 4;

const nothing: readonly RuntimeObject[] = [];

/** What of an object a behavior can decide alone. */
export type HeldPart = 'X' | 'Y' | 'Z' | 'Angle';

/**
 * A behavior on one instance. The base of all behaviors: extend it, and override what is needed. Behaviors never
 * outlive their owner.
 */
export class RuntimeBehavior<Owner extends RuntimeObject = RuntimeObject> {
  static readonly notSaved: readonly string[] = [
    'name',
    'type',
    'owner',
    'isActive',
    'nextBeforeEvents',
    'nextAfterEvents',
  ];
  /** Whether it may change its owner when that is created or deleted. */
  static readonly changesOwner: boolean = false;

  readonly name: string;
  readonly type: string;
  private isActive = true;
  /** The owner's next behavior that does something before the events, and after them. */
  nextBeforeEvents: RuntimeBehavior | null = null;
  nextAfterEvents: RuntimeBehavior | null = null;
  onceTriggers: OnceTriggers | null = null;

  constructor(
    readonly owner: Owner,
    data: BehaviorData,
  ) {
    this.name = data.name;
    this.type = data.type;
  }

  getName(): string {
    return this.name;
  }
  getScene(): RuntimeScene {
    return this.owner.getScene();
  }

  activated(): boolean {
    return this.isActive;
  }
  activate(isActive: boolean): void {
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    if (isActive) this.onActivate();
    else this.onDeActivate();
  }

  /** "Trigger once" for the functions of events-based behaviors: true if it wasn't called in the previous frame. */
  triggerOnce(id: number): boolean {
    this.onceTriggers ??= new OnceTriggers();
    return this.onceTriggers.trigger(id, this.getScene().getFrameNumber());
  }

  /** Whether it places its owner there in each frame now, wherever gravity or a speed would take it. */
  holds(_part: HeldPart): boolean {
    return false;
  }

  /** Whether its owner stands on another object or runs into it, without getting into it. */
  restsAgainst(_other: RuntimeObject): boolean {
    return false;
  }

  /** What its owner touches without getting into it. It may have bounced off in this frame, and be elsewhere by now. */
  findTouched(): readonly RuntimeObject[] {
    return nothing;
  }

  /**
   * Whether its owner overlaps another object without hitting it in this frame: it bounces off in the next one, or has already
   * turned away from it. Events see no collision then.
   */
  overlapsWithoutHit(_other: RuntimeObject): boolean {
    return false;
  }

  /** Events have pushed its owner out of others, by so much. */
  onPushedOut(_x: number, _y: number): void {}

  /** Called once its owner is fully created and positioned. */
  onCreated(): void {}
  onActivate(): void {}
  onDeActivate(): void {}
  /** Each frame, before the events of the scene. */
  doStepPreEvents(): void {}
  /** Each frame, after the events of the scene. */
  doStepPostEvents(): void {}
  /** The owner has left the scene. */
  onDestroy(): void {}
  /** Called on hot reload with the properties that were changed in the editor. */
  onHotReloading(_changed: BehaviorContent): void {}
  /** Called on each hot reload, with all properties that its object or its instance has for it now. */
  followReload(_content: BehaviorContent | undefined): void {}
}
