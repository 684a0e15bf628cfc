import type { InitialInstance, Project, SpriteAnimationList } from '@core/library';
import type { Texture } from 'pixi.js';
import { CanvasResourcesLoader } from '../CanvasResourcesLoader';

/** The image that an instance of an animated object starts with. Points are in pixels of the image. */
export class InstanceImage {
  name = '';
  texture: Texture = CanvasResourcesLoader.getInvalidCanvasTexture();
  /** The animation has an image for each direction, so the image itself isn't turned. */
  hasDirections = false;
  originX = 0;
  originY = 0;
  centerX = 0;
  centerY = 0;

  update(project: Project, { animations }: SpriteAnimationList, instance: InitialInstance): this {
    const animation = animations[instance.getRawDoubleProperty('animation')] ?? animations[0];
    const hasDirections = !!animation?.hasMultipleDirections;
    const directionIndex = hasDirections ? getDirectionIndex(instance.getAngle()) : 0;
    const sprite = (animation?.directions[directionIndex] ?? animation?.directions[0])?.sprites[0];
    const center = sprite?.hasDefaultCenter ? undefined : sprite?.center;
    this.name = sprite?.image ?? '';
    this.texture = CanvasResourcesLoader.getCanvasTexture(project, this.name);
    this.hasDirections = hasDirections && !!sprite;
    this.originX = sprite?.origin.x ?? 0;
    this.originY = sprite?.origin.y ?? 0;
    this.centerX = center?.x ?? this.texture.width / 2;
    this.centerY = center?.y ?? this.texture.height / 2;
    return this;
  }
}

/** One of eight, 45 degrees apart. */
const getDirectionIndex = (angle: number): number =>
  Math.round((((Math.floor(angle) % 360) + 360) % 360) / 45) % 8;
