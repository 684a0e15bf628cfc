/*
 * Renders a layer into extra textures that tell the lighting shader where objects glow and which
 * way their surfaces face. Both passes go through draw, which gives each view a temporary look,
 * renders the layer's container and puts the old values back. The emission pass may go on to blur
 * its result for the glow, so the emission has to be drawn first. Each pass returns false when it
 * has nothing to show, and then leaves its texture as it was.
 */
import { getNormalMapName } from '@core/tables/normalMaps';
import { clamp, makeColor, type RuntimeObject } from '@runtime/engine';
import { getObjectView, makeShaderFilter, type PixiGameRenderer } from '@runtime/pixi';
import { BlurFilter, Container, RenderTexture, Sprite, type Texture, TilingSprite } from 'pixi.js';
import type { getSceneLighting } from '../lighting2dtools';

type SceneLighting = ReturnType<typeof getSceneLighting>;
type Look = Partial<Pick<Sprite, 'tint' | 'texture' | 'filters' | 'renderable'>>;

/**
 * Starts at 1 by 1, since render resizes the target to the game's resolution each time.
 */
const makeTexture = (resolution = 1) =>
  RenderTexture.create({ width: 1, height: 1, resolution, dynamic: true });

/** Turns, flips and scales the normals of an object along with it. */
const makeNormalFilter = () =>
  makeShaderFilter(
    { axes: [1, 0, 0, 1] },
    'vec3 shade(vec3 color, float alpha) { return vec3(mat2(axes.xy, axes.zw) * (color.rg - 0.5) + 0.5, color.b); }',
  );

/** Draws a layer again, with all objects black but those with some material: what is in front of these covers them. */
export class MaterialPasses {
  readonly normals = makeTexture();
  readonly emission = makeTexture();
  readonly blurredEmission = makeTexture(0.25);
  private readonly blur = new BlurFilter({ quality: 3, resolution: 0.25 });
  private readonly blurred = new Container({ children: [new Sprite(this.emission)], filters: [this.blur] });
  /**
   * Filters are reused from pass to pass in order of use. Objects in the same pass can't share
   * one, as each needs its own axes.
   */
  private readonly normalFilters: ReturnType<typeof makeNormalFilter>[] = [];

  constructor(
    private readonly renderer: PixiGameRenderer,
    private readonly objects: Container,
  ) {}

  /** Returns whether the layer has any. */
  drawEmission({ emissives }: SceneLighting, glowSize: number): boolean {
    const hasAny = this.draw(this.emission, emissives, ({ properties }, view) => {
      // Takes one channel out of the tint and scales it: 0xff8000 at strength 0.5 gives 127.5, 64
      // and 0.
      const dim = (shift: number) => ((view.tint >> shift) & 0xff) * clamp(properties.strength, 0, 1);
      return { tint: makeColor(dim(16), dim(8), dim(0)) };
    });
    if (hasAny && glowSize > 0) {
      this.blur.strength = glowSize / 2;
      this.render(this.blurred, this.blurredEmission);
    }
    return hasAny;
  }

  drawNormals({ normalMaps }: SceneLighting): boolean {
    let filterCount = 0;
    return this.draw(this.normals, normalMaps, ({ properties: { suffix, strength } }, view) => {
      const texture =
        (view instanceof Sprite || view instanceof TilingSprite) && this.findNormalMap(view.texture, suffix);
      // Without a look, the object is painted black like the rest, which the shader takes as
      // having no normal map.
      if (!texture) return undefined;
      const angle = view.rotation + this.objects.rotation;
      const [x, y] = [Math.sign(view.scale.x) * strength, Math.sign(view.scale.y) * strength];
      // An object that isn't turned or flipped, at strength 1, can show its map as it is and needs
      // no filter.
      if (angle === 0 && x === 1 && y === 1) return { tint: 0xffffff, texture };
      this.normalFilters[filterCount] ??= makeNormalFilter();
      const { filter, uniforms } = this.normalFilters[filterCount++]!;
      // The two columns of the matrix, for normals whose green points up while y on the screen
      // points down. At 90 degrees and strength 1 they are (0, -1) and (1, 0), so a normal facing
      // right comes to face down. An object flipped in x has x = -1, and a red of 0.2 becomes 0.8.
      uniforms.axes = [Math.cos(angle) * x, -Math.sin(angle) * x, Math.sin(angle) * y, Math.cos(angle) * y];
      return { tint: 0xffffff, texture, filters: [filter] };
    });
  }
  private findNormalMap({ source }: Texture, suffix: string): Texture | undefined {
    const name = getNormalMapName(source.label, suffix);
    return suffix && this.renderer.game.resources.find(name) ? this.renderer.images.get(name) : undefined;
  }

  private draw<Behavior extends { owner: RuntimeObject; activated(): boolean }>(
    target: RenderTexture,
    behaviors: Iterable<Behavior>,
    getLook: (behavior: Behavior, view: Container) => Look | undefined,
  ): boolean {
    const looks = new Map<Container, Look>();
    for (const behavior of behaviors) {
      const view = getObjectView(behavior.owner);
      // Behaviors come from the whole scene, so those whose view isn't directly in this layer are
      // passed over.
      const look = view?.parent === this.objects && behavior.activated() && getLook(behavior, view);
      if (view && look) looks.set(view, look);
    }
    // The target isn't cleared here and may hold an earlier picture, so callers must go by the
    // result.
    if (looks.size === 0) return false;

    const originals = this.objects.children.map((view) => {
      // Weather is no object, and covers none.
      const look: Look = {
        filters: [],
        ...(looks.get(view) ?? (view.label === 'overlay' ? { renderable: false } : { tint: 0 })),
      };
      // The empty list is there to switch off an object's own filters. When there are none on
      // either side, the assignment is spared.
      if (!view.filters?.length && !look.filters?.length) delete look.filters;
      // Must be read before Object.assign overwrites the view, and covers exactly the keys that
      // change.
      const original = Object.fromEntries(Object.keys(look).map((key) => [key, Reflect.get(view, key)]));
      return [Object.assign(view, look), original] as const;
    });
    this.render(this.objects, target);
    // The views are the ones shown on the screen, so they get their looks back right after the
    // render.
    for (const [view, original] of originals) Object.assign(view, original);
    return true;
  }
  private render(container: Container, target: RenderTexture): void {
    const { game, renderer } = this.renderer;
    target.resize(game.getResolutionWidth(), game.getResolutionHeight());
    renderer.render({ container, target, clear: true, clearColor: [0, 0, 0, 0] });
  }

  destroy(): void {
    // The sprite goes before the emission texture that it shows.
    this.blurred.destroy({ children: true });
    for (const filter of [this.blur, ...this.normalFilters.map(({ filter }) => filter)]) filter.destroy();
    for (const texture of [this.normals, this.emission, this.blurredEmission]) texture.destroy(true);
  }
}
