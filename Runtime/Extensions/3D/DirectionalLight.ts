import { type Effect, readColor } from '@runtime/engine';
import { type LayerRenderer3D, type RunningEffect3D, registerEffect3D } from '@runtime/three';
import { alignToTexels, getSeenArea, type ShadowArea } from '@runtime/three/lights/shadowArea';
import { getLightIntensity, getSunDirection } from '@runtime/three/lights/sunDirection';
import { DirectionalLight, Vector3 } from 'three';

const qualities: Record<string, { mapSize: number; biasFactor: number }> = {
  low: { mapSize: 1024, biasFactor: 2 },
  medium: { mapSize: 2048, biasFactor: 1.25 },
  high: { mapSize: 4096, biasFactor: 1 },
};

/** Light like that of the sun, with the shadows that it casts around the camera. */
class SunLight implements RunningEffect3D {
  private readonly light = new DirectionalLight();
  private sun = new Vector3();
  private effect: Effect | null = null;

  constructor(private readonly layer: LayerRenderer3D) {
    layer.scene.add(this.light, this.light.target);
  }

  apply(effect: Effect): void {
    const { light } = this;
    const { texts, numbers, booleans } = effect;
    this.effect = effect;
    this.sun = getSunDirection(effect);
    light.color.setHex(readColor(texts['color'] ?? '255;255;255'));
    light.intensity = getLightIntensity(effect);
    // With shadows, both move with the camera.
    light.position.copy(this.sun);
    light.target.position.set(0, 0, 0);
    light.castShadow = booleans['isCastingShadow'] ?? false;
    const { mapSize, biasFactor } = this.getQuality();
    const { shadow } = light;
    shadow.intensity = numbers['shadowIntensity'] ?? 1;
    shadow.radius = numbers['shadowSoftness'] ?? 1;
    shadow.bias = -(numbers['minimumShadowBias'] ?? 0) * biasFactor;
    if (shadow.mapSize.x === mapSize) return;
    shadow.mapSize.set(mapSize, mapSize);
    shadow.map?.dispose();
    shadow.map = null;
  }
  private getQuality() {
    return qualities[this.effect?.texts['shadowQuality'] ?? ''] ?? qualities['medium']!;
  }

  update(): void {
    const { light, effect } = this;
    if (!effect || !light.castShadow) return;
    const { numbers } = effect;
    const { radius, center } = this.getShadowArea(effect);
    const texelSize = (radius * 2) / this.getQuality().mapSize;
    // The scene has Y going down, the area comes from the camera, which has it going up.
    const sun = this.sun.clone().setY(-this.sun.y);
    const middle = alignToTexels(center, sun, texelSize);
    middle.y *= -1;
    const distance = Math.max(radius, numbers['distanceFromCamera'] ?? 1500);
    light.target.position.copy(middle);
    light.position.copy(this.sun).multiplyScalar(distance).add(middle);
    const { camera } = light.shadow;
    camera.right = camera.top = radius;
    camera.left = camera.bottom = -radius;
    camera.near = 0;
    camera.far = distance + radius;
    camera.updateProjectionMatrix();
    light.shadow.normalBias = (numbers['shadowNormalBias'] ?? 0) * texelSize;
  }
  private getShadowArea({ texts, numbers }: Effect): ShadowArea {
    const { camera } = this.layer;
    return texts['shadowRenderingMode'] === 'fittedToCameraView'
      ? getSeenArea(camera, numbers['shadowDistance'] ?? 2000)
      : { center: camera.position.clone(), radius: (numbers['frustumSize'] ?? 4000) / 2 };
  }

  remove(): void {
    this.light.target.removeFromParent();
    this.light.removeFromParent();
    this.light.dispose();
  }
}

registerEffect3D('Scene3D::DirectionalLight', (layer) => new SunLight(layer));
