import type { InstanceData } from '../../data';
import type { RuntimeObject } from '../../engine';

/** How each member of an instance that can be changed in the editor reaches the object that it became. */
const setters: {
  [Key in keyof InstanceData]?: (object: RuntimeObject, value: InstanceData[Key] & {}) => void;
} = {
  x: (object, x) => object.setX(x),
  y: (object, y) => object.setY(y),
  angle: (object, angle) => object.setAngle(angle),
  zOrder: (object, zOrder) => object.setZOrder(zOrder),
  layer: (object, layer) => object.setLayer(layer),
  opacity: (object, opacity) => object.setOpacity(opacity),
  hidden: (object, isHidden) => object.hide(isHidden),
  flippedX: (object, isFlipped) => object.flipX(isFlipped),
  flippedY: (object, isFlipped) => object.flipY(isFlipped),
  width: (object, width) => object.setWidth(width),
  height: (object, height) => object.setHeight(height),
};
/** What a missing member means. */
const defaults: InstanceData = {
  name: '',
  x: 0,
  y: 0,
  angle: 0,
  zOrder: 0,
  layer: '',
  opacity: 255,
  hidden: false,
  flippedX: false,
  flippedY: false,
};

/** Changes only what was changed in the editor: a hero that ran away since then isn't called back. */
export function moveChangedInstance(object: RuntimeObject, old: InstanceData, instance: InstanceData): void {
  for (const key of Object.keys(setters) as (keyof InstanceData)[]) {
    const value = instance[key] ?? defaults[key];
    if (value === undefined || value === (old[key] ?? defaults[key])) continue;
    if ((key === 'width' || key === 'height') && !instance.customSize) continue;
    (setters[key] as (object: RuntimeObject, value: unknown) => void)(object, value);
  }
}
