import { Matrix4, type Object3D, Vector3 } from 'three';
import { getModelRotation, measureModel } from './measureModel';
import { type ModelLocation, modelLocations, modelOrigin } from './modelLocations';

/** How a model becomes an object of a given size. Its data in a project. */
export interface ModelContent {
  width?: number;
  height?: number;
  depth?: number;
  rotationX?: number;
  rotationY?: number;
  rotationZ?: number;
  keepAspectRatio?: boolean;
  originLocation?: string;
  centerLocation?: string;
}

export interface FittedModel {
  /** Fits the model into a unit box around the center. */
  matrix: Matrix4;
  /** Fractions of the size: 0 is the left, the top and the bottom toward the ground. */
  origin: Vector3;
  center: Vector3;
  /** The size of instances that have none of their own. */
  size: Vector3;
}

/** A model that is thinner than this is flat. */
const thinnest = 1 / 65536;

export function fitModel(model: Object3D, content: ModelContent): FittedModel {
  const { rotationX = 90, rotationY = 0, rotationZ = 0, width = 100, height = 100, depth = 100 } = content;
  const originLocation = modelLocations[content.originLocation ?? ''] ?? modelOrigin;
  const centerLocation = modelLocations[content.centerLocation ?? ''] ?? modelOrigin;
  const rotation = getModelRotation({ rotationX, rotationY, rotationZ });
  const { min, max } = measureModel(model, rotation);

  // A model beside its own origin gets a box that holds the origin too.
  for (const axis of [0, 1, 2] as const) {
    if (originLocation[axis] !== null) continue;
    min.setComponent(axis, Math.min(0, min.getComponent(axis)));
    max.setComponent(axis, Math.max(0, max.getComponent(axis)));
  }
  const extent = max.clone().sub(min);
  const isFlat = (axis: number) => extent.getComponent(axis) < thinnest;
  const getOwnOrigin = (axis: 0 | 1 | 2) => {
    const fromMinimum = isFlat(axis) ? 0 : -min.getComponent(axis) / extent.getComponent(axis);
    // Models have Y going up.
    return axis === 1 ? 1 - fromMinimum : fromMinimum;
  };
  const locate = (location: ModelLocation) =>
    new Vector3(...([0, 1, 2] as const).map((axis) => location[axis] ?? getOwnOrigin(axis)));

  const toCenter = new Vector3(
    ...([0, 1, 2] as const).map((axis) => {
      const part = centerLocation[axis];
      if (part === null) return 0;
      return -(min.getComponent(axis) + extent.getComponent(axis) * (axis === 1 ? 1 - part : part));
    }),
  );
  const scale = [0, 1, 2].map((axis) => (isFlat(axis) ? 1 : 1 / extent.getComponent(axis)));
  const matrix = new Matrix4()
    .makeScale(scale[0]!, -scale[1]!, scale[2]!)
    .multiply(new Matrix4().makeTranslation(toCenter))
    .multiply(new Matrix4().makeRotationFromEuler(rotation));

  const size = new Vector3(width, height, depth);
  const ratios = [0, 1, 2].map((axis) =>
    isFlat(axis) ? Number.POSITIVE_INFINITY : size.getComponent(axis) / extent.getComponent(axis),
  );
  const ratio = Math.min(...ratios);
  if (content.keepAspectRatio && ratio !== Number.POSITIVE_INFINITY) size.copy(extent).multiplyScalar(ratio);
  return { matrix, origin: locate(originLocation), center: locate(centerLocation), size };
}
