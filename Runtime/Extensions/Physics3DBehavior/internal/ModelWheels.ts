import { Box3, Euler, Matrix4, type Mesh, type Object3D, Vector3 } from 'three';
import type { Model3DRuntimeObject } from '../../3D/Model3DRuntimeObject';
import { getModelMatrix } from '../../internal/modelTriangles';
import type { WheelPlace } from './vehicleSettings';

interface ModelWheel extends WheelPlace {
  /** The part in the model that all instances copy. */
  part: Object3D;
  /** From the part's parent to the object. */
  toObject: Matrix4;
}

/** The outermost parts below one whose names contain a text. */
const findParts = (parent: Object3D, text: string): Object3D[] =>
  parent.children.flatMap((child) =>
    child.name.toLowerCase().includes(text) ? [child] : findParts(child, text),
  );

function measureWheel(part: Object3D, modelMatrix: Matrix4): ModelWheel[] {
  const box = new Box3();
  part.traverse((child) => {
    const { geometry, matrixWorld } = child as Mesh;
    if (!geometry) return;
    if (!geometry.boundingBox) geometry.computeBoundingBox();
    box.union(geometry.boundingBox!.clone().applyMatrix4(modelMatrix.clone().multiply(matrixWorld)));
  });
  if (box.isEmpty()) return [];
  const size = box.getSize(new Vector3()).max({ x: 1, y: 1, z: 1 });
  const toObject = modelMatrix.clone().multiply(part.parent!.matrixWorld);
  return [{ part, toObject, center: box.getCenter(new Vector3()), radius: size.z / 2, width: size.y }];
}

/** The four wheels of an object's 3D model. */
export class ModelWheels {
  /** Null unless the model has four parts of that name. */
  static find(object: Model3DRuntimeObject, name: string): ModelWheels | null {
    const text = name.trim().toLowerCase();
    if (!text) return null;
    let parts = findParts(object.getModel().scene, text);
    // They may be in a group called "Wheels".
    if (parts.length < 4) parts = parts.flatMap((group) => findParts(group, text));
    const matrix = getModelMatrix(object);
    const getBottom = ({ center, radius }: ModelWheel) => center.z - radius;
    // The lowest: not the steering wheel, nor a spare one.
    const wheels = parts
      .flatMap((part) => measureWheel(part, matrix))
      .sort((a, b) => getBottom(a) - getBottom(b))
      .slice(0, 4)
      .sort((a, b) => b.center.x - a.center.x);
    if (wheels.length < 4) return null;
    const leftFirst = (axle: ModelWheel[]) => axle.sort((a, b) => a.center.y - b.center.y);
    return new ModelWheels(object, [...leftFirst(wheels.slice(0, 2)), ...leftFirst(wheels.slice(2))]);
  }

  private constructor(
    private readonly object: Model3DRuntimeObject,
    readonly wheels: ModelWheel[],
  ) {}

  show(poses: readonly { steer: number; spin: number; lift: number }[]): void {
    const view = (this.object.renderer as { view?: Object3D } | null)?.view;
    for (const [index, { steer, spin, lift }] of poses.entries()) {
      const { part, toObject, center } = this.wheels[index]!;
      const shown = view?.getObjectByName(part.name);
      if (!shown) continue;
      shown.matrixAutoUpdate = false;
      shown.matrixWorldNeedsUpdate = true;
      shown.matrix
        .copy(toObject)
        .invert()
        .multiply(
          new Matrix4()
            .makeRotationFromEuler(new Euler(0, spin, steer, 'ZYX'))
            .setPosition(center.x, center.y, center.z + lift),
        )
        .multiply(new Matrix4().makeTranslation(-center.x, -center.y, -center.z))
        .multiply(toObject)
        .multiply(part.matrix);
    }
  }
}
