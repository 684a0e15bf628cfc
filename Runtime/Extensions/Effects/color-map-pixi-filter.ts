import { Filter, Texture } from 'pixi.js';
import { registerEffect } from './internal/registerEffect';
import { ColorMapFilter } from './pixi-filters/filter-color-map';

/** The filter would destroy its texture, which belongs to the game. */
function makeFilter(): ColorMapFilter {
  const filter = new ColorMapFilter({ colorMap: Texture.WHITE });
  filter.destroy = Filter.prototype.destroy;
  return filter;
}

registerEffect('ColorMap', {
  make: makeFilter,
  booleans: ['nearest'],
  apply(filter, { numbers, texts }, { images }) {
    const name = texts['colorMapTexture'];
    if (name) filter.colorMap = images.get(name);
    filter.mix = name ? (numbers['mix'] ?? 100) / 100 : 0;
  },
});
