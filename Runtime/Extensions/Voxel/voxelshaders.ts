/*
 * Shades the blocks, the water and the sky of a voxel world from one shared set of uniforms. The
 * vertex shader of the blocks reads sky light, lamp light, openness and facing from `light`, as
 * values from 0 to 1, and keeps the brighter of sky and lamps. The fragment shader picks the layer
 * of the tile and fades to the fog by horizontal distance. Blocks drop pixels with an alpha below
 * 0.4, while water blends. The sky finds a direction for each pixel and neither tests nor writes
 * depth, so it has to be drawn first.
 */
import { Color, DoubleSide, ShaderMaterial, type Texture, Vector2, Vector3 } from 'three';

/** Shared by the materials of one world. Directions have Y going up, like the camera. */
export const makeVoxelUniforms = () => ({
  atlas: { value: null as Texture | null },
  daylight: { value: new Color() },
  horizon: { value: new Color() },
  zenith: { value: new Color() },
  fogColor: { value: new Color() },
  /** Where the fog starts and where it is opaque, in pixels. */
  fogRange: { value: new Vector2() },
  aoStrength: { value: 0 },
  sun: { value: new Vector3() },
  night: { value: 0 },
  cloudShift: { value: 0 },
});
/**
 * The materials keep the object that they are given, so a new `value` reaches blocks, water and
 * sky at once; a copy would no longer follow. `fogRange` starts as 0, 0 and needs a start below
 * its end before drawing, because `smoothstep` is undefined otherwise. Light is squared in the
 * shader: half the sky light gives a quarter of the brightness. `aoStrength` darkens closed
 * corners: at 0.85, a corner with openness 0 keeps 1 - 0.8 * 0.85 = 0.32 of its light. `sun` has
 * to have length 1, as its dot product with the view direction is compared with limits close to 1.
 */
export type VoxelUniforms = ReturnType<typeof makeVoxelUniforms>;

/** Blocks carry their own lighting, and ignore the lights of the layer. */
export const makeVoxelMaterial = (uniforms: VoxelUniforms, isWater: boolean): ShaderMaterial =>
  new ShaderMaterial({
    uniforms,
    ...(isWater && { transparent: true, side: DoubleSide, forceSinglePass: true }),
    vertexShader: `
      attribute vec3 texel;
      attribute vec4 light;
      uniform vec3 daylight;
      uniform float aoStrength;
      varying vec3 vTexel;
      varying vec3 vLight;
      varying vec2 vFromCamera;
      void main() {
        vec3 sky = daylight * light.x * light.x * light.w;
        vec3 lamps = vec3(1.25, 1.0, 0.65) * light.y * light.y;
        vLight = (max(sky, lamps) + 0.035 * light.w) * (1.0 - 0.8 * aoStrength * (1.0 - light.z));
        vTexel = texel;
        vec4 seen = modelViewMatrix * vec4(position, 1.0);
        vFromCamera = (seen.xyz * mat3(viewMatrix)).xy;
        gl_Position = projectionMatrix * seen;
      }`,
    fragmentShader: `
      uniform sampler2DArray atlas;
      uniform vec3 fogColor;
      uniform vec2 fogRange;
      varying vec3 vTexel;
      varying vec3 vLight;
      varying vec2 vFromCamera;
      void main() {
        vec4 color = texture(atlas, vec3(vTexel.xy, floor(vTexel.z + 0.5)));
        ${isWater ? '' : 'if (color.a < 0.4) discard; color.a = 1.0;'}
        float fog = smoothstep(fogRange.x, fogRange.y, length(vFromCamera));
        gl_FragColor = mix(vec4(color.rgb * vLight, color.a), vec4(fogColor, 1.0), fog);
        #include <colorspace_fragment>
      }`,
  });

/** For a quad that covers the screen, behind everything. */
export const makeVoxelSkyMaterial = (uniforms: VoxelUniforms): ShaderMaterial =>
  new ShaderMaterial({
    uniforms,
    side: DoubleSide,
    depthTest: false,
    depthWrite: false,
    vertexShader: `
      varying vec3 vDirection;
      void main() {
        vec2 spread = isOrthographic ? vec2(0.5) : 1.0 / vec2(projectionMatrix[0][0], projectionMatrix[1][1]);
        vDirection = vec3(position.xy * spread, -1.0) * mat3(viewMatrix);
        gl_Position = vec4(position.xy, 0.0, 1.0);
      }`,
    fragmentShader: `
      uniform vec3 daylight, horizon, zenith, sun;
      uniform float night, cloudShift;
      varying vec3 vDirection;
      float random(vec3 cell) {
        cell = fract(cell * 0.1031);
        cell += dot(cell, cell.zyx + 31.32);
        return fract((cell.x + cell.y) * cell.z);
      }
      float noise(vec2 point) {
        vec3 cell = vec3(floor(point), 7.0);
        vec2 part = smoothstep(0.0, 1.0, fract(point));
        return mix(
          mix(random(cell), random(cell + vec3(1, 0, 0)), part.x),
          mix(random(cell + vec3(0, 1, 0)), random(cell + vec3(1, 1, 0)), part.x), part.y);
      }
      void main() {
        vec3 direction = normalize(vDirection);
        float toSun = dot(direction, sun);
        vec3 color = mix(horizon, zenith, smoothstep(0.05, 0.6, direction.z));
        vec3 lights = vec3(1.0, 0.85, 0.55) * (3.0 * smoothstep(0.9982, 0.9986, toSun) + 0.35 * pow(max(toSun, 0.0), 48.0));
        lights += vec3(0.75, 0.8, 0.9) * smoothstep(0.9988, 0.9991, -toSun);
        vec3 star = direction * 150.0;
        lights += night * step(0.988, random(floor(star))) * (1.0 - smoothstep(0.1, 0.4, length(fract(star) - 0.5)));
        color += lights * smoothstep(0.0, 0.08, direction.z);

        vec2 onClouds = direction.xy / max(direction.z, 0.05) * 1.6 + vec2(cloudShift, 0.0);
        float cloud = smoothstep(0.56, 0.72, 0.6 * noise(onClouds) + 0.28 * noise(onClouds * 2.3) + 0.12 * noise(onClouds * 5.7));
        color = mix(color, daylight * (0.95 - 0.7 * night), 0.85 * cloud * smoothstep(0.08, 0.3, direction.z));
        gl_FragColor = vec4(color, 1.0);
        #include <colorspace_fragment>
      }`,
  });
