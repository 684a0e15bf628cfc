import type { InstanceData } from '@core/tables/savedFormat';
import type { RuntimeObject3D } from '../Extensions/3D/A_RuntimeObject3D';
import type { RuntimeObject } from '../engine';
import type { InstanceChanges } from './messages';

export const isIn3D = (object: RuntimeObject): object is RuntimeObject3D => 'getDepth' in object;

export const getDefaultSize = (object: RuntimeObject) => ({
  defaultWidth: object.getOriginalWidth(),
  defaultHeight: object.getOriginalHeight(),
  defaultDepth: isIn3D(object) ? object.getOriginalDepth() : 0,
});

/** Where and how large an object is now, on top of what its instance had. */
export function readInstance(object: RuntimeObject, instance?: InstanceData): InstanceData {
  const { name, persistentUuid, x, y, angle, layer, zOrder } = object;
  const { defaultWidth, defaultHeight, defaultDepth } = getDefaultSize(object);
  const width = object.getWidth();
  const height = object.getHeight();
  const data: InstanceData = { ...instance, name, persistentUuid, x, y, angle, layer, zOrder };
  // A size of its own stays so, even if it happens to be that of the object.
  data.customSize = instance?.customSize || width !== defaultWidth || height !== defaultHeight;
  Object.assign(data, { width, height });
  if (!isIn3D(object)) return data;
  data.z = object.getZ();
  data.rotationX = object.getRotationX();
  data.rotationY = object.getRotationY();
  data.customDepth = instance?.customDepth || object.getDepth() !== defaultDepth;
  if (data.customDepth) data.depth = object.getDepth();
  else delete data.depth;
  return data;
}

export const describeUpdate = (
  object: RuntimeObject,
  instance?: InstanceData,
): InstanceChanges['updatedInstances'][number] => ({
  ...readInstance(object, instance),
  ...getDefaultSize(object),
});

/** What only a new object shows at once: in a paused game, one that exists can't blend into another animation. */
export const describeStartValues = (instance?: InstanceData): string =>
  JSON.stringify([instance?.numberProperties ?? [], instance?.stringProperties ?? []]);
