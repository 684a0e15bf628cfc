/** When more are on the screen, those nearest to its center shine. */
export const maxLights = 32;

/**
 * Makes room for four numbers per light, 128 in all, to match the vec4 arrays that the shader
 * indexes by light: the light at index 2 owns the numbers 8 to 11 in each list. Each uniform needs
 * a list of its own, hence a function and not a shared array. Entries from lightCount on are not
 * read, as the loop stops there.
 */
const makeList = () => new Array<number>(maxLights * 4).fill(0);

/** Positions and lengths are in pixels of the screen. */
export const makeLightingUniforms = () => ({
  ambient: [1, 1, 1],
  lightCount: 0,
  /** x, y, radius, height */
  lightPlaces: makeList(),
  /** red, green, blue, falloff */
  lightColors: makeList(),
  /** halo, casts shadows, rotation of its layer */
  lightOptions: makeList(),
  shadowSteps: 1,
  shadowSoftness: 0,
  normalStrength: 1,
  autoRelief: 0,
  bands: 0,
  glow: 0,
  hasNormals: 0,
  hasEmission: 0,
  screenSize: [1, 1],
});

/**
 * Sums the ambient light and each light in reach, then multiplies the color by it. Halfway to the
 * radius, a falloff of 1 gives 0.5; with 2 bands, 0.7 becomes floor(1.9) / 2 = 0.5. Shadows are
 * looked up by direction, less the layer's rotation, plus half a step to hit the middle of a
 * texel. Seven taps soften them: the outer ones lie shadowSoftness pixels of arc to either side,
 * and the minimum of 16 keeps this bounded close to the light. Emitted color is taken out before
 * lighting and added back after, so it stays unlit and isn't counted twice.
 */
export const lightingShader = `
  uniform vec4 uInputSize;
  uniform vec4 uOutputFrame;

  float getHeight(vec2 offset) {
    vec4 pixel = texture(uTexture, vTextureCoord + offset * uInputSize.zw);
    return getLuma(pixel.rgb) * 0.6 + pixel.a * 0.4;
  }

  vec3 getNormal(vec2 screen) {
    vec2 slope = vec2(getHeight(vec2(-1.5, 0.0)) - getHeight(vec2(1.5, 0.0)), getHeight(vec2(0.0, -1.5)) - getHeight(vec2(0.0, 1.5)));
    slope *= autoRelief * 4.0;
    // Where there is no normal map, the texture is black. Green points up.
    vec3 mapped = texture(normals, screen).rgb * hasNormals;
    if (mapped.b > 0.45) slope = (mapped.rg * 2.0 - 1.0) * vec2(1.0, -1.0) / max(mapped.b * 2.0 - 1.0, 0.2) * normalStrength;
    return normalize(vec3(slope, 1.0));
  }

  // Each light has a row of the shadow texture: how far it reaches in each direction, as a share of its radius.
  float getVisibility(float row, float turn, float part, float spread, float depth) {
    float visible = 0.0;
    for (int tap = -3; tap <= 3; tap++) {
      vec2 stored = texture(shadows, vec2(fract(turn + float(tap) * spread), row)).rg;
      float reach = stored.r + stored.g / 255.0;
      visible += 1.0 - smoothstep(reach, reach + depth, part);
    }
    return visible / 7.0;
  }

  vec3 shade(vec3 color, float alpha) {
    vec2 here = vArea * uOutputFrame.zw + uOutputFrame.xy;
    vec2 screen = here / screenSize;
    vec3 normal = getNormal(screen);
    vec3 light = ambient;
    for (int i = 0; i < ${maxLights}; i++) {
      if (float(i) >= lightCount) break;
      vec4 place = lightPlaces[i];
      vec2 fromLight = here - place.xy;
      float distance = length(fromLight);
      float part = distance / place.z;
      if (part >= 1.0) continue;
      float amount = pow(1.0 - part, lightColors[i].a);
      if (lightOptions[i].y > 0.5) {
        float turn = (atan(fromLight.y, fromLight.x) - lightOptions[i].z) / 6.2831853 + 0.5 / shadowSteps;
        float spread = shadowSoftness / max(distance, 16.0) / 6.2831853 / 3.0;
        amount *= getVisibility((float(i) + 0.5) / ${maxLights}.0, turn, part, spread, (shadowSoftness + 1.0) / place.z);
      }
      // Relative to a flat surface, so that the height changes the relief and not the brightness.
      vec3 toLight = normalize(vec3(-fromLight, place.w));
      float relief = clamp(1.0 + (dot(normal, toLight) - toLight.z) * 1.5, 0.0, 2.0);
      if (bands >= 1.0) amount = floor(amount * bands + 0.5) / bands;
      light += lightColors[i].rgb * amount * relief;
      veil.rgb += lightColors[i].rgb * amount * amount * lightOptions[i].x;
    }
    vec3 emitted = texture(emission, screen).rgb * hasEmission / max(alpha, 0.0001);
    veil.rgb += texture(blurredEmission, screen).rgb * glow * hasEmission;
    return (color - min(emitted, color)) * light + emitted;
  }
`;
