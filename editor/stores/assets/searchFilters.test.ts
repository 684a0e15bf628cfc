import { createCoreLibrary } from '@core/initialize';
import type { AssetShortHeader } from '@editor/services/asset';
import { hexNumberToRgbColor } from '@foundation/colors';
import type { SearchFilter } from '@ui/search/TagFilter';
import { expect, it } from 'vitest';
import {
  AnimatedFilter,
  AssetSwappingFilter,
  ColorFilter,
  DimensionFilter,
  LicenseFilter,
  ObjectTypeFilter,
  SimilarAssetFilter,
} from './searchFilters';

globalThis.vn = createCoreLibrary();

const asset = (more: Partial<AssetShortHeader> = {}): AssetShortHeader => ({
  id: '1',
  name: 'Chest',
  shortDescription: '',
  objectType: 'sprite',
  tags: ['rogue', 'top-down', 'chest'],
  previewImageUrls: [],
  license: 'CC0 (public domain)',
  width: 32,
  height: 32,
  maxFramesCount: 1,
  animationsCount: 1,
  dominantColors: [0xff0000],
  ...more,
});
const other = (more: Partial<AssetShortHeader> = {}) => asset({ id: '2', ...more });
const red = hexNumberToRgbColor(0xff0000);

it.each<[string, SearchFilter<AssetShortHeader>, AssetShortHeader, number]>([
  ['a still picture', new AnimatedFilter(true), asset(), 0],
  ['two frames', new AnimatedFilter(true), asset({ maxFramesCount: 2 }), 1],
  ['a single animation', new AnimatedFilter(false, true), asset({ maxFramesCount: 2 }), 0],
  ['one side in range', new DimensionFilter(64), asset({ width: 4096, height: 100 }), 1],
  ['more than the open end', new DimensionFilter(64), asset({ width: 4096, height: 4096 }), 1],
  ['more than the range', new DimensionFilter(64, 512), asset({ width: 4096, height: 4096 }), 0],
  ['an unknown size', new DimensionFilter(64, 512), asset({ width: undefined }), 1],
  ['another type', new ObjectTypeFilter(new Set(['tiled'])), asset(), 0],
  ['a license that asks for credits', new LicenseFilter(true), asset({ license: 'CC-BY 4.0' }), 0],
  ['the very colour', new ColorFilter(red), asset(), 1],
  ['no colour', new ColorFilter(red), asset({ dominantColors: [] }), Number.MIN_VALUE],
  ['the opposite colour', new ColorFilter(red), asset({ dominantColors: [0x00ffff] }), 1 / 3],
  ['itself', new SimilarAssetFilter(asset()), asset(), 0],
  ['the like', new SimilarAssetFilter(asset()), other(), 1],
  ['another viewpoint', new SimilarAssetFilter(asset()), other({ tags: ['isometric'] }), 0],
  ['thrice the area', new SimilarAssetFilter(asset()), other({ width: 96 }), 0],
  ['an animation', new SimilarAssetFilter(asset()), other({ maxFramesCount: 5 }), 0],
])('rates %s', (_what, filter, candidate, pertinence) => {
  expect(filter.getPertinence(candidate)).toBeCloseTo(pertinence);
  expect(filter.getPertinence(candidate) === 0).toBe(pertinence === 0);
});

it('ranks by what an object can be replaced', () => {
  const project = new vn.Project();
  const object = project.getObjects().insertNewObject(project, 'Sprite', 'Chest', 0);
  const rate = (candidate: AssetShortHeader) =>
    new AssetSwappingFilter(object, asset()).getPertinence(candidate);
  expect(rate(other({ width: 64, height: 64 }))).toBeCloseTo(0.9625);
  expect(rate(other({ objectType: 'tiled' }))).toBe(0);
  expect(rate(other({ tags: ['rogue', 'isometric'] }))).toBeCloseTo(0.8 * 0.8);
  expect(new AssetSwappingFilter().getPertinence(other())).toBe(1);
});
