/** The effects that change what a layer or an object looks like. */
import { readPropertyValues } from '@core/tables/propertyValues';
import { clamp, type Effect, getEffectParameters, readColor, smoothNoise } from '@runtime/engine';
import { makeShaderFilter, registerFilter, toRgb } from '@runtime/pixi';
import { Mesh, MeshGeometry, Sprite } from 'pixi.js';
import { dayNightProperties, windSwayProperties } from './internal/atmosphereProperties';
import { getSceneWeather } from './weather2d-a-core';

registerFilter('Weather2D::DayNight', (_renderer, target) => {
  // The start values leave colors unchanged: a product with 1 and a glow of 0.
  const { filter, uniforms } = makeShaderFilter(
    { daylight: [1, 1, 1], horizonColor: [0, 0, 0], horizonGlow: 0 },
    'vec3 shade(vec3 color, float alpha) { return mix(color * daylight, horizonColor, horizonGlow * smoothstep(0.2, 0.9, vArea.y)); }',
  );
  const weather = getSceneWeather(target.owner.container.getScene());
  let current: Effect;
  return {
    filter,
    apply(effect) {
      // Only the reference is kept. The parameters are read again in each update, because the
      // clock goes on between two calls of apply, which has to come first.
      current = effect;
    },
    update() {
      const { dawnColor, duskColor, skyGlow } = readPropertyValues(
        dayNightProperties,
        getEffectParameters(current),
      );
      // White multiplies by 1, so where a driven lighting is found this filter adds no darkness of
      // its own. The glow at the horizon is still drawn.
      const isDriving = target.objects && weather.findDrivenLighting(target.owner, current);
      uniforms.daylight = toRgb(isDriving ? 0xffffff : weather.getDaylight(current));
      // Noon divides the two: 11.9 takes the dawn color, 12 the dusk color.
      uniforms.horizonColor = toRgb(readColor(weather.clock.hour < 12 ? dawnColor : duskColor));
      uniforms.horizonGlow = clamp(skyGlow, 0, 1) * weather.clock.getTwilight() * 0.8;
    },
  };
});

const rowCount = 7;
/**
 * Heights from the top at 0 to the bottom at 1. Seven rows make six bands, with two corners, or
 * four numbers, per row.
 */
const rows = Array.from({ length: rowCount }, (_, row) => row / (rowCount - 1));

/** A strip of a few rows: small meshes are batched like sprites, where each filter would be a render pass. */
const makeStrip = () =>
  new MeshGeometry({
    positions: new Float32Array(rowCount * 4),
    uvs: new Float32Array(rows.flatMap((y) => [0, y, 1, y])),
    indices: new Uint32Array(
      rows.slice(1).flatMap((_, row) => [0, 1, 2, 1, 3, 2].map((corner) => row * 2 + corner)),
    ),
  });

// A sprite is replaced by a mesh that bends row by row; any other view is skewed as a whole. Both
// take their movement from getShift.
registerFilter('Weather2D::WindSway', (_renderer, { owner, view }) => {
  const weather = getSceneWeather(owner.container.getScene());
  let properties = readPropertyValues(windSwayProperties);
  let isEnabled = true;
  let time = 0;
  let mesh: Mesh | undefined;

  /** How far a point moves sideways, by its height from 0 to 1. */
  function getShift(height: number): number {
    const { strength, speed, flutter, followWind, bendStart, waveLength } = properties;
    const wind = followWind ? weather.getWind() : 0;
    // Objects further right lag behind, so a gust seems to pass through them: with a waveLength of
    // 200, one at x 100 is half a swing late. A waveLength of 0 moves them all in step.
    const phase = time * speed - (waveLength ? view.x / waveLength : 0);
    const rigid = clamp(bendStart, 0, 0.9);
    // The part below bendStart stays still and the rest curves with the square of the height. With
    // 0.2, a point at 0.6 gets (0.4 / 0.8)² = 0.25 of the full movement. The limit of 0.9 keeps
    // the divisor above 0.
    const bend = (Math.max(0, height - rigid) / (1 - rigid)) ** 2;
    const trembling = flutter * 0.4 * smoothNoise(time * 7 + height * 2, Math.round(view.x));
    // Wind widens the swing and also moves its middle. Without flutter, a strength of 10 swings
    // the tip from -10 to 10 in still air, and from 0 to 40 at a wind of 1.
    return strength * bend * (Math.sin(phase * 2 * Math.PI) * (1 + Math.abs(wind)) + wind * 2 + trembling);
  }
  /** Shown in place of the sprite. */
  function bend(sprite: Sprite): void {
    mesh ??= new Mesh({ geometry: makeStrip() });
    // Follows the sprite when it gets another parent, such as on a change of layer.
    if (mesh.parent !== sprite.parent) sprite.parent?.addChild(mesh);
    const { texture, position, scale, rotation, tint, alpha, zIndex, anchor } = sprite;
    Object.assign(mesh, {
      texture,
      position,
      scale,
      rotation,
      tint,
      alpha,
      zIndex,
      visible: sprite.visible && isEnabled,
    });
    // The second test matters when the sprite loses its last filter: the mesh then has to drop its
    // copy as well.
    if (sprite.filters?.length || mesh.filters?.length) mesh.filters = [...(sprite.filters ?? [])];
    // Hiding through renderable leaves visible to the object, and the mesh copies visible from the
    // sprite in each update.
    sprite.renderable = !isEnabled;
    const { positions } = mesh.geometry;
    rows.forEach((part, row) => {
      // The mesh has the scale of the sprite, which multiplies the shift again, so it is divided
      // out first: 6 pixels at a scale of 2 are 3 here.
      const left = -anchor.x * texture.width + getShift(1 - part) / (scale.x || 1);
      const y = (part - anchor.y) * texture.height;
      positions.set([left, y, left + texture.width, y], row * 4);
    });
    // The positions are written in place, so the buffer has to be told to upload them.
    mesh.geometry.getBuffer('aPosition').update();
  }
  // NaN equals nothing, so the first call of lean takes the pivot that it finds as the original
  // one.
  let [pivotX, leaningPivotX] = [0, Number.NaN];
  /** What is no single image leans as a whole, on its foot. */
  function lean(shift: number): void {
    // The renderer of the object sets the pivot again whenever the object changes.
    if (view.pivot.x !== leaningPivotX) pivotX = view.pivot.x;
    // A skew turns around the pivot. With the pivot at half height, a shift of 10 moves the top 5
    // right and the foot 5 left, and this correction brings the foot back.
    leaningPivotX = pivotX - shift / 2 / (view.scale.x || 1);
    view.pivot.x = leaningPivotX;
    view.skew.x = -Math.atan(shift / (view.height || 1));
  }

  return {
    apply(effect) {
      properties = readPropertyValues(windSwayProperties, getEffectParameters(effect));
      isEnabled = effect.isEnabled;
    },
    update(seconds) {
      time += seconds;
      if (view instanceof Sprite) bend(view);
      else lean(isEnabled ? getShift(1) : 0);
    },
    destroy() {
      // The geometry goes first, since the mesh lets go of it when destroyed.
      mesh?.geometry?.destroy();
      mesh?.destroy();
      if (view.destroyed) return;
      view.renderable = true;
      // Undoes the skew and puts the original pivot back.
      lean(0);
    },
  };
});
