import { registerBehavior } from '../registry';
import { AnchorBehavior } from './AnchorBehavior';
import { DestroyOutsideBehavior } from './DestroyOutsideBehavior';
import { DraggableBehavior } from './DraggableBehavior';
import { PlatformBehavior } from './platformer/PlatformBehavior';
import { PlatformerObjectBehavior } from './platformer/PlatformerObjectBehavior';
import { TopDownMovementBehavior } from './TopDownMovementBehavior';

/** The types of behaviors that every game can have, without the script of an extension. */
export function registerBuiltInBehaviors(): void {
  registerBehavior('AnchorBehavior::AnchorBehavior', AnchorBehavior);
  registerBehavior('DestroyOutsideBehavior::DestroyOutside', DestroyOutsideBehavior);
  registerBehavior('DraggableBehavior::Draggable', DraggableBehavior);
  registerBehavior('PlatformBehavior::PlatformBehavior', PlatformBehavior);
  registerBehavior('PlatformBehavior::PlatformerObjectBehavior', PlatformerObjectBehavior);
  registerBehavior('TopDownMovementBehavior::TopDownMovementBehavior', TopDownMovementBehavior);
}
