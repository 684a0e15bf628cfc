import { registerEffect3D, ShaderPass } from '@runtime/three';
import { Matrix4, Vector2 } from 'three';

const functions = `
  uniform mat4 inverseProjection;
  uniform vec2 texel;
  uniform float focusDistance;
  uniform float focusRange;
  uniform float transitionDistance;
  uniform float maxBlur;
  /** In pixels. */
  float getBlur(vec2 at) {
    vec4 place = inverseProjection * vec4(vec3(at, texture2D(depth, at).x) * 2.0 - 1.0, 1.0);
    float beside = abs(-place.z / place.w - focusDistance) - focusRange * 0.5;
    return maxBlur * clamp(beside / max(transitionDistance, 0.001), 0.0, 1.0);
  }`;

/** Gathers the neighbouring samples whose blur radius reaches this pixel. */
const change = `
  float blur = getBlur(vUv);
  vec4 sum = vec4(color.rgb * color.a, color.a);
  float weights = 1.0;
  for (int i = 1; i < 48; i++) {
    float part = sqrt(float(i) / 48.0);
    float angle = float(i) * 2.39996;
    vec2 at = vUv + vec2(cos(angle), sin(angle)) * part * maxBlur * texel;
    // What is sharp doesn't run into what is blurred beside it.
    float reach = min(getBlur(at), max(blur, getBlur(at) * 0.5));
    float weight = smoothstep(part * maxBlur - 0.5, part * maxBlur + 0.5, reach);
    sum += texture2D(map, at) * weight;
    weights += weight;
  }
  color = sum / weights;
  if (color.a > 0.0) color.rgb /= color.a;`;

registerEffect3D('Scene3D::DepthOfField', (layer) => {
  const inverseProjection = new Matrix4();
  const texel = new Vector2();
  const distances = { focusDistance: 500, focusRange: 600, transitionDistance: 1500, maxBlur: 6 };
  const pass = new ShaderPass({ inverseProjection, texel, ...distances }, change, functions);
  return {
    pass,
    apply({ numbers }) {
      for (const [name, value] of Object.entries(distances)) pass.set(name, numbers[name] ?? value);
    },
    update() {
      const { game } = layer.gameRenderer;
      inverseProjection.copy(layer.camera.projectionMatrixInverse);
      texel.set(1 / game.getResolutionWidth(), 1 / game.getResolutionHeight());
    },
    remove: () => pass.dispose(),
  };
});
