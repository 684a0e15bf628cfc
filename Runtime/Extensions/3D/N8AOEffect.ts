import { readColor } from '@runtime/engine';
import {
  type ImageInput,
  type ImagePass,
  type LayerRenderer3D,
  type RunningEffect3D,
  registerEffect3D,
  ShaderPass,
} from '@runtime/three';
import { Color, HalfFloatType, Matrix4, Vector2, type WebGLRenderer, WebGLRenderTarget } from 'three';

const samplesOfQuality: Record<string, number> = { Performance: 8, Low: 12, Medium: 16, High: 32, Ultra: 64 };

const places = `
  uniform mat4 projection;
  uniform mat4 inverseProjection;
  uniform vec2 texel;
  vec3 getPlace(vec2 at) {
    vec4 place = inverseProjection * vec4(vec3(at, texture2D(depth, at).x) * 2.0 - 1.0, 1.0);
    return place.xyz / place.w;
  }`;

/** Samples the hemisphere around each point for occluding geometry. */
const findOccludedLight = `
  vec3 place = getPlace(vUv);
  vec3 left = place - getPlace(vUv - vec2(texel.x, 0.0));
  vec3 right = getPlace(vUv + vec2(texel.x, 0.0)) - place;
  vec3 below = place - getPlace(vUv - vec2(0.0, texel.y));
  vec3 above = getPlace(vUv + vec2(0.0, texel.y)) - place;
  // At edges, one side belongs to another surface: the nearer neighbour is on this one.
  vec3 across = abs(left.z) < abs(right.z) ? left : right;
  vec3 up = abs(below.z) < abs(above.z) ? below : above;
  vec3 normal = normalize(cross(across, up));
  vec3 tangent = normalize(across - normal * dot(across, normal));
  vec3 bitangent = cross(normal, tangent);
  float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715))));
  float occluded = 0.0;
  for (int i = 0; i < 64; i++) {
    if (i >= samples) break;
    float part = (float(i) + noise) / float(samples);
    float angle = float(i) * 2.39996 + noise * 6.28318;
    float height = sqrt(1.0 - part);
    vec3 direction =
      (tangent * cos(angle) + bitangent * sin(angle)) * sqrt(part) + normal * height;
    vec3 probe = place + direction * radius * mix(0.1, 1.0, fract(part * 7.0 + noise));
    vec4 onScreen = projection * vec4(probe, 1.0);
    vec3 surface = getPlace(onScreen.xy / onScreen.w * 0.5 + 0.5);
    float cover = surface.z - probe.z;
    float distance = abs(place.z - surface.z) / radius;
    occluded += step(radius * 0.01, cover) / (1.0 + pow(distance * (1.0 + distanceFalloff), 4.0));
  }
  bool isSky = texture2D(depth, vUv).x >= 1.0;
  color = vec4(isSky ? 0.0 : occluded / float(samples), 0.0, 0.0, 1.0);`;

/** Denoises within each surface. */
const darken = `
  float here = getPlace(vUv).z;
  float sum = 0.0;
  float weights = 0.0;
  for (int x = -2; x <= 2; x++) for (int y = -2; y <= 2; y++) {
    vec2 at = vUv + vec2(x, y) * texel;
    float weight = 1.0 / (1.0 + 100.0 * abs(getPlace(at).z - here) / radius);
    sum += texture2D(occlusion, at).x * weight;
    weights += weight;
  }
  float light = pow(clamp(1.0 - sum / weights, 0.0, 1.0), intensity);
  color.rgb = mix(shade, color.rgb, light);`;

class AmbientOcclusion implements ImagePass, RunningEffect3D {
  readonly pass = this;
  private readonly shared = {
    projection: new Matrix4(),
    inverseProjection: new Matrix4(),
    texel: new Vector2(),
  };
  private readonly finding = new ShaderPass(
    { ...this.shared, radius: 100, distanceFalloff: 1, samples: 8 },
    findOccludedLight,
    `${places} uniform float radius; uniform float distanceFalloff; uniform int samples;`,
  );
  private readonly darkening = new ShaderPass(
    { ...this.shared, radius: 100, intensity: 3, shade: new Color(0), occlusion: null },
    darken,
    `${places} uniform float radius; uniform float intensity; uniform vec3 shade; uniform sampler2D occlusion;`,
  );
  private readonly occlusion = new WebGLRenderTarget(1, 1, { type: HalfFloatType, depthBuffer: false });

  constructor(private readonly layer: LayerRenderer3D) {}

  apply({ numbers, texts }: Parameters<RunningEffect3D['apply']>[0]): void {
    const radius = Math.max(0.001, numbers['radius'] ?? 100);
    this.finding.set('radius', radius);
    this.finding.set('distanceFalloff', numbers['distanceFalloff'] ?? 1);
    this.finding.set('samples', samplesOfQuality[texts['quality'] ?? ''] ?? samplesOfQuality['Performance']);
    this.darkening.set('radius', radius);
    this.darkening.set('intensity', numbers['intensity'] ?? 3);
    this.darkening.set('shade', new Color(readColor(texts['color'] ?? '0;0;0')));
  }

  render(three: WebGLRenderer, input: ImageInput, output: WebGLRenderTarget): void {
    const { projectionMatrix, projectionMatrixInverse } = this.layer.camera;
    this.shared.projection.copy(projectionMatrix);
    this.shared.inverseProjection.copy(projectionMatrixInverse);
    this.shared.texel.set(1 / input.width, 1 / input.height);
    this.occlusion.setSize(input.width, input.height);
    this.finding.render(three, input, this.occlusion);
    this.darkening.set('occlusion', this.occlusion.texture);
    this.darkening.render(three, input, output);
  }

  remove(): void {
    this.dispose();
  }
  dispose(): void {
    this.finding.dispose();
    this.darkening.dispose();
    this.occlusion.dispose();
  }
}

registerEffect3D('Scene3D::N8AO', (layer) => new AmbientOcclusion(layer));
