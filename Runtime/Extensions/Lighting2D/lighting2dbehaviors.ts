import {
  ConfiguredBehavior,
  getSceneObject,
  RuntimeBehavior,
  readColor,
  registerBehavior,
  smoothNoise,
  toRadians,
  toScene,
} from '@runtime/engine';
import { emissiveProperties, light2DProperties, normalMapProperties } from './internal/properties';
import { getSceneLighting, type Light } from './lighting2dtools';

class Light2DBehavior extends ConfiguredBehavior(
  light2DProperties,
  'intensity',
  'radius',
  'color',
  'flicker',
  'halo',
) {
  private time = 0;

  override onCreated(): void {
    getSceneLighting(this.getScene()).sources.add(this);
  }
  override onDestroy(): void {
    getSceneLighting(this.getScene()).sources.delete(this);
  }
  override doStepPreEvents(): void {
    this.time += this.owner.getElapsedTime() / 1000;
  }

  /** Includes the lights of hidden objects, which users place as invisible lamps. */
  getLights(): Light[] {
    if (!this.activated()) return [];
    const { owner, time, properties } = this;
    const { flicker, flickerSpeed, pulse, pulseSpeed, offsetX, offsetY } = properties;
    const flickering = 1 + flicker * 0.6 * smoothNoise(time * flickerSpeed, owner.id);
    const pulsing = 1 - (pulse * (1 - Math.cos(time * pulseSpeed * 2 * Math.PI))) / 2;
    const angle = toRadians(owner.getAngle());
    const [x, y] = [owner.isXFlipped ? -offsetX : offsetX, owner.isYFlipped ? -offsetY : offsetY];
    const center = toScene(
      owner,
      owner.getCenterXInScene() + x * Math.cos(angle) - y * Math.sin(angle),
      owner.getCenterYInScene() + x * Math.sin(angle) + y * Math.cos(angle),
    );
    return [
      {
        ...properties,
        ...center,
        layer: getSceneObject(owner).layer,
        color: readColor(properties.color),
        intensity: properties.intensity * flickering * pulsing,
      },
    ];
  }

  getIntensity(): number {
    return this.properties.intensity;
  }
  setIntensity(intensity: number): void {
    this.properties.intensity = intensity;
  }
  setRadius(radius: number): void {
    this.properties.radius = radius;
  }
  setColor(color: string): void {
    this.properties.color = color;
  }
  setFlicker(flicker: number): void {
    this.properties.flicker = flicker;
  }
  setHalo(halo: number): void {
    this.properties.halo = halo;
  }
}

class ShadowCasterBehavior extends RuntimeBehavior {
  override onCreated(): void {
    getSceneLighting(this.getScene()).shadowCasters.add(this);
  }
  override onDestroy(): void {
    getSceneLighting(this.getScene()).shadowCasters.delete(this);
  }
}

class NormalMapBehavior extends ConfiguredBehavior(normalMapProperties) {
  override onCreated(): void {
    getSceneLighting(this.getScene()).normalMaps.add(this);
  }
  override onDestroy(): void {
    getSceneLighting(this.getScene()).normalMaps.delete(this);
  }
}

class EmissiveBehavior extends ConfiguredBehavior(emissiveProperties, 'strength') {
  override onCreated(): void {
    getSceneLighting(this.getScene()).emissives.add(this);
  }
  override onDestroy(): void {
    getSceneLighting(this.getScene()).emissives.delete(this);
  }
  setStrength(strength: number): void {
    this.properties.strength = strength;
  }
}

registerBehavior('Lighting2D::Light2D', Light2DBehavior);
registerBehavior('Lighting2D::ShadowCaster', ShadowCasterBehavior);
registerBehavior('Lighting2D::NormalMap', NormalMapBehavior);
registerBehavior('Lighting2D::Emissive', EmissiveBehavior);
