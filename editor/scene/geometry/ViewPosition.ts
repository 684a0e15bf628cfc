import type { Point } from '@editor/geometry/Point';
import { Rectangle } from '@editor/geometry/Rectangle';
import { Signal } from '@foundation/Signal';
import { clampZoom } from '@foundation/zoom';

/** In scene units. The compiler refuses it where canvas pixels are expected, and the other way round. */
export type ScenePoint = Point & { readonly space?: 'scene' };
/** In CSS pixels from the top left corner of the canvas. */
export type CanvasPoint = Point & { readonly space?: 'canvas' };

/** Which part of the scene the canvas shows: the point at its centre, and the zoom. */
export class ViewPosition {
  readonly changed = new Signal();
  #center: ScenePoint;
  #zoom: number;
  #width = 1;
  #height = 1;

  constructor(center: ScenePoint, zoom: number) {
    this.#center = center;
    this.#zoom = clampZoom(zoom);
  }

  getCenter(): ScenePoint {
    return this.#center;
  }
  /** Canvas pixels for one scene unit. */
  getZoomFactor(): number {
    return this.#zoom;
  }
  getWidth(): number {
    return this.#width;
  }
  getHeight(): number {
    return this.#height;
  }

  toSceneCoordinates({ x, y }: CanvasPoint): ScenePoint {
    return {
      x: (x - this.#width / 2) / this.#zoom + this.#center.x,
      y: (y - this.#height / 2) / this.#zoom + this.#center.y,
    };
  }
  toCanvasCoordinates({ x, y }: ScenePoint): CanvasPoint {
    return {
      x: (x - this.#center.x) * this.#zoom + this.#width / 2,
      y: (y - this.#center.y) * this.#zoom + this.#height / 2,
    };
  }
  toCanvasRectangle({ left, top, right, bottom }: Rectangle): Rectangle {
    return Rectangle.between(
      this.toCanvasCoordinates({ x: left, y: top }),
      this.toCanvasCoordinates({ x: right, y: bottom }),
    );
  }
  toSceneScale(length: number): number {
    return length / this.#zoom;
  }

  /** The part of the scene on the canvas, with a margin in pixels. */
  getVisibleArea(margin = 0): Rectangle {
    return Rectangle.between(
      this.toSceneCoordinates({ x: -margin, y: -margin }),
      this.toSceneCoordinates({ x: this.#width + margin, y: this.#height + margin }),
    );
  }

  resize(width: number, height: number): void {
    this.#width = width || 1;
    this.#height = height || 1;
    this.changed.emit();
  }

  scrollTo(center: ScenePoint): void {
    this.#set(center, this.#zoom);
  }
  /** In scene units. */
  scrollBy(deltaX: number, deltaY: number): void {
    this.scrollTo({ x: this.#center.x + deltaX, y: this.#center.y + deltaY });
  }
  setZoomFactor(zoom: number): void {
    this.#set(this.#center, clampZoom(zoom));
  }

  /** Scrolls so that a point of the scene lies at a pixel of the canvas, at the given zoom. */
  pin(scenePoint: ScenePoint, canvasPoint: CanvasPoint, zoomFactor = this.#zoom): void {
    const zoom = clampZoom(zoomFactor);
    const x = scenePoint.x - (canvasPoint.x - this.#width / 2) / zoom;
    const y = scenePoint.y - (canvasPoint.y - this.#height / 2) / zoom;
    this.#set({ x, y }, zoom);
  }

  /** What lies under the point stays there. */
  zoomAround(point: CanvasPoint, factor: number): void {
    this.pin(this.toSceneCoordinates(point), point, this.#zoom * factor);
  }

  /** The box then fills 95% of the canvas along its tighter axis. */
  fitToRectangle(box: Rectangle): void {
    this.#set(
      box.center(),
      clampZoom(0.95 * Math.min(this.#width / box.width(), this.#height / box.height())),
    );
  }

  #set(center: ScenePoint, zoom: number): void {
    this.#center = center;
    this.#zoom = zoom;
    this.changed.emit();
  }
}
