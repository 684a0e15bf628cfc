import { type PropertyDefault, readPropertyValues } from '@core/tables/propertyValues';
import { getEffectParameters, readColor } from '@runtime/engine';
import { makeShaderFilter, registerFilter, toRgb } from '@runtime/pixi';
import { colorGradeProperties, hazeProperties, vignetteProperties } from './internal/properties';

/** Each property is a uniform: `uRadius` for `radius`. */
function registerShader(name: string, rows: readonly PropertyDefault[], code: string): void {
  const toUniforms = (parameters?: Record<string, unknown>) =>
    Object.fromEntries(
      Object.entries(readPropertyValues(rows, parameters)).map(([key, value]) => [
        `u${key.replace(/./, (first) => first.toUpperCase())}`,
        typeof value === 'string' ? toRgb(readColor(value)) : Number(value),
      ]),
    );
  registerFilter(`Looks::${name}`, (_renderer, { objects }) => {
    const { filter, uniforms } = makeShaderFilter({ ...toUniforms(), isOnLayer: objects ? 1 : 0 }, code);
    return { filter, apply: (effect) => Object.assign(uniforms, toUniforms(getEffectParameters(effect))) };
  });
}

// On a layer it also covers transparent pixels, so one vignette on top darkens all the layers below.
registerShader(
  'Vignette',
  vignetteProperties,
  `vec3 shade(vec3 color, float alpha) {
    float fromCenter = length(vArea - 0.5) * sqrt(2.0);
    float edge = max(uSoftness, 0.001);
    float amount = clamp(uStrength * smoothstep(uRadius - edge, uRadius + edge * 0.5, fromCenter), 0.0, 1.0);
    veil = vec4(uColor, 1.0) * amount * (1.0 - alpha) * isOnLayer;
    return mix(color, uColor, amount);
  }`,
);

registerShader(
  'ColorGrade',
  colorGradeProperties,
  `vec3 shade(vec3 color, float alpha) {
    vec3 graded = color * uExposure * vec3(1.0 + uTemperature, 1.0, 1.0 - uTemperature);
    graded = (graded - 0.5) * uContrast + 0.5;
    float luma = clamp(getLuma(graded), 0.0, 1.0);
    graded = mix(vec3(luma), graded, uSaturation);
    vec3 tint = mix(uShadowTint, uHighlightTint, smoothstep(0.1, 0.9, luma + uBalance));
    graded *= mix(vec3(1.0), tint / max(getLuma(tint), 0.01), uToneStrength * 0.6);
    return mix(color, graded, uMix);
  }`,
);

registerShader(
  'Haze',
  hazeProperties,
  `vec3 shade(vec3 color, float alpha) {
    vec3 air = uColor * mix(1.0, 0.6 + 0.6 * getLuma(color), uShading);
    return mix(color, air, clamp(mix(uAmountTop, uAmountBottom, vArea.y), 0.0, 1.0)) * uBrightness;
  }`,
);
