/*
 * Connects the weapons' particles, changed looks and HUD to the renderer around each frame. Before
 * drawing, it updates one particle view per layer, applies the looks and hangs the HUD into a
 * layer or an overlay. After drawing, it reverts the looks and takes the HUD out, so the two calls
 * have to come in pairs.
 */
import type { RuntimeScene } from '@runtime/engine';
import type { ThreeContainerRenderer } from '@runtime/three/ThreeContainerRenderer';
import { Container, Graphics } from 'pixi.js';
import { getCameraPose } from '../../internal/space';
import { drawHud, getWeaponHud } from './hud';
import { applyLooks } from './looks';
import { ParticlesView } from './ParticlesView';
import { getSceneParticles } from './particles';

/** Null without WebGL 2, where games are only seen in 2D. */
export const get3DRenderer = ({ renderer }: RuntimeScene): ThreeContainerRenderer | null =>
  renderer && 'getLayerGroup' in renderer ? (renderer as ThreeContainerRenderer) : null;

/** All that the weapons of a scene draw. */
export class SceneView {
  private readonly particleViews = new Map<string, ParticlesView>();
  private hud: Graphics | null = null;
  /** Holds the crosshair in a scene without a 2D layer. */
  private overlay: Container | null = null;
  private undoLooks = () => {};

  constructor(private readonly scene: RuntimeScene) {}

  beforeDraw(): void {
    const { scene } = this;
    const renderer = get3DRenderer(scene);
    if (!renderer) return;
    for (const [layer, particles] of getSceneParticles(scene)) {
      const view = this.particleViews.get(layer) ?? new ParticlesView();
      this.particleViews.set(layer, view);
      // Checked on each frame, so a group that has lost its parent is attached again.
      if (!view.group.parent) renderer.getLayerGroup(layer).add(view.group);
      view.update(particles, getCameraPose(scene, layer));
    }
    this.undoLooks = applyLooks(scene);

    const { crosshair, markerLeft, layer: hudLayer } = getWeaponHud(scene);
    if (!crosshair && markerLeft <= 0) return;
    this.hud ??= new Graphics();
    this.overlay ??= new Container();
    drawHud(this.hud, scene);
    this.hud.position.set(scene.game.getResolutionWidth() / 2, scene.game.getResolutionHeight() / 2);
    const layers = renderer.getLayerRenderers();
    // Layers drawn after the last 3D one. Without a 3D layer the index is -1, and the slice keeps
    // them all.
    const inFront = layers.slice(layers.findLastIndex((layer) => layer.isIn3D()) + 1);
    const named = hudLayer ? layers.find(({ layer }) => layer.name === hudLayer) : undefined;
    const holder = named ?? inFront.findLast(({ layer }) => layer.isVisible() && !layer.isLightingLayer());
    // A 2D holder takes the HUD into its own view. A named 3D layer, or no holder at all, leads to
    // the overlay, but if that named layer is hidden, the HUD is not added anywhere.
    if (holder && !holder.isIn3D()) holder.view.addChild(this.hud);
    else if (holder?.layer.isVisible() ?? true) this.overlay.addChild(this.hud);
  }

  afterDraw(): void {
    this.undoLooks();
    this.undoLooks = () => {};
    // Drawn on top of the finished frame, which clearing would erase.
    if (this.overlay?.children.length)
      get3DRenderer(this.scene)?.gameRenderer.renderer.render({ container: this.overlay, clear: false });
    this.hud?.removeFromParent();
  }

  dispose(): void {
    for (const view of this.particleViews.values()) view.dispose();
    this.hud?.destroy();
    this.overlay?.destroy();
  }
}
