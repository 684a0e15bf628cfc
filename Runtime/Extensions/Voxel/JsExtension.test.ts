/*
 * Checks which property texts a voxel world accepts when its content is empty, and what it shows
 * afterwards.
 */
import type { ObjectJsImplementation } from '@core/library';
import { expect, test } from 'vitest';
import { makeSmallVoxelGame } from '../../testing/smallVoxelGame';

// A refused text leaves the default in place: `Flat` has the wrong case, so `hills` is shown. For
// `caves`, `yes` is accepted but counts as false.
test.each([
  ['terrainStyle', 'flat', true, 'flat'],
  ['terrainStyle', 'Flat', false, 'hills'],
  ['seed', '42.9', true, '42.9'],
  ['seed', 'abc', false, '1234'],
  ['caves', 'true', true, 'true'],
  ['caves', 'yes', true, 'false'],
])('%s set to %s, in content that lacks it', (name, text, isAccepted, shown) => {
  const world = makeSmallVoxelGame({})
    .getLayout('Events')
    .getObjects()
    .getObject('World')
    .getConfiguration() as ObjectJsImplementation;
  expect(world.updateProperty(name, text)).toBe(isAccepted);
  expect(world.getProperties().get(name).getValue()).toBe(shown);
});
