/*
 * Finds the URL of the picture that stands for an object. Built-in types have a function each in a
 * table, which gives the object's first image, its texture or a fixed icon. A custom object shows
 * its own animation or else the first child with a real picture. `objectIcons.unknown` is both the
 * last resort and the sign that nothing was found, so the search through the children compares
 * against it.
 */
import type {
  CustomObjectConfiguration,
  ObjectConfiguration,
  PanelSpriteObject,
  Project,
  SpriteAnimationList,
  SpriteObject,
  TiledSpriteObject,
} from '@core/library';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { getChildObjectConfigurationForVariant, getVariantOfConfiguration } from '../customObjectVariants';

export const objectIcons = {
  unknown: 'res/unknown32.png',
  text: 'CppPlatform/Extensions/texticon24.png',
  shapePainter: 'CppPlatform/Extensions/primitivedrawingicon.png',
  textEntry: 'CppPlatform/Extensions/textentry.png',
  particleEmitter: 'CppPlatform/Extensions/particleSystemicon.png',
};

const getImageUrl = (project: Project, imageName = ''): string =>
  project.getResourcesManager().hasResource(imageName)
    ? ResourcesLoader.getResourceFullUrl(project, imageName, {})
    : objectIcons.unknown;

/**
 * Any of these lists may be empty, which leaves the image name undefined.
 */
const getFirstImageUrl = (project: Project, { animations }: SpriteAnimationList): string =>
  getImageUrl(project, animations[0]?.directions[0]?.sprites[0]?.image);

const getTextureUrl = (project: Project, object: TiledSpriteObject | PanelSpriteObject): string =>
  getImageUrl(project, object.getTexture());

/** For the object types that the core library provides. */
export const builtInThumbnails = {
  Sprite: (project: Project, object: SpriteObject) => getFirstImageUrl(project, object.getAnimations()),
  'TiledSpriteObject::TiledSprite': getTextureUrl,
  'PanelSpriteObject::PanelSprite': getTextureUrl,
  'TextObject::Text': () => objectIcons.text,
  'PrimitiveDrawing::Drawer': () => objectIcons.shapePainter,
  'TextEntryObject::TextEntry': () => objectIcons.textEntry,
  'ParticleSystem::ParticleEmitter': () => objectIcons.particleEmitter,
} satisfies Record<string, (project: Project, configuration: never) => string>;

export type BuiltInType = keyof typeof builtInThumbnails;

/**
 * `hasOwn` rather than `in`, which would also accept inherited names such as "toString".
 */
export const isBuiltInType = (type: string): type is BuiltInType => Object.hasOwn(builtInThumbnails, type);

/** The children whose picture says something about a custom object. */
const pictureTypes = new Set([
  'Sprite',
  'TiledSpriteObject::TiledSprite',
  'PanelSpriteObject::PanelSprite',
  'Scene3D::Cube3DObject',
]);

/**
 * `getThumbnail` must handle every type in `pictureTypes`, including the 3D box, which
 * `builtInThumbnails` lacks. Custom objects among the children are skipped, so this doesn't
 * recurse into them.
 */
export function getCustomObjectThumbnail(
  project: Project,
  configuration: CustomObjectConfiguration,
  getThumbnail: (project: Project, child: ObjectConfiguration) => string,
): string {
  const definition = project.findEventsBasedObject(configuration.getType());
  if (!definition) return objectIcons.unknown;
  // Final even when the animation has no image: the children aren't tried then.
  if (definition.isAnimatable()) return getFirstImageUrl(project, configuration.getAnimations());
  const variant = getVariantOfConfiguration(definition, configuration);
  for (const { name } of variant.getObjects().objects) {
    const child = getChildObjectConfigurationForVariant(name, definition, configuration, variant);
    const thumbnail = child && pictureTypes.has(child.getType()) && getThumbnail(project, child);
    // With a text, a sprite without images and a panel as children, in this order, the panel's
    // texture is returned.
    if (thumbnail && thumbnail !== objectIcons.unknown) return thumbnail;
  }
  return objectIcons.unknown;
}
