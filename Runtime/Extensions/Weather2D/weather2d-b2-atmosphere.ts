/** The weather that is one shader over the whole screen. */
import { readColor } from '@runtime/engine';
import { makeUniforms, toRgb } from '@runtime/pixi';
import { GlProgram, Mesh, MeshGeometry, Shader } from 'pixi.js';
import { registerWeather, type WeatherFrame, type WeatherProperties } from './internal/registerWeather';
import type { WeatherKind } from './internal/weatherKinds';
import { weatherKinds } from './weather2d-a-core';

/**
 * The mesh is a unit square, so the untransformed position already runs from 0 to 1 across the
 * screen, whatever size the view is scaled to.
 */
const vertex = `
  in vec2 aPosition;
  out vec2 vScreen;
  uniform mat3 uProjectionMatrix, uWorldTransformMatrix, uTransformMatrix;
  void main() {
    vScreen = aPosition;
    gl_Position = vec4((uProjectionMatrix * uWorldTransformMatrix * uTransformMatrix * vec3(aPosition, 1.0)).xy, 0.0, 1.0);
  }
`;

/**
 * The same cell gets the same random number in each frame, and noise blends the numbers of four
 * neighboring cells. The weights in clouds add up to 1, so its result stays between 0 and 1.
 * Unlike a bare smoothstep, ramp may run backwards: from 0.8 to 0.2, the point 0.5 gives 0.5. Ends
 * that are equal are kept 0.001 apart to avoid a division by zero.
 */
const noise = `
  float random(vec2 cell) {
    vec3 bits = fract(cell.xyx * 0.1031);
    bits += dot(bits, bits.yzx + 33.33);
    return fract((bits.x + bits.y) * bits.z);
  }
  float noise(vec2 at) {
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, fract(at)), next = vec2(1.0, 0.0);
    return mix(mix(random(cell), random(cell + next), part.x), mix(random(cell + next.yx), random(cell + 1.0), part.x), part.y);
  }
  float clouds(vec2 at) { return noise(at) * 0.55 + noise(at * 2.1 + 7.0) * 0.3 + noise(at * 4.3 + 3.0) * 0.15; }
  float ramp(float from, float to, float at) { return smoothstep(0.0, 1.0, (at - from) / (abs(to - from) < 0.001 ? 0.001 : to - from)); }
`;

/** Colors become vectors, and choices their index. */
function toUniforms(kind: WeatherKind, properties: Record<string, unknown> = {}) {
  return Object.fromEntries(
    weatherKinds[kind].map((row): [string, number | number[]] => {
      // Only a missing value takes the default of its row; 0 and false are kept.
      const value = properties[row.name] ?? row.value;
      // A value that is not among the choices becomes -1. The sky relies on such numbers: it draws
      // a body only for the indexes 0 and 1.
      if ('choices' in row) return [`p_${row.name}`, (row.choices as readonly unknown[]).indexOf(value)];
      return [`p_${row.name}`, row.type === 'color' ? toRgb(readColor(String(value))) : Number(value)];
    }),
  );
}

/** `code` returns the premultiplied color at `vScreen`, 0 to 1 across the screen. It has the properties as `p_name`. */
function registerScreenShader<Kind extends WeatherKind>(kind: Kind, code: string): void {
  registerWeather(kind, () => {
    // The keys are the names that the shader code uses, and the start values show whether each is
    // a number or a vector. The draw method has to write the same keys in the same shapes.
    const ofFrame = { intensity: 0, time: 0, blown: 0, size: [1, 1], scroll: [0, 0] };
    const { group, uniforms, declarations } = makeUniforms({ ...toUniforms(kind), ...ofFrame });
    // The dither changes the brightness by at most a quarter of a percent, a factor from 0.9975 to
    // 1.0025. Intensity scales color and alpha together, which keeps the result premultiplied.
    const fragment = `precision highp float;
      in vec2 vScreen;
      out vec4 finalColor;
      ${declarations}
      ${noise}
      vec4 paint() { ${code} }
      // The dither hides the bands of slow gradients.
      void main() { finalColor = paint() * intensity * (1.0 + (random(gl_FragCoord.xy) - 0.5) / 200.0); }`;
    const shader = new Shader({ glProgram: GlProgram.from({ vertex, fragment }), resources: { group } });
    const geometry = new MeshGeometry({});
    const view = new Mesh({ geometry, shader });
    // Destroying a mesh leaves its geometry and shader alive, so they are released along with it.
    // The compiled program stays, as it is cached and shared by its source.
    view.once('destroyed', () => {
      geometry.destroy();
      shader.destroy();
    });
    return {
      view,
      draw(
        properties: WeatherProperties<Kind>,
        { intensity, time, blown, width, height, scrollX, scrollY }: WeatherFrame,
      ) {
        // Stretches the unit square over the screen.
        view.scale.set(width, height);
        Object.assign(uniforms, toUniforms(kind, properties), {
          intensity,
          time,
          blown,
          size: [width, height],
          scroll: [scrollX, scrollY],
        });
      },
    };
  });
}

// At scale 1 a patch of noise is about 420 by 170 pixels. Two layers of it drift at different
// speeds, so the pattern does not slide as one picture. With p_wisps at 0 the band is even; at 1
// the patches move its edge by up to 0.15 of the screen height and multiply its density by 0 to
// 1.7, hence the clamp.
registerScreenShader(
  'Fog',
  `vec2 at = (vScreen * size + scroll * p_parallax) / (vec2(420.0, 170.0) * max(p_scale, 0.05));
  float drift = (time + blown * 6.0) * p_speed / 420.0;
  float patches = clouds(at - vec2(drift, 0.0)) * 0.6 + clouds(at * 1.7 - vec2(drift * 2.9, time * 0.02) + 11.0) * 0.4;
  float band = ramp(p_bandTop, p_bandBottom, vScreen.y + (patches - 0.5) * 0.3 * p_wisps);
  return vec4(p_color, 1.0) * clamp(band * mix(1.0, smoothstep(0.25, 0.75, patches) * 1.7, p_wisps), 0.0, 1.0);`,
);

// The returned alpha is 0, so with premultiplied blending the rays only add light and cover
// nothing. The noise depends on the direction from the source alone, which makes each ray
// straight. A p_length of 0.5 lets the light run out at 0.65 of the screen diagonal.
registerScreenShader(
  'Shafts',
  `vec2 fromSource = (vScreen - vec2(p_sourceX, p_sourceY)) * size + vec2(0.0, scroll.y * p_parallax);
  // Noise along a circle has no seam.
  vec2 around = normalize(fromSource) * p_rays * 0.9;
  float shift = time * p_speed * 0.12;
  float rays = smoothstep(0.3, 0.8, noise(around + shift) * 0.65 + noise(around * 2.3 - shift + 5.0) * 0.35);
  float reach = 1.0 - smoothstep(0.0, max(p_length, 0.01) * 1.3, length(fromSource) / length(size));
  float aboveBottom = 1.0 - ramp(p_fadeBottom - 0.45, p_fadeBottom, vScreen.y);
  return vec4(p_color * (pow(rays, max(p_sharpness, 0.1)) * 0.9 + 0.12) * reach * aboveBottom, 0.0);`,
);

// The order is back to front: gradient, aurora, glow at the horizon, glow around the body, then
// the body itself. Distances from the body are measured in its radius, so 1 is its edge, and the
// last 1.5 pixels are blended: with a p_bodySize of 30, from 0.95 to 1. Index 0 is whitened, index
// 1 gets darker patches. The alpha of 1 hides whatever lies behind.
registerScreenShader(
  'Sky',
  `vec2 at = vScreen + vec2(0.0, scroll.y * p_parallax / size.y);
  vec3 sky = mix(mix(p_topColor, p_middleColor, clamp(at.y / max(p_middle, 0.001), 0.0, 1.0)), p_horizonColor, ramp(p_middle - 0.1, p_horizon, at.y));

  float wave = p_auroraHeight + 0.06 + (noise(vec2(at.x * 2.5 + time * 0.05, time * 0.07)) - 0.5) * 0.28;
  float above = wave - at.y;
  float curtain = smoothstep(-0.035, 0.015, above) * exp(-max(above, 0.0) * 7.0) * (0.35 + 0.9 * clouds(vec2(at.x * 22.0 + wave * 20.0, time * 0.25)));
  sky += mix(p_auroraColor, p_auroraColor2, smoothstep(0.0, 0.2, above)) * curtain * p_aurora * 0.8;

  if (p_body > -0.5 && p_body < 1.5) {
    vec2 fromBody = (at - vec2(p_bodyX, p_bodyY)) * size / max(p_bodySize, 0.5);
    float radii = length(fromBody);
    vec2 fromHorizon = (at - vec2(p_bodyX, p_horizon)) * vec2(2.0, 4.5);
    sky = mix(sky, p_bodyColor, clamp(p_horizonGlow, 0.0, 1.0) * exp(-dot(fromHorizon, fromHorizon)));
    sky = mix(sky, p_bodyColor, clamp(p_glow, 0.0, 1.0) * exp(-max(radii - 1.0, 0.0) * 2.0 / max(p_glowSize, 0.1)));
    vec3 surface = p_body < 0.5 ? mix(p_bodyColor, vec3(1.0), 0.5) : p_bodyColor * (1.0 - 0.25 * smoothstep(0.45, 0.7, clouds(fromBody * 2.2 + 4.0)));
    sky = mix(sky, surface, 1.0 - smoothstep(1.0 - 1.5 / max(p_bodySize, 2.0), 1.0, radii));
  }
  return vec4(sky, 1.0);`,
);
