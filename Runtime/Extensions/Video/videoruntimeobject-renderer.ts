import { PixiObjectRenderer, registerObjectRenderer, type Surroundings } from '@runtime/pixi';
import { ImageSource, Sprite, Texture } from 'pixi.js';
import type { VideoRuntimeObject } from './videoruntimeobject';

class VideoRenderer extends PixiObjectRenderer<VideoRuntimeObject, Sprite> {
  /** Made when the first frame of a video is there. */
  private frames: Texture | null = null;
  private video = this.object.video;
  private shownTime = -1;
  private frameCallback = 0;

  constructor(object: VideoRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Sprite({ anchor: 0.5 }));
    this.view.onRender = () => this.showCurrentFrame();
    this.followFrames();
    this.canvas.addEventListener('webglcontextrestored', this.decodeAgain);
  }
  private get canvas(): HTMLCanvasElement {
    return this.surroundings.gameRenderer.renderer.canvas;
  }
  /** The frame of a paused video was lost with the graphics. */
  private readonly decodeAgain = (): void => {
    const { element } = this.object;
    if (element.paused) element.currentTime += 0;
  };
  /** A frame can arrive after the element has reported its time, or the end of a seek. */
  private followFrames(): void {
    this.frameCallback = this.object.element.requestVideoFrameCallback?.(() => {
      this.shownTime = -1;
      this.followFrames();
    });
  }

  protected updateView(): void {
    const { object, view } = this;
    // Not destroyed: PixiJS may still bind them, with the other textures of their batch.
    if (object.video !== this.video) this.frames = null;
    this.video = object.video;
    view.texture = object.video
      ? (this.frames ?? Texture.EMPTY)
      : this.surroundings.gameRenderer.images.get('');
    view.setSize(object.getWidth(), object.getHeight());
  }
  private showCurrentFrame(): void {
    const { element } = this.object;
    const hasFrame =
      element.readyState >= element.HAVE_CURRENT_DATA && element.videoWidth > 0 && !element.seeking;
    if (!hasFrame || !this.view.visible) return;
    if (!this.frames) {
      this.frames = new Texture({ source: new ImageSource({ resource: element }) });
      this.updateView();
    } else if (element.currentTime !== this.shownTime) this.frames.source.update();
    this.shownTime = element.currentTime;
  }

  override destroy(): void {
    super.destroy();
    this.canvas.removeEventListener('webglcontextrestored', this.decodeAgain);
    this.object.element.cancelVideoFrameCallback?.(this.frameCallback);
    this.frames?.destroy(true);
  }
}

registerObjectRenderer<VideoRuntimeObject>('Video::VideoObject', (...made) => new VideoRenderer(...made));
