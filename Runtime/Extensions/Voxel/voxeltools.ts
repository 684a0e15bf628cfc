import { evtTools, type RuntimeScene } from '@runtime/engine';
import { isPointerLocked, lockPointer, releasePointer } from '../internal/pointerLock';

evtTools['voxel'] = {
  lockPointer: (_scene: RuntimeScene, isLocked: boolean) => (isLocked ? lockPointer() : releasePointer()),
  isPointerLocked,
  getMouseMovementX: (scene: RuntimeScene) => scene.getGame().input.getMouseMovementX(),
  getMouseMovementY: (scene: RuntimeScene) => scene.getGame().input.getMouseMovementY(),
};
