/** The default size of an object's instances, and where their origin and center lie. */
import type { Project, vnObject } from '@core/library';
import { findCustomObjectType, getUsedVariant } from '@editor/project/objects/variants';
import { type ImageSize, loadImageSize } from '../resources/images';
import { measureModel3DObject } from './measureModel3DObject';

/** Points are measured from the minimum corner of the box. 2D objects have no depth and no Z. */
export type ObjectSizeInfo = Record<
  'width' | 'height' | 'depth' | `${'origin' | 'center'}${'X' | 'Y' | 'Z'}`,
  number | null
>;

/**
 * The type of a table of `ObjectSizeInfo` values as text. It has to be kept in step with that type
 * by hand; the last null stands for an object of which nothing is known.
 */
export const objectSizeInfoType =
  'Record<string, Record<"width" | "height" | "depth" | "originX" | "originY" | "originZ" | "centerX" | "centerY" | "centerZ", number | null> | null>';

const model3DType = 'Scene3D::Model3DObject';

/**
 * The number of sizes given decides the axes. By default the origin is the minimum corner and the
 * center is halfway: [300, 30] gives the origin 0, 0 and the center 150, 15, with null for the
 * depth and both Z values.
 */
function makeSizeInfo(
  size: readonly number[],
  origin: readonly number[] = size.map(() => 0),
  center: readonly number[] = size.map((length) => length / 2),
): ObjectSizeInfo {
  // These defaults replace only absent entries, so a size of 0 stays 0 and isn't taken for
  // unknown.
  const [width = null, height = null, depth = null] = size;
  const [originX = null, originY = null, originZ = null] = origin;
  const [centerX = null, centerY = null, centerZ = null] = center;
  return { width, height, depth, originX, originY, originZ, centerX, centerY, centerZ };
}

/**
 * Returns the numbers in the order of the names. A property that doesn't exist or doesn't start
 * with a number counts as 0.
 */
function readNumbers(object: vnObject, ...names: string[]): number[] {
  const properties = object.getConfiguration().getProperties();
  return names.map(
    (name) => (properties.has(name) && Number.parseFloat(properties.get(name).getValue())) || 0,
  );
}

export const isModelWithoutResource = (object: vnObject): boolean =>
  object.getType() === model3DType &&
  !object.getConfiguration().getProperties().get('modelResourceName').getValue();

async function getSpriteSize(object: vnObject, project: Project, knownImageSize?: ImageSize | null) {
  const configuration = vn.asSpriteConfiguration(object.getConfiguration());
  const animations = configuration.getAnimations();
  // The first frame of the first direction of the first animation stands for the whole sprite. If
  // any of these is absent, the size is unknown.
  const animation = animations.getAnimationsCount() > 0 ? animations.getAnimation(0) : null;
  const direction = animation?.getDirectionsCount() ? animation.getDirection(0) : null;
  if (!direction?.getSpritesCount()) return null;
  const frame = direction.getSprite(0);
  const scale = configuration.getPreScale();
  // Points are stored in pixels of the image, so they are scaled like its size: with a scale of 2,
  // an origin at 10 lies at 20.
  const [origin, center] = [frame.getOrigin(), frame.getCenter()].map((point) => [
    point.getX() * scale,
    point.getY() * scale,
  ]);
  // For a default center, the stored point is passed over and `makeSizeInfo` takes half of the
  // scaled size instead.
  const isCentered = frame.isDefaultCenterPoint();
  // A known size without a width is of no use, so the image is loaded in that case too. If that
  // gives nothing, the result is null.
  const image = knownImageSize?.width ? knownImageSize : await loadImageSize(project, frame.getImageName());
  return (
    image &&
    makeSizeInfo([image.width * scale, image.height * scale], origin, isCentered ? undefined : center)
  );
}

function getCustomObjectSize(object: vnObject, project: Project): ObjectSizeInfo | null {
  const eventsBasedObject = findCustomObjectType(project, object.getType())?.eventsBasedObject;
  if (!eventsBasedObject) return null;
  // The area is read from the variant that this object uses, as variants of the same custom object
  // may differ in size.
  const variant = getUsedVariant(
    eventsBasedObject,
    vn.asCustomObjectConfiguration(object.getConfiguration()),
  );
  // With two axes, the depth and the Z values end up null, as for other 2D objects.
  const axes = (['X', 'Y', 'Z'] as const).slice(0, eventsBasedObject.isRenderedIn3D() ? 3 : 2);
  // The origin is measured from the minimum corner: an area from -10 to 90 gives a size of 100 and
  // an origin of 10. `|| 0` turns the -0 of an area that starts at 0 into a plain 0.
  return makeSizeInfo(
    axes.map((axis) => variant[`getAreaMax${axis}`]() - variant[`getAreaMin${axis}`]()),
    axes.map((axis) => -variant[`getAreaMin${axis}`]() || 0),
  );
}

/** False for a 3D model that has no file or can't be read: its size is then only a guess. */
export const isObjectSizeMeasurable = async (object: vnObject, project: Project): Promise<boolean> =>
  object.getType() !== model3DType ||
  (!isModelWithoutResource(object) && (await measureModel3DObject(object, project)).isExact);

/**
 * Loads the image or the model that the size depends on. Null when nothing is known; the width and the height are null
 * for objects that have no size of their own.
 */
export async function getObjectSizeInfo(
  object: vnObject,
  project: Project,
  knownImageSize?: ImageSize | null,
): Promise<ObjectSizeInfo | null> {
  switch (object.getType()) {
    case 'Sprite':
      return getSpriteSize(object, project, knownImageSize);
    case 'TiledSpriteObject::TiledSprite': {
      const configuration = vn.asTiledSpriteConfiguration(object.getConfiguration());
      return makeSizeInfo([configuration.getWidth(), configuration.getHeight()]);
    }
    case 'PanelSpriteObject::PanelSprite': {
      const configuration = vn.asPanelSpriteConfiguration(object.getConfiguration());
      return makeSizeInfo([configuration.getWidth(), configuration.getHeight()]);
    }
    case 'TextObject::Text':
      // An empty size leaves the width, the height and the center null, while the origin is still
      // known to be the minimum corner.
      return makeSizeInfo([], [0, 0]);
    case 'TextInput::TextInputObject':
      return makeSizeInfo([300, 30]);
    case 'Lighting::LightObject': {
      // A light's origin is its middle: a radius of 50 gives a square of 100 with the origin at
      // 50, 50.
      const [radius = 0] = readNumbers(object, 'radius');
      return makeSizeInfo([2 * radius, 2 * radius], [radius, radius]);
    }
    case 'Scene3D::Cube3DObject':
      return makeSizeInfo(readNumbers(object, 'width', 'height', 'depth'));
    case model3DType: {
      if (isModelWithoutResource(object)) return null;
      // The size may be a guess, and `isExact` is dropped here. Callers that need to know ask
      // `isObjectSizeMeasurable`.
      const { size, origin, center } = await measureModel3DObject(object, project);
      return makeSizeInfo(size, origin, center);
    }
    default:
      // Gives null for a type that isn't a custom object of the project either.
      return getCustomObjectSize(object, project);
  }
}
