import type { InstanceRenderer } from '@editor/rendering/InstanceRenderer';
import type { Graphics } from 'pixi.js';

/** The rectangle of a 3D object on the 2D canvas, around its center: faint under the object itself, or in its place. */
export class FlatShape {
  /** What the rectangle was drawn from. */
  private bounds = '';

  constructor(
    private readonly look: 'footprint' | 'box' | 'model',
    readonly view: Graphics,
  ) {}

  update(renderer: InstanceRenderer): void {
    const { view, look } = this;
    const left = -renderer.getCenterX();
    const top = -renderer.getCenterY();
    const right = left + renderer.getWidth();
    const bottom = top + renderer.getHeight();
    const bounds = `${left} ${top} ${right} ${bottom}`;
    if (bounds === this.bounds) return;
    this.bounds = bounds;

    view.clear().rect(left, top, right - left, bottom - top);
    if (look === 'footprint') {
      view.fill({ color: 0x999999, alpha: 0.2 });
      return;
    }
    const line = { width: 1, color: 0xffd900 };
    view.fill(0x0033ff).stroke(line);
    if (look === 'model')
      view.moveTo(left, top).lineTo(right, bottom).moveTo(right, top).lineTo(left, bottom).stroke(line);
  }
}
