/*
 * Checks flattenTree by writing its rows as short texts, so that each case reads as a picture of
 * the tree under some options.
 */
import { expect, test } from 'vitest';
import { flattenTree } from './flattenTree';

interface Item {
  isRoot?: boolean;
  id: string;
  children?: Item[];
}

const items: Item[] = [
  {
    id: 'Enemies',
    children: [{ id: 'Bat' }, { id: 'Caves', children: [{ id: 'Big bat' }, { id: 'Slime' }] }],
  },
  { id: 'Empty', children: [] },
  { id: 'Player' },
];

/** Writes the rows as a text: "-" for each level, ">" for closed and "v" for open folders, "x" for locked ones. */
function show(options: Partial<Parameters<typeof flattenTree<Item>>[0]>) {
  // The defaults stand for no search and closed folders. The options are spread last, so that a
  // case only names what it changes.
  const rows = flattenTree<Item>({
    items,
    getItemId: ({ id }) => id,
    getItemName: ({ id }) => id,
    // Null makes a leaf, while an empty array still makes a folder: Empty gets an arrow and Player
    // none.
    getItemChildren: ({ children }) => children ?? null,
    searchText: '',
    openIds: new Set(),
    idsOpenedInSearch: new Set(),
    forceAllOpened: false,
    ...options,
  });
  return rows.map(({ name, depth, canHaveChildren, isCollapsed, isCollapseDisabled }) => {
    // The lock is tested first, so an "x" doesn't tell whether the folder is collapsed.
    const state = !canHaveChildren ? '' : isCollapseDisabled ? 'x' : isCollapsed ? '>' : 'v';
    return `${'-'.repeat(depth)}${state}${name}`;
  });
}

// For "BAT", Bat and Big bat are found whatever their case. Enemies and Caves stay as the way to
// them, locked, while Slime, Empty and Player go. For "cav", Caves itself is found, so it can be
// opened by hand and then shows Slime too.
test.each<[string, Parameters<typeof show>[0], string[]]>([
  ['closed folders hide their content', {}, ['>Enemies', '>Empty', 'Player']],
  [
    'open folders show it',
    { openIds: new Set(['Enemies']) },
    ['vEnemies', '-Bat', '->Caves', '>Empty', 'Player'],
  ],
  [
    'all folders can be kept open',
    { forceAllOpened: true },
    ['vEnemies', '-Bat', '-vCaves', '--Big bat', '--Slime', 'vEmpty', 'Player'],
  ],
  [
    'a search shows what it finds in its folders',
    { searchText: 'BAT' },
    ['xEnemies', '-Bat', '-xCaves', '--Big bat'],
  ],
  [
    'and hides nothing while all folders are kept open',
    { searchText: 'BAT', forceAllOpened: true },
    ['xEnemies', '-Bat', '-xCaves', '--Big bat', '--Slime', '>Empty', 'Player'],
  ],
  ['a folder found by its name is closed', { searchText: 'cav' }, ['xEnemies', '->Caves']],
  [
    'and shows everything inside once it is opened',
    { searchText: 'cav', idsOpenedInSearch: new Set(['Caves']) },
    ['xEnemies', '-vCaves', '--Big bat', '--Slime'],
  ],
])('%s', (_title, options, expected) => {
  expect(show(options)).toEqual(expected);
});
