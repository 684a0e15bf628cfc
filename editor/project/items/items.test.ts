/*
 * Tests copying, pasting, adding and duplicating of project items, and copying and moving of
 * extensions, on projects made with the real core library. Scene trees are written as outlines: "A
 * Caves(B)" is a scene A followed by a folder Caves that holds a scene B. Most scene tests build a
 * project from such an outline, change it, and compare the outline that results. The clipboard is
 * shared by the tests, so each puts there what it relies on.
 */
import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard } from '@foundation/messageBoxes';
import { beforeAll, expect, test, vi } from 'vitest';
import { copyExtension, moveExtension, pasteExtension } from './extensions';
import { canPaste, copyNodes, getPasteLabel, pasteNodes } from './itemClipboard';
import { addItem, duplicateItem } from './itemEdits';
import { projectItemKinds } from './projectItemKinds';
import { findNodes, makeProjectWithScenes, writeOutline } from './testing/outline';

// Replaces the message boxes by mocks, so that reports of a damaged clipboard can be counted.
vi.mock('@foundation/messageBoxes');

beforeAll(() => {
  // The code under test reaches the core library through the global `vn`, so it must exist before
  // any test runs.
  globalThis.vn = createCoreLibrary();
});

const { scene } = projectItemKinds;

// Scene names are unique in the whole project, folder names only among their siblings. Caves
// pasted into Deep thus keeps its name while its scenes become B2 and C2, but Deep pasted beside
// Deep becomes Deep2.
test.each([
  { copied: 'A', into: 'Caves', at: 1, label: 'Paste "A"', gives: 'A Caves(B A2 Deep(C))' },
  {
    copied: 'Caves',
    into: 'Deep',
    at: 1,
    label: 'Paste "Caves"',
    gives: 'A Caves(B Deep(C Caves(B2 Deep(C2))))',
  },
  { copied: 'Deep', into: 'Caves', at: 2, label: 'Paste "Deep"', gives: 'A Caves(B Deep(C) Deep2(C2))' },
  { copied: 'C A', into: 'Caves', at: 0, label: 'Paste 2 items', gives: 'A Caves(C2 A2 B Deep(C))' },
])('$copied, pasted into $into, gets free names: $gives', ({ copied, into, at, label, gives }) => {
  const project = makeProjectWithScenes('A Caves(B Deep(C))');
  project.getLayout('A').setWindowDefaultTitle('Of A');
  copyNodes(scene, findNodes(project, copied));
  expect(getPasteLabel(scene)).toBe(label);
  const [folder] = findNodes(project, into);
  const pasted = pasteNodes(project, scene, { folder: folder!, position: at });
  // Counts only what was selected: a pasted folder is one node, whatever it holds.
  expect(pasted).toHaveLength(copied.split(' ').length);
  expect(writeOutline(project.getLayoutsRootFolder())).toBe(gives);
  // Shows that the content came along, not just the name. The capital A occurs in "A" and "C A",
  // but not in "Caves".
  if (copied.includes('A')) expect(project.getLayout('A2').getWindowDefaultTitle()).toBe('Of A');
});

// From a value that is no list to an item that fails only while it is being read.
test.each([
  ['what is no list', { items: 'A' }],
  [
    'nodes without a name or an item',
    { items: [null, { item: {} }, { name: 'X' }, { kind: 'item', name: 'Y' }] },
  ],
  ['items that are damaged', { items: [{ kind: 'item', name: 'X', item: { layers: 3 } }] }],
])('pasting leaves out %s, and says so once', (_what, content) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Calls add up over the rows of the table, and would break the check for a single report.
  vi.mocked(reportDamagedClipboard).mockClear();
  const project = makeProjectWithScenes('A');
  Clipboard.set(scene.clipboardKind, content);
  expect(pasteNodes(project, scene, { folder: project.getLayoutsRootFolder(), position: 0 })).toEqual([]);
  expect(reportDamagedClipboard).toHaveBeenCalledOnce();
  expect(writeOutline(project.getLayoutsRootFolder())).toBe('A');
  // The damaged scene is inserted before its record is read, so this proves that it was removed
  // again.
  expect(project.getLayoutsCount()).toBe(1);
});

test('a test that was copied in an extension can be pasted into the project', () => {
  const kind = projectItemKinds['gameplay-test'];
  const project = makeProjectWithScenes('');
  // Written by hand in the format for a single item, with the content under `test`, and not as a
  // list of nodes.
  Clipboard.set('Gameplay test', { name: 'Jumps', test: { name: 'Jumps', source: 'harness.log("hop")' } });
  expect([canPaste(kind), canPaste(scene), getPasteLabel(kind)]).toEqual([true, false, 'Paste "Jumps"']);
  pasteNodes(project, kind, { folder: kind.getRootFolder(project), position: 0 });
  expect(project.getTests().getTest('Jumps').getSource()).toBe('harness.log("hop")');
});

// The empty folders make the root's five children outnumber its two scenes, so a position counted
// in scenes would put the new one in the wrong place.
test('new items go to the end of their folder, complete', () => {
  const project = makeProjectWithScenes('X() Y() Z() A Caves(B)');
  const [caves] = findNodes(project, 'Caves');
  addItem(project, scene, 'New');
  // "New" is taken in the root folder, which makes this one New2 although it is in another folder.
  addItem(project, scene, 'New', caves!);
  expect(writeOutline(project.getLayoutsRootFolder())).toBe('X() Y() Z() A Caves(B New2) New');
  const effects = project.getLayout('New2').getLayerAt(0).getEffects();
  expect([effects.getEffectAt(0), effects.getEffectAt(1)].map((effect) => effect.getName())).toEqual([
    '3D Ambient Hemisphere Light',
    '3D Sun Light',
  ]);
});

// The duplicate is serialized and inserted directly, so what was copied before can still be
// pasted.
test('a duplicate of a scene is after it, and leaves the clipboard alone', () => {
  const project = makeProjectWithScenes('A Caves(B C)');
  Clipboard.set('Anything', 1);
  duplicateItem(project, scene, 'B');
  expect(writeOutline(project.getLayoutsRootFolder())).toBe('A Caves(B B2 C)');
  expect(Clipboard.has('Anything')).toBe(true);
});

test('a copy of an extension gets its own name, also in its events, and is no longer of the store', () => {
  const project = buildRichProject();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  harbor.setOrigin('varnoth-extension-store', 'Harbor');
  copyExtension(harbor, true);
  const copy = pasteExtension(project, 1)!;
  // The code stays trusted, as the copy was marked so and comes from this program's own clipboard.
  expect([copy.getName(), copy.getOriginName(), copy.isUntrusted]).toEqual(['Harbor2', '', false]);
  // "Harbor2::" doesn't match this pattern, so only references to the former name would fail it.
  expect(JSON.stringify(copy.save())).not.toMatch(/Harbor::/);

  const order = () => [0, 1].map((index) => project.getEventsFunctionsExtensionAt(index).getName());
  // The copy is at 1. Positions 1 and 2 are the gaps right before and after it, so neither moves
  // it.
  expect([moveExtension(project, copy, 1), moveExtension(project, copy, 2)]).toEqual([false, false]);
  expect([moveExtension(project, copy, 0), order()]).toEqual([true, ['Harbor2', 'Harbor']]);
  // From 0, the gap at 2 becomes index 1, because the extension leaves its old place first.
  expect([moveExtension(project, copy, 2), order()]).toEqual([true, ['Harbor', 'Harbor2']]);

  // It has scripts.
  copyExtension(harbor, false);
  expect(pasteExtension(project, 0)!.isUntrusted).toBe(true);
});
