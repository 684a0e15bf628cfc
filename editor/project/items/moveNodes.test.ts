/*
 * Tests moving nodes within the folder tree of the scenes: where a drop puts them, which drops are
 * refused, and which folders are offered as destinations. Projects are built from outlines, in
 * which parentheses hold the content of a folder. The first test also checks that the flat list of
 * scenes follows the tree once it is synchronized.
 */
import { createCoreLibrary } from '@core/initialize';
import {
  canMoveNodesTo,
  getDropPlace,
  getTopMostNodes,
  listDestinations,
  moveNodes,
} from '@editor/project/folders';
import type { TreeDropPosition } from '@ui/tree/TreeViewItem';
import { beforeAll, expect, test } from 'vitest';
import { synchronizeSceneOrder } from './ProjectItemNode';
import { findNodes, makeProjectWithScenes, writeOutline, writeSceneList } from './testing/outline';

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
});

test.each<[moved: string, where: TreeDropPosition, target: string, gives: string]>([
  ['A', 'before', 'D', 'Caves(B Deep(C)) A D E'],
  ['A', 'after', 'D', 'Caves(B Deep(C)) D A E'],
  ['E', 'before', 'D', 'A Caves(B Deep(C)) E D'],
  ['E', 'after', 'A', 'A E Caves(B Deep(C)) D'],
  ['D', 'after', 'Caves', 'A Caves(B Deep(C)) D E'],
  ['D', 'inside', 'Caves', 'A Caves(D B Deep(C)) E'],
  ['Deep', 'inside', 'Caves', 'A Caves(Deep(C) B) D E'],
  ['C', 'after', 'B', 'A Caves(B C Deep()) D E'],
  ['Caves', 'after', 'E', 'A D E Caves(B Deep(C))'],
  // Several keep the order in which they were selected, wherever they come from.
  ['E A', 'after', 'D', 'Caves(B Deep(C)) D E A'],
  ['A D', 'before', 'E', 'Caves(B Deep(C)) A D E'],
  ['C E A', 'before', 'B', 'Caves(C E A B Deep()) D'],
  ['A C', 'inside', 'Caves', 'Caves(A C B Deep()) D E'],
  // What is in a selected folder goes with it.
  ['Caves B C', 'after', 'D', 'A D Caves(B Deep(C)) E'],
])('%s, dropped %s %s, gives %s', (moved, where, target, gives) => {
  const project = makeProjectWithScenes('A Caves(B Deep(C)) D E');
  // Nodes inside of a selected folder are dropped from the selection first: "Caves B C" moves
  // Caves alone, which keeps B and C where they are in it.
  moveNodes(getTopMostNodes(findNodes(project, moved)), getDropPlace(findNodes(project, target)[0]!, where));
  expect(writeOutline(project.getLayoutsRootFolder())).toBe(gives);
  // The tree and the list of scenes are two separate orders, so the list is brought in line before
  // it is compared.
  synchronizeSceneOrder(project);
  // Strips the folders from the outline to get the expected list: "A Caves(B C Deep()) D E"
  // becomes "A B C D E". An empty folder leaves a double space, which the second replacement
  // closes.
  expect(writeSceneList(project)).toBe(gives.replace(/\w+\(|\)/g, '').replace(/ +/g, ' '));
});

// A folder can't go into itself or beside something within it, and nothing can go to itself. One
// such node is enough to refuse the whole selection: A could go to C, but "A Deep" can't.
test.each([
  ['Caves', 'Deep', false],
  ['Caves', 'C', false],
  ['A', 'A', false],
  ['A Deep', 'C', false],
  ['C', 'Caves', true],
  ['Deep', 'B', true],
])('%s can go to %s: %s', (moved, target, can) => {
  const project = makeProjectWithScenes('A Caves(B Deep(C)) D');
  expect(canMoveNodesTo(findNodes(project, moved), findNodes(project, target)[0]!)).toBe(can);
});

// Parentheses mark the folder that the nodes are in now. B and A have different parents, so none
// is marked. Selected folders are left out along with their subfolders, which is why Caves isn't
// offered "Caves > Deep".
test.each([
  ['Caves', '(root) | Sea | Sea > Reef'],
  ['B', 'root | (Caves) | Caves > Deep | Sea | Sea > Reef'],
  ['B A', 'root | Caves | Caves > Deep | Sea | Sea > Reef'],
  ['Deep Reef', 'root | Caves | Sea'],
])('%s can be moved to the folders %s', (moved, folders) => {
  const project = makeProjectWithScenes('A Caves(B Deep(C)) Sea(Reef())');
  const destinations = listDestinations(project.getLayoutsRootFolder(), findNodes(project, moved));
  // The root has an empty path, and is written as "root" here.
  const names = destinations.map(({ path, isCurrent }) =>
    isCurrent ? `(${path || 'root'})` : path || 'root',
  );
  expect(names.join(' | ')).toBe(folders);
});
