// @vitest-environment happy-dom

import type { AssetShortHeader } from '@editor/services/asset';
import { screen, waitFor } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { afterEach, expect, test } from 'vitest';
import { stores } from '../stores';
import { AssetGrid } from './AssetGrid';

/**
 * There must be more than the 25 that the grid renders at first, or the first count below couldn't
 * be smaller.
 */
const assets = Array.from(
  { length: 60 },
  (_, index): Partial<AssetShortHeader> => ({ name: `Tree ${index}`, tags: [], previewImageUrls: [] }),
) as AssetShortHeader[];

const openGrid = () => renderWidget(<AssetGrid noScroll assets={assets} onOpenDetails={() => {}} />);
const countCards = () => screen.getAllByRole('button').length;

// The navigator is shared, so a page left open here would reach later tests.
afterEach(() => stores.navigator.openHome());

test('the assets out of view follow a moment later, unless the user comes back to them', async () => {
  const { unmount } = openGrid();
  expect(countCards()).toBeLessThan(assets.length);
  await waitFor(() => expect(countCards()).toBe(assets.length));
  unmount();

  const { navigator } = stores;
  navigator.openSearchResultPage();
  // Stands in for a page scrolled down to 900. Leaving it and coming back makes the next grid
  // start at a position above zero.
  navigator.followScrolling(() => 900);
  navigator.openTagPage('trees');
  navigator.backToPreviousPage();
  openGrid();
  // No `waitFor` here: all cards must be there in the first render, without the pause.
  expect(countCards()).toBe(assets.length);
});
