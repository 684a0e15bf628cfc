import type { AssetShortHeader } from '@editor/services/asset';
import { expect, it } from 'vitest';
import { getAssetShortHeadersToDisplay, getAssetSubFolderTags } from './assetFolders';

const asset = (...tags: string[]) => ({ tags }) as AssetShortHeader;

it.each([
  [
    ['Pack', 'Walls'],
    [asset('Pack', 'Walls', 'Stone', 'Grey'), asset('Pack', 'Walls', 'Wood', 'Grey')],
    ['Stone', 'Wood'],
  ],
  [
    ['Pack', 'Walls', 'Walls'],
    [asset('Pack', 'Walls', 'Walls', 'Big'), asset('Pack', 'Walls', 'Walls', 'Small')],
    ['Big', 'Small'],
  ],
  [['Pack'], [asset('Pack'), asset('Other', 'Wood')], []],
])('the folder %j has the folders of its tags', (folders, assets, found) => {
  expect(getAssetSubFolderTags(assets, folders)).toEqual(found);
});

it('shows a folder in pages of sixty', () => {
  const assets = [...Array.from({ length: 61 }, () => asset('Pack', 'Walls')), asset('Pack', 'Trees')];
  const count = (page: number) => getAssetShortHeadersToDisplay(assets, ['Pack', 'Walls'], page).length;
  expect([count(0), count(1), count(2)]).toEqual([60, 1, 0]);
});
