import type { BehaviorContent, BehaviorData } from '../data';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { OnceTriggers } from '../scene/OnceTriggers';
import type { RuntimeScene } from '../scene/RuntimeScene';

/**
 * What a behavior does to one instance. The base of all behaviors: extend it, and override what is needed.
 * Behaviors never outlive their owner.
 */
export class RuntimeBehavior<Owner extends RuntimeObject = RuntimeObject> {
  readonly name: string;
  readonly type: string;
  private isActive = true;
  private onceTriggers: OnceTriggers | null = null;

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

  /** For the functions of events-based behaviors: true when it wasn't asked in the frame before. */
  triggerOnce(id: number): boolean {
    this.onceTriggers ??= new OnceTriggers();
    return this.onceTriggers.trigger(id, this.getScene().getFrameNumber());
  }

  /** Once its owner is complete and has its place. */
  onCreated(): void {}
  onActivate(): void {}
  onDeActivate(): void {}
  /** Each frame, before the events of the scene. */
  doStepPreEvents(): void {}
  /** Each frame, after the events of the scene. */
  doStepPostEvents(): void {}
  /** The owner has left the scene. */
  onDestroy(): void {}
  /** Some of the properties were changed in the editor while the game runs: these have new values. */
  onHotReloading(_changed: BehaviorContent): void {}
}
