/*
 * Checks how names become slugs and in which order a link is matched with packs.
 */
import type { AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import { expect, it } from 'vitest';
import { findAssetPackBySlug, toUserFriendlySlugPart } from './productSlugs';

// Dots and hyphens turn into spaces before spaces turn into hyphens. Two spaces thus give two
// hyphens, and "é", which is not replaced, is dropped.
it.each([
  ['Top-Down Tiles 1.2', 'top-down-tiles-1-2'],
  ['Über Weiß Pack', 'ueber-weiss-pack'],
  [' Space  Shooter!', 'space--shooter'],
  ['Café Kit', 'caf-kit'],
])('turns "%s" into "%s"', (name, slug) => expect(toUserFriendlySlugPart(name)).toBe(slug));

it('finds the pack of a link, those of the user first', () => {
  const id = '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01';
  const received = [{ id, name: 'Space' }] as PrivateAssetPack[];
  const free = [{ name: 'Space', tag: 'space shooter' }] as AssetStorePack[];
  // Only the last 36 characters count, so any words may precede the id.
  expect(findAssetPackBySlug(`whatever-${id}`, received, free)).toBe(received[0]);
  expect(findAssetPackBySlug('space-space-shooter', received, free)).toBe(free[0]);
  expect(findAssetPackBySlug('gone', received, free)).toBe(undefined);
});
