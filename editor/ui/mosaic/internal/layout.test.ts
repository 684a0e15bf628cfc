/*
 * Checks the layout functions without rendering anything. Layouts are built with `row` and
 * `column`, passed through one or more operations, and mostly compared as the compact text from
 * `write`, which shows structure, shares and hidden sides at once.
 */
import { describe, expect, test } from 'vitest';
import {
  addPane,
  type EditorMosaicNode,
  getShare,
  getShownLayout,
  movePane,
  placePanes,
  removePane,
  setShare,
  togglePane,
} from './layout';

/** "a | b" beside each other, "a / b" above each other, with the share of the first in percent: "(a |20 b)". */
function write(layout: EditorMosaicNode | null): string {
  if (layout === null) return '';
  if (typeof layout === 'string') return layout;
  const { direction, splitPercentage = 50, first, second, firstHidden, secondHidden } = layout;
  // Hidden parts are still printed, in brackets, so a test can tell hiding from removing.
  const hide = (text: string, isHidden?: boolean) => (isHidden ? `[${text}]` : text);
  const sign = direction === 'row' ? '|' : '/';
  return `(${hide(write(first), firstHidden)} ${sign}${splitPercentage} ${hide(write(second), secondHidden)})`;
}

const row = (
  first: EditorMosaicNode,
  splitPercentage: number,
  second: EditorMosaicNode,
): EditorMosaicNode => ({
  direction: 'row',
  first,
  second,
  splitPercentage,
});
const column = (
  first: EditorMosaicNode,
  splitPercentage: number,
  second: EditorMosaicNode,
): EditorMosaicNode => ({
  direction: 'column',
  first,
  second,
  splitPercentage,
});

/**
 * Has a left, a right and a bottom stack around `center`, the one shape whose sizes `addPane`
 * keeps.
 */
const full = row('left', 15, row(column('center', 60, 'bottom'), 70, 'right'));

// Other shapes are rebuilt with the usual shares: `row('center', 60, 'right')` loses its 60 and
// gets 75.
describe('a pane is added', () => {
  test.each<[string, EditorMosaicNode, 'left' | 'right' | 'bottom', string]>([
    ['beside a central pane that is alone', 'center', 'right', '(center |75 new)'],
    [
      'under the one that is at the side',
      row('center', 60, 'right'),
      'right',
      '(center |75 (right /50 new))',
    ],
    ['below', 'center', 'bottom', '(center /75 new)'],
    [
      'to a full layout, which keeps its sizes',
      full,
      'left',
      '((left /50 new) |15 ((center /60 bottom) |70 right))',
    ],
    [
      'below, where what stood above comes first',
      column('above', 30, column('center', 50, 'below')),
      'bottom',
      '(center /75 (above |50 (below |50 new)))',
    ],
    [
      'to a layout without its central pane, which begins anew',
      row('a', 50, 'b'),
      'left',
      '(new |20 center)',
    ],
    [
      'under a hidden one, and is seen, as are whole stacks that were hidden',
      togglePane(togglePane(row(column('a', 40, 'b'), 20, row('center', 70, 'right')), 'b'), 'right'),
      'left',
      '((a /40 ([b] /50 new)) |20 (center |75 right))',
    ],
  ])('%s', (_title, layout, position, expected) => {
    expect(write(addPane(layout, 'center', 'new', position))).toBe(expected);
  });
});

test('the central pane comes back once, and leaves the others open', () => {
  expect(write(addPane(row('a', 50, 'b'), 'center', 'center', 'left'))).toBe('(center /75 (a |50 b))');
  // A layout that is just the central pane comes back as it is, not split with itself.
  expect(addPane('center', 'center', 'center', 'left')).toBe('center');
});

test('a hidden pane comes back to its old place', () => {
  // Hiding sets a flag on the parent split, so the 60 survives; the shown layout drops that split
  // and `center` fills its place.
  const hidden = togglePane(full, 'bottom');
  expect(write(hidden)).toBe('(left |15 ((center /60 [bottom]) |70 right))');
  expect(write(getShownLayout(hidden))).toBe('(left |15 (center |70 right))');
  expect(write(togglePane(hidden, 'bottom'))).toBe(write(full));
});

test.each([
  [row('a', 0, 'b'), 'a', '(a |20 b)'],
  [row('a', 100, 'b'), 'b', '(a |80 b)'],
])('a hidden pane without size gets one', (layout, name, expected) => {
  // The first toggle hides the pane, the second shows it. A share of 0 for the first side, or 100
  // when the second is wanted, would leave it invisible, so these become 20 and 80.
  expect(write(togglePane(togglePane(layout, name), name))).toBe(expected);
});

test('a layout without anything to show shows nothing', () => {
  expect(getShownLayout(togglePane(togglePane(row('a', 50, 'b'), 'a'), 'b'))).toBeNull();
});

test('the share of a pane is that of its side', () => {
  // The stored percentage is that of the first side: `right` is second in a split at 70, so its
  // share is 30.
  expect([getShare(full, 'left'), getShare(full, 'right'), getShare(full, 'missing')]).toEqual([15, 30, 0]);
  expect(getShare(setShare(full, 'right', 0), 'right')).toBe(0);
});

test('panes are closed and moved', () => {
  // The sibling takes the place of the parent split, while the splits further out keep 15 and 70.
  expect(write(removePane(full, 'center'))).toBe('(left |15 (bottom |70 right))');
  expect(removePane('center', 'center')).toBeNull();
  // The pane is taken out first, which collapses its old split at 70, and then halves its target.
  expect(write(movePane(full, 'right', 'center', 'top'))).toBe('(left |15 ((right /50 center) /60 bottom))');
  // Without a target the whole remaining layout is split, and the moved pane gets 25, written as
  // 75 for what comes first.
  expect(write(movePane(full, 'left', null, 'bottom'))).toBe('(((center /60 bottom) |70 right) /75 left)');
});

test('bounds are fractions of the whole layout', () => {
  // Boxes run from 0 to 100 and nested ones are scaled by their parents: `b` and `c` start at 20
  // and share the remaining width of 80.
  const { panes } = placePanes(row('a', 20, column('b', 50, 'c')));
  expect(panes).toEqual([
    { name: 'a', box: { left: 0, top: 0, width: 20, height: 100 } },
    { name: 'b', box: { left: 20, top: 0, width: 80, height: 50 } },
    { name: 'c', box: { left: 20, top: 50, width: 80, height: 50 } },
  ]);
});
