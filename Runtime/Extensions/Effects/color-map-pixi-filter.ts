import { Filter, ImageSource, Texture, type TextureSource } from 'pixi.js';
import { registerEffect } from './internal/registerEffect';
import { ColorMapFilter } from './pixi-filters/filter-color-map';

const copies = {
  nearest: new WeakMap<TextureSource, Texture>(),
  linear: new WeakMap<TextureSource, Texture>(),
};

/** Sampling belongs to a texture, and the sprites and effects that show the same image each have their own. */
function getSampled({ source }: Texture, scaleMode: keyof typeof copies): Texture {
  const known = copies[scaleMode].get(source);
  if (known) return known;
  const { resource, alphaMode } = source;
  const copy = new Texture({
    source: new ImageSource({ resource, alphaMode, scaleMode, autoGenerateMipmaps: false }),
  });
  source.on('unload', () => copy.source.unload());
  copies[scaleMode].set(source, copy);
  return copy;
}

/** The filter would destroy its texture, which others use too. */
function makeFilter(): ColorMapFilter {
  const filter = new ColorMapFilter({ colorMap: Texture.WHITE });
  filter.destroy = Filter.prototype.destroy;
  return filter;
}

registerEffect('ColorMap', {
  make: makeFilter,
  apply(filter, { numbers, texts, booleans }, { images }) {
    const name = texts['colorMapTexture'];
    filter.mix = name ? (numbers['mix'] ?? 100) / 100 : 0;
    if (!name) return;
    const scaleMode = booleans['nearest'] ? 'nearest' : 'linear';
    const map = getSampled(images.get(name), scaleMode);
    filter.colorMap = map;
    // The filter has just set its own.
    map.source.scaleMode = scaleMode;
  },
});
