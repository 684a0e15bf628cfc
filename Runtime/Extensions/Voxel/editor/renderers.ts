/*
 * Two factories return the classes that draw a voxel world in the editor, bound to the rendering
 * service they receive: a rectangle with grid lines for the 2D view and a three-coloured box for
 * the 3D view. Both classes create their graphics once, as fields, and update only restates shape,
 * size and position from the instance, so it can run repeatedly without piling anything up.
 * Default sizes come from getDefaultSize in both, which keeps the two views in agreement.
 */
import type { ObjectJsImplementation } from '@core/library';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import type { ObjectsRenderingService } from '../../JsExtension';
import { getDefaultSize } from '../internal/properties';
import { icon } from './instructions';

/* The 2D scene editor doesn't generate the world: it shows a marker of the size of one chunk. */

const lineColor = 0x2e5e34;

export const makeFlatRenderer = (service: ObjectsRenderingService) =>
  class RenderedVoxelWorldInstance extends makeContentRenderer(service, icon, {}) {
    private readonly view = this.setCanvasObject(new service.CANVAS.Graphics());

    override update(): void {
      const { view } = this;
      const [width, height] = [this.getWidth(), this.getHeight()];
      view
        .clear()
        .rect(0, 0, width, height)
        .fill({ color: 0x5fa35a, alpha: 0.85 })
        .stroke({ width: 2, color: lineColor });
      // The lines cut the rectangle into 4 by 4 cells: at a width of 800 they stand at 200, 400
      // and 600. They come after the first stroke, so that one draws just the outline and the
      // fainter stroke below just these lines.
      for (const part of [0.25, 0.5, 0.75]) {
        view.moveTo(width * part, 0).lineTo(width * part, height);
        view.moveTo(0, height * part).lineTo(width, height * part);
      }
      view.stroke({ width: 1, color: lineColor, alpha: 0.35 });
      view.position.set(this._instance.getX(), this._instance.getY());
    }

    override getDefaultWidth(): number {
      return getDefaultSize(this.getContent()).width;
    }
    override getDefaultHeight(): number {
      return getDefaultSize(this.getContent()).height;
    }
    override getDefaultDepth(): number {
      return getDefaultSize(this.getContent()).depth;
    }
  };

export const makeSlabRenderer = ({ Rendered3DInstance, CANVAS, CANVAS3D }: ObjectsRenderingService) =>
  class RenderedVoxelWorld3DInstance extends Rendered3DInstance<ObjectJsImplementation> {
    /** Stays empty: every renderer has a 2D view. */
    private readonly view = this.setCanvasObject(new CANVAS.Graphics());
    /** Sides, top and bottom. */
    private readonly materials = [0x7a5236, 0x67a856, 0x5c5f68].map(
      (color) => new CANVAS3D.MeshBasicMaterial({ color }),
    );
    /**
     * The box has edges of length 1 around its own centre, so update can size it by scale alone.
     * BoxGeometry orders its faces +x, -x, +y, -y, +z, -z: hence four times the side colour, then
     * top, then bottom.
     */
    private readonly slab = this.setCanvas3DObject(
      new CANVAS3D.Mesh(
        new CANVAS3D.BoxGeometry(),
        [0, 0, 0, 0, 1, 2].map((index) => this.materials[index]!),
      ),
    );

    override update(): void {
      const instance = this._instance;
      const [width, height, depth] = [this.getWidth(), this.getHeight(), this.getDepth()];
      // A mesh is placed by its centre, so half of the size is added on x and y. On z it is
      // subtracted: at z 0 with a depth of 64, the slab fills -64 to 0.
      this.slab.position.set(
        instance.getX() + width / 2,
        instance.getY() + height / 2,
        instance.getZ() - depth / 2,
      );
      this.slab.scale.set(width, height, depth);
    }
    /**
     * Three.js keeps GPU resources until dispose is called. Geometry and materials belong to this
     * instance alone, so no other slab loses its own.
     */
    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.view.destroy();
      this.slab.geometry.dispose();
      for (const material of this.materials) material.dispose();
    }

    /** Its top is at the water level. */
    override getOriginZ(): number {
      return this.getDepth();
    }
    override getDefaultWidth(): number {
      return getDefaultSize(this._associatedObjectConfiguration.content).width;
    }
    override getDefaultHeight(): number {
      return getDefaultSize(this._associatedObjectConfiguration.content).height;
    }
    override getDefaultDepth(): number {
      return getDefaultSize(this._associatedObjectConfiguration.content).depth;
    }
  };
