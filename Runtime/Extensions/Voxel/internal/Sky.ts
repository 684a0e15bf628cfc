/*
 * Turns the hour into a sun direction and writes the colours that follow from it into uniforms
 * shared with the voxel shaders. The same values then drive a backdrop, two lights and a fog for
 * ordinary objects. The fog copies its colour and range, so it follows a change only when it is
 * set again after an update.
 */
import { smoothStep } from '@runtime/engine';
import {
  Color,
  DirectionalLight,
  Fog,
  Group,
  HemisphereLight,
  Mesh,
  PlaneGeometry,
  type Scene,
  type ShaderMaterial,
} from 'three';
import { makeVoxelSkyMaterial, type VoxelUniforms } from '../voxelshaders';

const palette = (night: number, dusk: number, day: number) => ({
  night: new Color(night),
  dusk: new Color(dusk),
  day: new Color(day),
});
const palettes = {
  daylight: palette(0x4a5680, 0xf0bf9a, 0xffffff),
  horizon: palette(0x141c38, 0xf2a070, 0xbfdcf5),
  zenith: palette(0x050818, 0x4a5c9c, 0x4a8fe0),
};
const waterColor = new Color(0x2a62a8);

export interface Weather {
  /** From 0 to 24. */
  hour: number;
  /** In seconds: moves the clouds. */
  age: number;
  drawsSky: boolean;
  lightsObjects: boolean;
  isUnderWater: boolean;
  /** What distant blocks fade into without a sky. */
  background: number;
}

/** The time of day: colours of the blocks and of the sky, and the lights and the fog of the layer's other objects. */
export class Sky {
  readonly view = new Group();
  private readonly backdrop: Mesh<PlaneGeometry, ShaderMaterial>;
  private readonly sunLight = new DirectionalLight();
  private readonly skyLight = new HemisphereLight();
  private readonly fog = new Fog(0);
  private fogged: Scene | null = null;

  constructor(private readonly uniforms: VoxelUniforms) {
    this.backdrop = new Mesh(new PlaneGeometry(2, 2), makeVoxelSkyMaterial(uniforms));
    // Culling would test the small plane where it stands in the scene and could drop it.
    this.backdrop.frustumCulled = false;
    this.backdrop.renderOrder = -1;
    // A hemisphere light shines from its position, and up is Z here instead of three's default Y.
    this.skyLight.position.set(0, 0, 1);
    this.view.add(this.backdrop, this.skyLight, this.sunLight, this.sunLight.target);
  }

  update({ hour, age, drawsSky, lightsObjects, isUnderWater, background }: Weather): void {
    const { uniforms, sunLight, skyLight } = this;
    // Sunrise is at 6 (angle 0), noon at 12 (half of pi) and sunset at 18 (pi).
    const angle = ((hour - 6) / 12) * Math.PI;
    const sun = uniforms.sun.value.set(Math.cos(angle), -0.3 * Math.sin(angle), Math.sin(angle)).normalize();
    uniforms.night.value = 1 - smoothStep(-0.25, 0.03, sun.z);
    uniforms.cloudShift.value = age / 60;
    // Night has faded out by a sun height of 0.03, just where dusk starts turning into day, so the
    // two blends don't overlap.
    for (const name of ['daylight', 'horizon', 'zenith'] as const) {
      const { night, dusk, day } = palettes[name];
      uniforms[name].value
        .lerpColors(dusk, day, smoothStep(0.03, 0.4, sun.z))
        .lerp(night, uniforms.night.value);
    }
    const daylight = uniforms.daylight.value;
    // Must follow the loop, which would overwrite both colours, and precede the fog colour, which
    // reads the horizon.
    if (isUnderWater) uniforms.zenith.value.copy(uniforms.horizon.value.copy(waterColor).multiply(daylight));
    uniforms.fogColor.value.set(drawsSky || isUnderWater ? uniforms.horizon.value : background);
    this.backdrop.visible = drawsSky;

    sunLight.visible = skyLight.visible = lightsObjects;
    // At night it is the moon.
    sunLight.position.set(sun.x, -sun.y, sun.z).multiplyScalar(sun.z < 0 ? -1 : 1);
    sunLight.color.copy(daylight);
    // Fades to 0 at the horizon, which hides the jump as the light switches between sun and moon.
    // Pi cancels the division in three's diffuse shading.
    sunLight.intensity = 0.45 * Math.PI * smoothStep(0, 0.15, Math.abs(sun.z));
    skyLight.color.copy(daylight);
    skyLight.groundColor.copy(daylight).multiplyScalar(0.5);
    skyLight.intensity = 0.65 * Math.PI;
  }

  /** Fogs the objects of a scene like the blocks, unless it has a fog effect. */
  setFogged(scene: Scene | null): void {
    // Removes only its own fog: one that something else has put there since stays.
    if (this.fogged !== scene && this.fogged?.fog === this.fog) this.fogged.fog = null;
    this.fogged = scene;
    if (!scene) return;
    scene.fog ??= this.fog;
    this.fog.color.copy(this.uniforms.fogColor.value);
    [this.fog.near, this.fog.far] = this.uniforms.fogRange.value.toArray();
  }

  dispose(): void {
    this.setFogged(null);
    this.backdrop.geometry.dispose();
    this.backdrop.material.dispose();
  }
}
