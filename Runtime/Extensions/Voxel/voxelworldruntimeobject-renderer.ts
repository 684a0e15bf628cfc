import { getDrawable } from '@runtime/drawing/pixels';
import { clamp, type RuntimeScene, registerExtensionCallbacks } from '@runtime/engine';
import { registerObject3DRenderer, type Surroundings3D } from '@runtime/three';
import {
  BoxGeometry,
  EdgesGeometry,
  Group,
  LineBasicMaterial,
  LineSegments,
  Mesh,
  MeshBasicMaterial,
  Scene,
} from 'three';
import { RuntimeObject3DRenderer } from '../3D/A_RuntimeObject3DRenderer';
import { blockIds, chunkSize, type Triple } from './internal/blocks';
import { ChunkMeshes } from './internal/ChunkMeshes';
import { worldType } from './internal/properties';
import { Sky } from './internal/Sky';
import { cutVoxelAtlas, paintVoxelAtlas } from './voxelatlas';
import { VoxelChunkStream } from './voxelcore';
import { makeVoxelUniforms } from './voxelshaders';
import type { VoxelWorldRuntimeObject } from './voxelworldruntimeobject';

const renderers = new Set<VoxelWorldRuntimeObjectRenderer>();
const renderersOf = (scene: RuntimeScene) => [...renderers].filter((renderer) => renderer.scene === scene);

/** How far one sees under water, in blocks. */
const waterSight = 20;

/** Its `view` is only the object's own box, unseen: the scene editor frames that, and not the endless world. */
export class VoxelWorldRuntimeObjectRenderer extends RuntimeObject3DRenderer<VoxelWorldRuntimeObject> {
  readonly scene = this.object.getScene();
  private readonly uniforms = makeVoxelUniforms();
  readonly meshes = new ChunkMeshes(this.uniforms, () => this.scene.getGame().onPictureOutdated());
  readonly stream = new VoxelChunkStream(this.object.grid, this.meshes);
  private readonly sky = new Sky(this.uniforms);
  private readonly outline = new LineSegments(
    new EdgesGeometry(new BoxGeometry(1.01, 1.01, 1.01)),
    new LineBasicMaterial({ color: 0x101010 }),
  );
  /** In block coordinates. */
  private readonly blocks = new Group().add(this.meshes.view, this.outline);
  private readonly world = new Group().add(this.blocks, this.sky.view);
  /** What the atlas was made from: null for the built-in one. */
  private atlasSource: unknown;

  constructor(
    object: VoxelWorldRuntimeObject,
    surroundings: Surroundings3D,
    private readonly box = new Mesh(new BoxGeometry(), new MeshBasicMaterial({ visible: false })),
  ) {
    super(object, surroundings, box);
    // Clicks and drops in the scene editor land on the blocks.
    box.raycast = (raycaster, hits) => void raycaster.intersectObject(this.meshes.view, true, hits);
    renderers.add(this);
  }

  protected updateView(): void {
    const { object, view, world } = this;
    view.scale.set(object.getWidth(), object.getHeight(), object.getDepth());
    if (world.parent !== view.parent) view.parent?.add(world);
    world.visible = view.visible;
  }

  /** Builds what is missing around the camera. */
  followCamera(): void {
    const { object } = this;
    const [x, y] = object.getCameraInBlocks();
    const automatic = clamp(navigator.hardwareConcurrency - 1 || 1, 1, 4);
    const { workers } = object.content;
    this.stream.follow(
      x,
      y,
      object.getViewDistance(),
      workers >= 1 ? Math.min(16, Math.floor(workers)) : automatic,
    );
  }

  /** Before each frame, also while the game is paused. */
  prepare(): void {
    const { object, blocks, outline } = this;
    this.followCamera();
    this.followAtlas();
    blocks.position.set(object.x, object.y, object.getZ());
    blocks.scale.setScalar(object.getBlockSize());
    this.meshes.view.position.z = object.grid.getFloor();
    this.updateSky();

    const aim =
      object.content.showOutline && !this.scene.getGame().options.isInGameEdition && object.findAim();
    outline.visible = !!aim;
    if (aim) outline.position.set(...aim.block).addScalar(0.5);
  }

  private followAtlas(): void {
    const { atlasImage } = this.object.content;
    const source = atlasImage ? this.surroundings.gameRenderer.images.get(atlasImage).source : null;
    if (source === this.atlasSource) return;
    this.atlasSource = source;
    const { atlas } = this.uniforms;
    atlas.value?.dispose();
    atlas.value = source ? cutVoxelAtlas(getDrawable(source), source.pixelWidth) : paintVoxelAtlas();
  }

  private updateSky(): void {
    const { object, uniforms, scene } = this;
    const { content, grid } = object;
    const isUnderWater =
      grid.get(...(object.getCameraInBlocks().map(Math.floor) as Triple)) === blockIds.water;
    const sight = (isUnderWater ? waterSight : object.getViewDistance() * chunkSize) * object.getBlockSize();
    const end = Math.min(sight, object.getRuntimeLayer().camera3D.farPlane * scene.getRenderer3DWorldScale());
    uniforms.fogRange.value.set(isUnderWater ? 0 : end * clamp(content.fogStart, 0, 0.99), end);
    uniforms.aoStrength.value = clamp(content.aoStrength, 0, 1);
    this.sky.update({
      hour: object.getTimeOfDay(),
      age: object.age,
      drawsSky: content.drawSky,
      lightsObjects: content.lightOtherObjects,
      isUnderWater,
      background: scene.backgroundColor,
    });
    const layerScene = this.world.parent?.parent;
    this.sky.setFogged(content.drawSky && !object.hidden && layerScene instanceof Scene ? layerScene : null);
  }

  override destroy(): void {
    if (!renderers.delete(this)) return;
    super.destroy();
    this.world.removeFromParent();
    const { stream, meshes, sky, outline, box, uniforms } = this;
    const parts = [
      stream,
      meshes,
      sky,
      outline.geometry,
      outline.material,
      box.geometry,
      box.material,
      uniforms.atlas.value,
    ];
    for (const part of parts) part?.dispose();
  }
}

registerObject3DRenderer<VoxelWorldRuntimeObject>(
  worldType,
  (...made) => new VoxelWorldRuntimeObjectRenderer(...made),
);
registerExtensionCallbacks('Voxel', {
  onBeforeDraw(scene) {
    for (const renderer of renderersOf(scene)) renderer.prepare();
  },
  onSceneUnloading(scene) {
    for (const renderer of renderersOf(scene)) renderer.destroy();
  },
});
