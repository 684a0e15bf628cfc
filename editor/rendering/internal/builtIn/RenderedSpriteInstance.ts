import type { SpriteObject } from '@core/library';
import { Sprite } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';
import { InstanceImage } from '../InstanceImage';

export class RenderedSpriteInstance extends RenderedInstance<SpriteObject> {
  private readonly sprite = this.setCanvasObject(new Sprite());
  private readonly image = this.updateImage(new InstanceImage());

  private updateImage(image: InstanceImage): InstanceImage {
    return image.update(this._project, this._associatedObjectConfiguration.getAnimations(), this._instance);
  }

  override update(): void {
    const { sprite } = this;
    const { texture, centerX, centerY, hasDirections } = this.updateImage(this.image);
    sprite.texture = texture;
    sprite.anchor.set(centerX / texture.width, centerY / texture.height);
    this.placeAtCenter(sprite, this.getScaleX(), this.getScaleY());
    if (hasDirections) sprite.rotation = 0;
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.sprite.destroy();
  }

  private getScaleX(): number {
    return Math.abs(this.getWidth() / this.image.texture.width);
  }
  private getScaleY(): number {
    return Math.abs(this.getHeight() / this.image.texture.height);
  }
  override getOriginX(): number {
    return this.image.originX * this.getScaleX();
  }
  override getOriginY(): number {
    return this.image.originY * this.getScaleY();
  }
  override getCenterX(): number {
    return this.image.centerX * this.getScaleX();
  }
  override getCenterY(): number {
    return this.image.centerY * this.getScaleY();
  }
  override getDefaultWidth(): number {
    return this.image.texture.width * this._associatedObjectConfiguration.getPreScale();
  }
  override getDefaultHeight(): number {
    return this.image.texture.height * this._associatedObjectConfiguration.getPreScale();
  }
}
