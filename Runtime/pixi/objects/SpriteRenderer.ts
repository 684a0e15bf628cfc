import type { SpriteRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';
import { SpriteView } from './SpriteView';

export class SpriteRenderer extends PixiObjectRenderer<SpriteRuntimeObject, SpriteView> {
  constructor(object: SpriteRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new SpriteView());
  }

  protected updateView(): void {
    const { object, view } = this;
    const frame = object.getFrame();
    if (!frame) {
      view.visible = false;
      return;
    }
    const texture = this.surroundings.gameRenderer.images.get(frame.image);
    if (view.texture !== texture) view.texture = texture;
    if (frame.center) view.anchor.set(frame.center.x / texture.width, frame.center.y / texture.height);
    else view.anchor.set(0.5);
    const scaleX = object.getImageScaleX();
    const scaleY = object.getImageScaleY();
    view.scale.set(object.isXFlipped ? -scaleX : scaleX, object.isYFlipped ? -scaleY : scaleY);
    view.tint = object.tint;
  }
}
