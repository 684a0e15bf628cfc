import { PixiObjectRenderer, registerObjectRenderer } from '@runtime/pixi';
import { Container, Sprite } from 'pixi.js';
import { placeholderBox } from './internal/poses';
import { spineRuntime } from './spine-runtime/spine-runtime';
import type { SpineRuntimeObject } from './spineruntimeobject';

class SpineRenderer extends PixiObjectRenderer<SpineRuntimeObject, Container> {
  protected updateView(): void {
    const { object, view } = this;
    const [shown] = view.children;
    if (!shown || (object.spine ? shown !== object.spine : !(shown instanceof Sprite))) {
      shown?.destroy();
      view.addChild(
        object.spine ??
          new Sprite({ texture: this.surroundings.gameRenderer.images.get(''), ...placeholderBox }),
      );
    }
    object.playChosenAnimation();
    view.scale.set(...object.getSkeletonScale());
  }
}

registerObjectRenderer<SpineRuntimeObject>('SpineObject::SpineObject', (object, surroundings) => {
  // A renderer only has the pipes that were known when it was created, and a hot reload can bring this script later.
  const { renderer } = surroundings.gameRenderer;
  (renderer.renderPipes as { spine?: unknown }).spine ??= new spineRuntime.SpinePipe(renderer);
  return new SpineRenderer(object, surroundings, new Container());
});
