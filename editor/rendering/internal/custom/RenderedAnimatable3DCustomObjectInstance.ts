import type { CustomObjectConfiguration } from '@core/library';
import { Sprite, Texture } from 'pixi.js';
import { Float32BufferAttribute, Group, type Material, Mesh, PlaneGeometry } from 'three';
import { Rendered3DInstance } from '../../Rendered3DInstance';
import { InstanceImage } from '../InstanceImage';

/** Upside down, as scenes have Y going down. Materials multiply their image by the vertex colors. */
const planeGeometry = new PlaneGeometry(1, -1).setAttribute(
  'color',
  new Float32BufferAttribute(new Array(12).fill(1), 3),
);

/** For 3D custom objects that have animations and no children: their image on a plane, and a grey box in 2D. */
export class RenderedAnimatable3DCustomObjectInstance extends Rendered3DInstance<CustomObjectConfiguration> {
  private readonly footprint = this.setCanvasObject(new Sprite({ texture: Texture.WHITE, tint: 0x999999 }));
  private readonly plane = new Mesh<PlaneGeometry, Material | Material[]>(planeGeometry, []);
  private readonly group = this.setCanvas3DObject(new Group().add(this.plane));
  private readonly image = this.updateImage(new InstanceImage());

  private updateImage(image: InstanceImage): InstanceImage {
    return image.update(this._project, this._associatedObjectConfiguration.getAnimations(), this._instance);
  }

  override update(): void {
    const { footprint, plane, group } = this;
    const { name, texture, centerX, centerY, hasDirections } = this.updateImage(this.image);
    const width = this.getWidth();
    const height = this.getHeight();

    footprint.anchor.set(centerX / texture.width, centerY / texture.height);
    this.placeAtCenter(footprint, width / footprint.texture.width, height / footprint.texture.height);
    footprint.alpha = 0.2;
    if (hasDirections) footprint.rotation = 0;

    if (!this._canvas3DGroup) return;
    plane.material = this._canvasResourcesLoader.getLoaded3DMaterial(this._project, name, {
      useTransparentTexture: true,
      forceBasicMaterial: true,
    });
    plane.position.set(0.5 - centerX / texture.width, 0.5 - centerY / texture.height, 0);
    this.place3DAtCenter(group);
    group.scale.set(...this.get3DScale(width, height, 1));
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.footprint.destroy();
  }

  override getOriginX(): number {
    return (this.image.originX / this.getDefaultWidth()) * this.getWidth();
  }
  override getOriginY(): number {
    return (this.image.originY / this.getDefaultHeight()) * this.getHeight();
  }
  override getCenterX(): number {
    return (this.image.centerX / this.getDefaultWidth()) * this.getWidth();
  }
  override getCenterY(): number {
    return (this.image.centerY / this.getDefaultHeight()) * this.getHeight();
  }
  override getCenterZ(): number {
    return 0;
  }
  override getDefaultWidth(): number {
    return this.image.texture.width;
  }
  override getDefaultHeight(): number {
    return this.image.texture.height;
  }
  override getDefaultDepth(): number {
    return 0;
  }
}
