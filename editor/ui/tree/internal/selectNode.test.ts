/*
 * Runs selectNode over a flat list of five rows, the first a section header, and checks the
 * selection that results. The helper click plays a sequence of clicks and feeds the selection and
 * anchor of each change into the next call, as a caller has to. The table covers clicks with
 * several rows allowed; two further tests call selectNode directly, for a range across the header
 * and for single selection.
 */
import { expect, test } from 'vitest';
import type { TreeNode } from './flattenTree';
import { type SelectionAnchor, type SelectionChange, selectNode } from './selectNode';

interface Item {
  id: string;
  isRoot?: boolean;
}

const items: Item[] = [{ id: 'Scenes', isRoot: true }, { id: 'a' }, { id: 'b' }, { id: 'c' }, { id: 'd' }];
const nodes = items.map(
  (item): TreeNode<Item> => ({
    item,
    id: item.id,
    name: item.id,
    depth: 0,
    hasChildren: false,
    canHaveChildren: false,
    isCollapsed: false,
    isCollapseDisabled: false,
  }),
);
/**
 * Splits the string into characters, so it reaches only rows with one-letter ids, not the header.
 */
const find = (ids: string) => [...ids].map((id) => items.find((item) => item.id === id)!);
const write = (chosen: Item[]) => chosen.map(({ id }) => id).join('');

/** Clicks one row after the other: "b", "b+" with Ctrl held, "b*" with Shift held. */
function click(clicks: string[], { multiSelect = true, selected = '' } = {}) {
  let selectedItems = find(selected);
  let anchor: SelectionAnchor<Item> | null = null;
  let removed = '';
  // Destructuring a string takes its characters: "b+" gives the id "b" and the key "+", while "b"
  // leaves the key undefined and so counts as exclusive.
  for (const [id, key] of clicks) {
    const node = nodes.find((node) => node.id === id)!;
    const change: SelectionChange<Item> | null = selectNode(
      node,
      { exclusive: key !== '+', extendFromAnchor: key === '*' },
      { nodes, selectedItems, anchor, multiSelect, getItemId: (item) => item.id },
    );
    if (!change) continue;
    selectedItems = change.selection;
    anchor = change.anchor;
    removed = write(change.removed);
  }
  return [write(selectedItems), removed];
}

test.each([
  { clicks: ['a', 'b'], gives: ['b', ''] },
  { clicks: ['a', 'b+'], gives: ['ab', ''] },
  { clicks: ['a', 'b+', 'a+'], gives: ['b', 'a'] },
  { clicks: ['a', 'b+', 'a'], gives: ['a', ''] },
  { clicks: ['b', 'd*'], gives: ['bcd', ''] },
  { clicks: ['b', 'd*', 'a*'], gives: ['ab', ''] },
  // What was chosen before the range stays, the range comes after it.
  { clicks: ['a', 'c+', 'd*'], gives: ['acd', ''] },
  // Without a start there is no range.
  { clicks: ['c*'], gives: ['c', ''] },
])('clicks on $clicks select $gives', ({ clicks, gives }) => {
  expect(click(clicks)).toEqual(gives);
});

test('a range leaves out the headers of sections', () => {
  // The anchor is on the header at index 0 and the click on index 2, so the slice holds three rows
  // and the filter leaves "a" and "b".
  const anchor = { id: 'Scenes', base: [] };
  const input = { nodes, selectedItems: [], anchor, multiSelect: true, getItemId: (item: Item) => item.id };
  expect(selectNode(nodes[2]!, { exclusive: true, extendFromAnchor: true }, input)?.selection).toEqual(
    find('ab'),
  );
});

test('where one row can be selected, selecting it again changes nothing', () => {
  const input = {
    nodes,
    selectedItems: find('a'),
    anchor: null,
    multiSelect: false,
    getItemId: (item: Item) => item.id,
  };
  // With multiSelect off neither wish matters: the selected row isn't toggled off, and no range is
  // made.
  const wish = { exclusive: false, extendFromAnchor: true };
  expect(selectNode(nodes[1]!, wish, input)).toBeNull();
  expect(selectNode(nodes[2]!, wish, input)?.selection).toEqual(find('b'));
});
