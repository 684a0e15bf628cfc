import { readPropertyValues } from '@core/tables/propertyValues';
import {
  clamp,
  type Effect,
  getEffectParameters,
  getSceneHitBoxes,
  type RuntimeScene,
  readColor,
  toRadians,
} from '@runtime/engine';
import {
  type FilterTarget,
  makeShaderFilter,
  type PixiGameRenderer,
  type RunningFilter,
  registerFilter,
  toRgb,
} from '@runtime/pixi';
import { BufferImageSource, Texture } from 'pixi.js';
import { lightingShader, makeLightingUniforms, maxLights } from './internal/lightingShader';
import { MaterialPasses } from './internal/materialPasses';
import { lightingProperties } from './internal/properties';
import { castShadows } from './internal/shadowMap';
import { getSceneLighting, type Light } from './lighting2dtools';

/** The directions around a light, at the highest shadow resolution. */
const maxShadowSteps = 2048;

function findLightsOnScreen(scene: RuntimeScene, width: number, height: number) {
  return [...getSceneLighting(scene).sources]
    .flatMap((source) => source.getLights())
    .map((light) => {
      const layer = scene.getLayer(light.layer);
      const { x, y } = layer.toScreen(light.x, light.y);
      const zoom = layer.getCameraZoom();
      return { light, layer, x: x + layer.shake.x, y: y + layer.shake.y, zoom, radius: light.radius * zoom };
    })
    .filter(
      ({ light, x, y, radius }) =>
        light.intensity > 0 &&
        radius > 0 &&
        x > -radius &&
        x < width + radius &&
        y > -radius &&
        y < height + radius,
    )
    .sort(
      (a, b) => Math.hypot(a.x - width / 2, a.y - height / 2) - Math.hypot(b.x - width / 2, b.y - height / 2),
    )
    .slice(0, maxLights);
}

/** Writes a row of the shadow texture, with 16 bits for each distance. Returns whether anything is in the way. */
function writeShadows(
  scene: RuntimeScene,
  { x, y, radius }: Light,
  row: Uint8Array,
  distances: Float32Array,
): boolean {
  const area = [x - radius, y - radius, x + radius, y + radius] as const;
  const polygons = [...getSceneLighting(scene).shadowCasters]
    .filter((caster) => caster.activated())
    .flatMap(({ owner }) => getSceneHitBoxes(owner, ...area));
  if (polygons.length === 0) return false;
  distances.fill(radius);
  for (const polygon of polygons) castShadows(distances, x, y, polygon);
  distances.forEach((distance, index) => {
    const value = (distance / radius) * 255;
    row[index * 4] = value;
    row[index * 4 + 1] = (value % 1) * 255;
  });
  return true;
}

class LightingFilter implements RunningFilter {
  private properties = readPropertyValues(lightingProperties);
  private readonly passes: MaterialPasses | undefined;
  private readonly shader;
  private shadows = makeShadows(1);
  readonly filter;

  constructor(
    private readonly renderer: PixiGameRenderer,
    private readonly target: FilterTarget,
  ) {
    const passes = target.objects && new MaterialPasses(renderer, target.objects);
    this.passes = passes;
    this.shader = makeShaderFilter(makeLightingUniforms(), lightingShader, {
      shadows: this.shadows.source,
      normals: (passes?.normals ?? Texture.EMPTY).source,
      emission: (passes?.emission ?? Texture.EMPTY).source,
      blurredEmission: (passes?.blurredEmission ?? Texture.EMPTY).source,
    });
    this.filter = this.shader.filter;
  }

  apply(effect: Effect): void {
    this.properties = readPropertyValues(lightingProperties, getEffectParameters(effect));
    const { ambientColor, ambientIntensity, normalStrength, autoRelief, bands, glow, glowSize } =
      this.properties;
    const shadowSteps = Math.round(maxShadowSteps * clamp(this.properties.shadowResolution, 0.1, 1));
    if (shadowSteps !== this.shadows.distances.length) {
      const old = this.shadows;
      this.shadows = makeShadows(shadowSteps);
      this.filter.resources['shadows'] = this.shadows.source;
      old.source.destroy();
    }
    const ambient = toRgb(readColor(ambientColor)).map((part) => part * ambientIntensity);
    Object.assign(this.shader.uniforms, {
      ambient,
      normalStrength,
      autoRelief,
      bands,
      shadowSteps,
      glow: glowSize > 0 ? glow * 1.5 : 0,
    });
  }

  update(): void {
    if (!this.filter.enabled) return;
    const { properties, passes, shadows } = this;
    const { uniforms } = this.shader;
    const { game } = this.renderer;
    const scene = this.target.owner.container.getScene();
    const [width, height] = [game.getResolutionWidth(), game.getResolutionHeight()];
    const lights = findLightsOnScreen(scene, width, height);
    lights.forEach(({ light, layer, x, y, zoom, radius }, index) => {
      const row = shadows.pixels.subarray(index * shadows.distances.length * 4);
      const hasShadows = light.castShadows && writeShadows(scene, light, row, shadows.distances);
      const color = toRgb(light.color).map((part) => part * light.intensity);
      const options = [
        light.halo * properties.haloStrength,
        Number(hasShadows),
        -toRadians(layer.getCameraRotation()),
      ];
      uniforms.lightPlaces.splice(index * 4, 4, x, y, radius, Math.max(1, light.height * zoom));
      uniforms.lightColors.splice(index * 4, 4, ...color, Math.max(0.1, light.falloff));
      uniforms.lightOptions.splice(index * 4, 3, ...options);
    });
    shadows.source.update();
    const zoom = lights[0]?.zoom ?? 1;
    const lighting = getSceneLighting(scene);
    uniforms.lightCount = lights.length;
    uniforms.screenSize = [width, height];
    uniforms.shadowSoftness = Math.max(0, properties.shadowSoftness) * zoom;
    uniforms.hasNormals = passes?.drawNormals(lighting) ? 1 : 0;
    uniforms.hasEmission = passes?.drawEmission(lighting, properties.glow > 0 ? properties.glowSize : 0)
      ? 1
      : 0;
  }

  destroy(): void {
    this.passes?.destroy();
    this.shadows.source.destroy();
  }
}

function makeShadows(steps: number) {
  const pixels = new Uint8Array(steps * maxLights * 4).fill(255);
  const source = new BufferImageSource({
    resource: pixels,
    width: steps,
    height: maxLights,
    format: 'rgba8unorm',
    scaleMode: 'nearest',
  });
  return { pixels, source, distances: new Float32Array(steps) };
}

registerFilter('Lighting2D::Lighting', (renderer, target) => new LightingFilter(renderer, target));
