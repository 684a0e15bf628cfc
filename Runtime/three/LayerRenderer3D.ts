import { Container } from 'pixi.js';
import { Group, OrthographicCamera, PerspectiveCamera, Raycaster, Scene, Vector2, Vector3 } from 'three';
import { type Layer, toRadians } from '../engine';
import { type FlatView, LayerRenderer } from '../pixi';
import { FlatPicture } from './FlatPicture';
import { getGroundView } from './groundView';
import { LayerEffects3D } from './LayerEffects3D';
import { LayerPicture } from './LayerPicture';
import type { ThreeGameRenderer } from './ThreeGameRenderer';

/**
 * A layer that can be seen in 3D: X goes right, Y down and Z toward the viewer. The 2D objects are at Z 0, where they
 * look exactly as in a 2D layer as long as the camera isn't tilted.
 */
export class LayerRenderer3D extends LayerRenderer {
  readonly scene = new Scene();
  /** Holds the meshes of the objects. */
  readonly objects = new Group();
  camera: PerspectiveCamera | OrthographicCamera = new PerspectiveCamera();
  private readonly effects: LayerEffects3D;
  private flat: FlatPicture | null = null;
  private picture: LayerPicture | null = null;
  /** What covers the screen, as weather does, isn't part of the ground. */
  private readonly behind = new Container({ sortableChildren: true });
  private readonly inFront = new Container({ sortableChildren: true });

  constructor(
    override readonly gameRenderer: ThreeGameRenderer,
    override readonly layer: Layer,
  ) {
    super(gameRenderer, layer);
    // The 3D renderer has Y going up.
    this.scene.scale.y = -1;
    this.scene.add(this.objects);
    this.effects = new LayerEffects3D(this, layer.effects);
  }

  /** Otherwise the layer is rendered in 2D, which is faster. */
  isIn3D(): boolean {
    const { renderingType = '', isLightingLayer } = this.layer.data;
    if (renderingType === '2d' || isLightingLayer) return false;
    return renderingType !== '' || this.objects.children.length > 0 || this.effects.isAnySeenAlone();
  }

  override update(): void {
    this.updateCamera();
    super.update();
  }
  override updateCamera(): void {
    this.effects.follow();
    if (this.isIn3D()) this.placeCamera();
    else this.layer.setProjection(null);
  }

  private placeCamera(): void {
    const { layer } = this;
    const { game } = this.gameRenderer;
    const { rotationX, rotationY, fieldOfView, nearPlane, farPlane } = layer.camera3D;
    const aspect = game.getResolutionWidth() / game.getResolutionHeight();
    if (layer.data.cameraType === 'orthographic') {
      if (!(this.camera instanceof OrthographicCamera)) this.camera = new OrthographicCamera();
      const { camera } = this;
      camera.right = layer.getCameraWidth() / 2;
      camera.left = -camera.right;
      camera.top = layer.getCameraHeight() / 2;
      camera.bottom = -camera.top;
    } else {
      if (!(this.camera instanceof PerspectiveCamera)) this.camera = new PerspectiveCamera();
      this.camera.fov = fieldOfView;
      this.camera.aspect = aspect;
    }
    const { camera } = this;
    // The planes count in units of the world scale, everything else in pixels.
    const worldScale = game.getSceneStack().getCurrentScene()?.getRenderer3DWorldScale() ?? 1;
    camera.near = nearPlane * worldScale;
    camera.far = farPlane * worldScale;
    camera.position.set(layer.getCameraX(), -layer.getCameraY(), layer.getCameraZ());
    camera.rotation.set(
      toRadians(rotationX),
      toRadians(rotationY),
      -toRadians(layer.getCameraRotation()),
      'ZYX',
    );
    camera.updateProjectionMatrix();
    camera.updateMatrixWorld();
    layer.setProjection(this.isTilted() ? this : null);
  }
  private isTilted(): boolean {
    const { rotationX, rotationY } = this.layer.camera3D;
    return rotationX !== 0 || rotationY !== 0 || this.layer.getCameraZ() <= 0;
  }

  /** The view from which to render the 2D objects, so that they cover all that the camera sees. */
  protected override getFlatView(): FlatView {
    const view = super.getFlatView();
    return (this.layer.projection && getGroundView(this)) ?? view;
  }

  protected override getScreenParent(zOrder: number): Container {
    if (!this.isIn3D()) return super.getScreenParent(zOrder);
    return zOrder < 1 ? this.behind : this.inFront;
  }

  /** Renders the layer over what the screen shows already. */
  draw(): void {
    this.drawOnScreen(this.behind);
    this.drawScene();
    this.drawOnScreen(this.inFront);
  }
  private drawOnScreen(container: Container): void {
    if (container.children.length > 0) this.gameRenderer.renderer.render({ container, clear: false });
  }
  private drawScene(): void {
    this.drawFlatObjects();
    this.effects.update();
    const passes = this.effects.getPasses();
    this.gameRenderer.drawInThree((three) => {
      if (passes.length === 0) {
        three.clearDepth();
        three.render(this.scene, this.camera);
        return;
      }
      const { game, isAntialiased } = this.gameRenderer;
      const size = { width: game.getResolutionWidth(), height: game.getResolutionHeight() };
      this.picture ??= new LayerPicture(isAntialiased);
      this.picture.draw(three, size, passes, () => three.render(this.scene, this.camera));
    });
  }
  private drawFlatObjects(): void {
    const isShown = this.layer.data.renderingType !== '3d' && this.container.children.length > 0;
    if (isShown && !this.flat) {
      this.flat = new FlatPicture(this.gameRenderer);
      this.scene.add(this.flat.mesh);
    }
    if (!this.flat) return;
    this.flat.mesh.visible = isShown;
    if (isShown) this.flat.draw(this.view, this.getFlatView(), this.layer.getCameraRotation());
  }

  // --- Points on the ground, seen through a tilted camera

  toLayer(x: number, y: number): { x: number; y: number } {
    const { game } = this.gameRenderer;
    const onScreen = new Vector2(
      (x / game.getResolutionWidth()) * 2 - 1,
      1 - (y / game.getResolutionHeight()) * 2,
    );
    const raycaster = new Raycaster();
    raycaster.setFromCamera(onScreen, this.camera);
    const { origin, direction } = raycaster.ray;
    const distance = -origin.z / direction.z;
    const { camera2DPlaneMaxDrawingDistance: furthest = 5000 } = this.layer.data;
    // Over the horizon there is no ground: a distant point is used instead.
    const reached = distance > 0 ? Math.min(distance, furthest) : furthest;
    return { x: origin.x + direction.x * reached, y: -(origin.y + direction.y * reached) };
  }
  toScreen(x: number, y: number): { x: number; y: number } {
    const { game } = this.gameRenderer;
    const onScreen = new Vector3(x, -y, 0).project(this.camera);
    return {
      x: ((onScreen.x + 1) / 2) * game.getResolutionWidth(),
      y: ((1 - onScreen.y) / 2) * game.getResolutionHeight(),
    };
  }

  destroy(): void {
    this.effects.clear();
    this.flat?.destroy();
    this.picture?.dispose();
    this.behind.destroy();
    this.inFront.destroy();
  }
}
