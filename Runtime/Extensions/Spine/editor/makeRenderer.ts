/*
 * Draws Spine objects in the scene editor, with a placeholder as long as there is no skeleton to
 * show. Each update first checks whether the resource has new skeleton data, then poses the
 * skeleton if its animation or skin changed, and last places and scales the view. Creating a
 * skeleton takes time, so it arrives in a later step that triggers an update of its own. The box
 * of what is shown links these steps: the scale, default size and origin are all worked out from
 * it.
 */
import type { SpineObjectConfiguration } from '@core/library';
import type { SkeletonData, Spine } from '@esotericsoftware/spine-pixi-v8';
import { Container, Sprite } from 'pixi.js';
import type { ObjectsRenderingService } from '../../JsExtension';
import { getInitialAnimationIndex, measureSkeleton, placeholderBox, trySkin } from '../internal/poses';

export const icon = 'JsPlatform/Extensions/spine.svg';

export function makeRenderer({ RenderedInstance }: ObjectsRenderingService) {
  /** The skeleton in the first pose of the instance's animation. */
  return class RenderedSpineObjectInstance extends RenderedInstance<SpineObjectConfiguration> {
    private readonly view = this.setCanvasObject(new Container());
    private readonly placeholder = this.view.addChild(
      new Sprite({
        texture: this._canvasResourcesLoader.getInvalidCanvasTexture(),
        ...placeholderBox,
        visible: false,
      }),
    );
    private spine: Spine | null = null;
    /**
     * Unscaled, and measured from the skeleton's origin. Its width and height stay above zero, so
     * dividing by them is possible.
     */
    private box = placeholderBox;
    /** What the skeleton was last asked for, and how it was last posed. */
    private skeletonData: SkeletonData | null | undefined;
    /**
     * Empty means not posed yet; a real key is a JSON array and so is never empty.
     */
    private poseKey = '';

    static getThumbnail(): string {
      return icon;
    }

    override update(): void {
      this.followResource();
      this.pose();
      // The scale is the wanted size over the box: a placeholder 256 wide in an instance 128 wide
      // is drawn at 0.5.
      this.placeAtCenter(this.view, this.getWidth() / this.box.width, this.getHeight() / this.box.height);
    }

    private followResource(): void {
      const name = this._associatedObjectConfiguration.getSpineResourceName();
      const skeletonData = this._canvasResourcesLoader.getLoadedSpineData(this._project, name);
      // Undefined leaves the view as it is, whereas null brings up the placeholder.
      if (skeletonData === undefined || skeletonData === this.skeletonData) return;
      // Noted before the skeleton is created, so that updates in the meantime don't create it
      // again.
      this.skeletonData = skeletonData;
      if (!skeletonData) this.show(null);
      else
        void this._canvasResourcesLoader.createSpine(this._project, name).then((spine) => {
          // The instance may be gone, or the resource may have changed, by the time the skeleton
          // is ready. It is then destroyed here, since nothing else holds it.
          if (this._wasDestroyed || skeletonData !== this.skeletonData) return spine?.destroy();
          this.show(spine);
          this.update();
          this.notifyChanged();
        });
    }
    private show(spine: Spine | null): void {
      this.spine?.destroy();
      this.spine = spine && this.view.addChild(spine);
      this.placeholder.visible = !spine;
      this.box = placeholderBox;
      // A new skeleton has to be posed even if the animation and skin are the same as before.
      this.poseKey = '';
    }

    private pose(): void {
      const { spine, _associatedObjectConfiguration: configuration } = this;
      if (!spine) return;
      const index = getInitialAnimationIndex(
        this._instance.getRawDoubleProperty('animation'),
        configuration.getAnimationsCount(),
      );
      const source = configuration.hasNoAnimations() ? '' : configuration.getAnimation(index).getSource();
      const skinName = configuration.getSkinName();
      const poseKey = JSON.stringify([source, skinName]);
      // Going on with an unchanged key would reset and measure the skeleton at every update.
      if (poseKey === this.poseKey) return;
      this.poseKey = poseKey;

      spine.state.clearTracks();
      // Clears what the previous animation did to the bones, which the next one may not touch.
      spine.skeleton.setToSetupPose();
      if (!trySkin(spine, skinName))
        console.warn(`Unable to set skin "${skinName}": the skeleton has no such skin.`);
      // Spine throws when asked for an animation it doesn't have, so an unknown name leaves the
      // setup pose.
      if (source && spine.skeleton.data.findAnimation(source)) spine.state.setAnimation(0, source);
      // Applies the first frame without moving time on; the box must be measured after it.
      spine.update(0);
      this.box = measureSkeleton(spine);
    }

    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.view.destroy({ children: true });
    }

    /**
     * The placeholder ignores the configured scale, and a scale of 0 counts as 1, so the default
     * size never collapses to nothing.
     */
    private getScale(): number {
      return (this.spine && this._associatedObjectConfiguration.getScale()) || 1;
    }
    override getDefaultWidth(): number {
      return this.box.width * this.getScale();
    }
    override getDefaultHeight(): number {
      return this.box.height * this.getScale();
    }
    override getOriginX(): number {
      // For the placeholder this is 128 / 256, so an instance 100 wide has its origin at 50.
      return (-this.box.x / this.box.width) * this.getWidth();
    }
    override getOriginY(): number {
      return (-this.box.y / this.box.height) * this.getHeight();
    }
    /**
     * The centre is the skeleton's origin, which need not be the middle of its box.
     */
    override getCenterX(): number {
      return this.getOriginX();
    }
    override getCenterY(): number {
      return this.getOriginY();
    }
  };
}
