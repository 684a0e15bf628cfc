import {
  ConfiguredBehavior,
  registerBehavior,
  TiledSpriteRuntimeObject,
  toRadians,
  wrap,
} from '@runtime/engine';
import { parallaxProperties } from './internal/properties';

class ParallaxBehavior extends ConfiguredBehavior(
  parallaxProperties,
  'imageScale',
  'depthX',
  'depthY',
  'autoScrollX',
  'autoScrollY',
) {
  /** Where the object is seen from the default camera. Null until its first frame, since events place new objects. */
  private base: { x: number; y: number } | null = null;
  private scrollX = 0;
  private scrollY = 0;

  override doStepPostEvents(): void {
    const seconds = this.owner.getElapsedTime() / 1000;
    this.scrollX += this.properties.autoScrollX * seconds;
    this.scrollY += this.properties.autoScrollY * seconds;
    // A behavior that steps later may still move the camera.
    this.getScene().runAtEndOfStep(() => this.place());
  }

  private place(): void {
    const { owner, properties } = this;
    this.base ??= { x: owner.getX(), y: owner.getY() };
    const layer = owner.getRuntimeLayer();
    layer.followBaseLayer();
    const game = owner.getGame();
    const [cameraX, cameraY] = [layer.getCameraX(), layer.getCameraY()];
    // A background can have a layer of its own, whose camera stands still: then it follows the one of the base layer.
    const level = layer.wasCameraMoved ? layer : this.getScene().getLayer('');
    const [passedX, passedY] = [
      (level.getCameraX() - game.getOriginalWidth() / 2) * properties.depthX,
      (level.getCameraY() - game.getOriginalHeight() / 2) * properties.depthY,
    ];
    const x = this.base.x + this.scrollX + cameraX - game.getOriginalWidth() / 2 - passedX;
    const y = this.base.y + this.scrollY + cameraY - game.getOriginalHeight() / 2 - passedY;

    // What a turned camera sees fits into this, with room for a shake.
    const angle = toRadians(layer.getCameraRotation());
    const [cos, sin] = [Math.abs(Math.cos(angle)), Math.abs(Math.sin(angle))];
    const margin = 128 / layer.getCameraZoom();
    const width = layer.getCameraWidth() * cos + layer.getCameraHeight() * sin + margin;
    const height = layer.getCameraWidth() * sin + layer.getCameraHeight() * cos + margin;
    const [left, top] = [cameraX - width / 2, cameraY - height / 2];

    const tiled = owner instanceof TiledSpriteRuntimeObject ? owner : null;
    tiled?.setImageScale(properties.imageScale);
    if (tiled && properties.repeatX) {
      tiled.setWidth(width);
      tiled.setX(left);
      tiled.setXOffset(left - x);
    } else {
      const wraps = properties.wrap && properties.autoScrollX !== 0;
      owner.setX(
        wraps ? wrapAround(x, left - owner.getWidth() + owner.getOriginX(), width + owner.getWidth()) : x,
      );
    }
    if (tiled && properties.repeatY) {
      tiled.setHeight(height);
      tiled.setY(top);
      tiled.setYOffset(top - y);
    } else {
      const wraps = properties.wrap && properties.autoScrollY !== 0;
      owner.setY(
        wraps ? wrapAround(y, top - owner.getHeight() + owner.getOriginY(), height + owner.getHeight()) : y,
      );
    }
  }

  setDepth(depthX: number, depthY: number): void {
    this.properties.depthX = depthX;
    this.properties.depthY = depthY;
  }
  setAutoScroll(autoScrollX: number, autoScrollY: number): void {
    this.properties.autoScrollX = autoScrollX;
    this.properties.autoScrollY = autoScrollY;
  }
  setImageScale(scale: number): void {
    this.properties.imageScale = scale;
  }
  setBasePosition(x: number, y: number): void {
    this.base = { x, y };
    this.scrollX = 0;
    this.scrollY = 0;
  }
  getDepthX(): number {
    return this.properties.depthX;
  }
  getDepthY(): number {
    return this.properties.depthY;
  }
  getAutoScrollX(): number {
    return this.properties.autoScrollX;
  }
  getAutoScrollY(): number {
    return this.properties.autoScrollY;
  }
}

const wrapAround = (value: number, start: number, length: number): number =>
  start + wrap(value - start, length);

registerBehavior('Parallax::Parallax', ParallaxBehavior);
