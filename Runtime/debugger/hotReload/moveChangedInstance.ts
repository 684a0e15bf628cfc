import { getInstanceAnimation, type InstanceData } from '@core/tables/savedFormat';
import type { RuntimeObject3D } from '../../Extensions/3D/A_RuntimeObject3D';
import type { RuntimeObject } from '../../engine';

/** Only 3D objects have these. */
type Member3D = 'setZ' | 'setRotationX' | 'setRotationY' | 'setDepth' | 'getOriginalDepth' | 'flipZ';
type AnyObject = RuntimeObject &
  Partial<Pick<RuntimeObject3D, Member3D>> & {
    setWrapping?(isWrapping: boolean): void;
    setAnimationIndex?(index: number): void;
  };

/** How to apply each editable member of an instance to its runtime object. */
const setters: {
  [Key in keyof InstanceData]?: (object: AnyObject, value: InstanceData[Key] & {}) => void;
} = {
  x: (object, x) => object.setX(x),
  y: (object, y) => object.setY(y),
  z: (object, z) => object.setZ?.(z),
  angle: (object, angle) => object.setAngle(angle),
  rotationX: (object, angle) => object.setRotationX?.(angle),
  rotationY: (object, angle) => object.setRotationY?.(angle),
  zOrder: (object, zOrder) => object.setZOrder(zOrder),
  layer: (object, layer) => object.setLayer(layer),
  opacity: (object, opacity) => object.setOpacity(opacity),
  hidden: (object, isHidden) => object.hide(isHidden),
  flippedX: (object, isFlipped) => object.flipX(isFlipped),
  flippedY: (object, isFlipped) => object.flipY(isFlipped),
  flippedZ: (object, isFlipped) => object.flipZ?.(isFlipped),
};
/** The default of a missing member. */
const defaults: InstanceData = {
  name: '',
  x: 0,
  y: 0,
  z: 0,
  angle: 0,
  rotationX: 0,
  rotationY: 0,
  zOrder: 0,
  layer: '',
  opacity: 255,
  hidden: false,
  flippedX: false,
  flippedY: false,
  flippedZ: false,
};

const getSize = ({ customSize, width, height }: InstanceData) =>
  customSize ? { width: width ?? 0, height: height ?? 0 } : null;
const getDepth = ({ customDepth, depth }: InstanceData) => (customDepth ? (depth ?? 0) : null);

/** Changes only what was changed in the editor: a hero that ran away since then isn't called back. */
export function moveChangedInstance(object: AnyObject, old: InstanceData, instance: InstanceData): void {
  for (const key of Object.keys(setters) as (keyof InstanceData)[]) {
    const value = instance[key] ?? defaults[key];
    if (value !== (old[key] ?? defaults[key]))
      (setters[key] as (object: RuntimeObject, value: unknown) => void)(object, value);
  }
  const animation = getInstanceAnimation(instance);
  const isOtherAnimation = animation !== getInstanceAnimation(old);
  if (isOtherAnimation) object.setAnimationIndex?.(animation);
  object.updateFromInstance(old, instance);
  const [oldSize, size] = [getSize(old), getSize(instance)];
  // A text without a width of its own doesn't wrap.
  if (oldSize && !size && object.setWrapping) object.setWrapping(false);
  else if (size) {
    // The images of another animation may be larger.
    if (isOtherAnimation || size.width !== oldSize?.width || size.height !== oldSize?.height)
      object.setSize(size.width, size.height);
  } else if (oldSize) {
    // Not the original size: the image may still have to load.
    object.setScaleX(1);
    object.setScaleY(1);
  }
  const depth = getDepth(instance);
  if (depth !== getDepth(old)) object.setDepth?.(depth ?? object.getOriginalDepth?.() ?? 0);
}
