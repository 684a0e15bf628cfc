/*
 * Shifts pixels by the colors of a map image, with a shader written here. Changed parameters go
 * into the uniforms and resources of the one filter, so it never has to be made again.
 */
import { makeShaderFilter, registerFilter } from '@runtime/pixi';
import { Texture } from 'pixi.js';

// The map repeats over the area. Its red and green move the pixel; middle grey leaves it in place.
const code = `
  uniform vec4 uInputSize;
  uniform vec4 uInputClamp;
  vec2 getSamplePosition() {
    vec2 shift = texture(map, fract(vTextureCoord * uInputSize.xy / mapSize)).rg - 0.5;
    return clamp(vTextureCoord + shift * scale * uInputSize.zw, uInputClamp.xy, uInputClamp.zw);
  }
  #define SAMPLE_POSITION getSamplePosition()
  vec3 shade(vec3 color, float alpha) { return color; }
`;

registerFilter('Effects::Displacement', ({ images }) => {
  const { filter, uniforms } = makeShaderFilter({ scale: [0, 0], mapSize: [1, 1] }, code, {
    map: Texture.WHITE.source,
  });
  return {
    filter,
    apply({ numbers: { scaleX = 20, scaleY = 20 }, texts: { displacementMapTexture } }) {
      const map = displacementMapTexture ? images.get(displacementMapTexture) : null;
      // Without a map the scale is zero, so the white placeholder shifts nothing.
      uniforms.scale = map ? [scaleX, scaleY] : [0, 0];
      // A channel less 0.5 is at most 0.5 either way, so a scale of 20 shifts by up to 10 pixels.
      filter.padding = Math.max(Math.abs(scaleX), Math.abs(scaleY)) / 2;
      if (!map) return;
      uniforms.mapSize = [map.width, map.height];
      filter.resources['map'] = map.source;
    },
  };
});
