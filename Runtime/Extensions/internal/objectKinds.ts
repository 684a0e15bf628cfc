/** These test members and not classes, so that a game needn't carry the scripts of those classes. */
import type { RuntimeObject } from '@runtime/engine';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import type { Model3DRuntimeObject } from '../3D/Model3DRuntimeObject';

export const is3D = (object: RuntimeObject): object is RuntimeObject3D => 'getCenterZInScene' in object;
export const isModel = (object: RuntimeObject): object is Model3DRuntimeObject => 'getFittedModel' in object;
