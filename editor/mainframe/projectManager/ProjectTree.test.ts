/*
 * Tests the operations of the project manager without rendering it. The show function builds a
 * project from a short outline, with a test frame and a ProjectTree whose screen merely records
 * what was selected and renamed. The tests then find rows by name, run bulk actions or menu
 * entries on them, and compare the scenes written back as an outline. Confirmations are answered
 * from a queue in the test frame, which also records the questions. The rows are made again at
 * each lookup, so they show the project as it is at that moment.
 */
import { createCoreLibrary } from '@core/initialize';
import {
  type ExtensionRegistry,
  type ExtensionShortHeader,
  extensionStore,
} from '@editor/extensions/install/ExtensionStoreContext';
import { storeOriginName } from '@editor/project/extensions';
import { makeProjectWithScenes, writeOutline } from '@editor/project/items/testing/outline';
import { Clipboard } from '@foundation/Clipboard';
import type { TreeDropPosition } from '@ui/tree/TreeViewItem';
import { beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import { makeWorkbench } from '../providers/makeWorkbench';
import { cutSelection, deleteSelection, dropSelection, groupSelectionInFolder } from './bulkActions';
import { makeProjectTreeItems } from './makeProjectTreeItems';
import { ProjectTree } from './ProjectTree';
import type { ProjectTreeItem } from './rows/ProjectTreeItem';
import { canDropSelection, limitSelection, withoutItemsInside } from './selection';

// One core library serves all the tests, while show gives each of them its own project.
beforeAll(() => {
  globalThis.vn = createCoreLibrary();
});

/**
 * Replaced by show. Its answers are queued before a question comes up, and its asked list holds
 * the labels of the questions that did.
 */
let testFrame: ReturnType<typeof makeTestFrame>;
let tree: ProjectTree;
/** The row that was selected from outside, and the one whose name is being typed. */
let selected: string | null | undefined;
let renamed: string | undefined;

/** "A Caves(B) + Rain Wind + Swim": scenes, external events and extensions. */
function show(text: string): void {
  // "A Caves(B Deep(C)) D + Rain + Swim Run" gives the scenes A, B, C and D in their folders, one
  // external events sheet and two extensions. Parts left out at the end count as empty, and a part
  // without words matches null, hence the empty lists below.
  const [scenes, externalEvents = '', extensions = ''] = text.split(' + ');
  const project = makeProjectWithScenes(scenes!);
  // The position 1000 lies beyond the end, so the names keep the order in which they are written.
  for (const name of externalEvents.match(/\w+/g) ?? []) project.insertNewExternalEvents(name, 1000);
  for (const name of extensions.match(/\w+/g) ?? []) project.insertNewEventsFunctionsExtension(name, 1000);
  testFrame = makeTestFrame([]);
  const { frame } = testFrame;
  frame.store.update({ currentProject: project });
  // Undefined means that the screen was not called since show, which the tests tell apart from
  // null.
  [selected, renamed] = [undefined, undefined];
  tree = new ProjectTree(project, frame, makeWorkbench(frame), {
    reveal: (id) => {
      // The name is looked up right now, among fresh rows, so an item must already be in the
      // project when its renaming starts.
      renamed = getName(id);
    },
    drawAttentionTo() {},
    openGameDashboard() {},
    select: (id) => {
      // Null is kept as null: the selection was cleared, which is not the same as left alone.
      selected = id && getName(id);
    },
  });
}

/**
 * Flattens the rows with a parent before its children. Called without an argument, it makes the
 * rows anew.
 */
const listItems = (items = makeProjectTreeItems(tree)): ProjectTreeItem[] =>
  items.flatMap((item) => [item, ...listItems(item.children ?? [])]);
const getName = (id: string) =>
  listItems()
    .find(({ content }) => content.getId() === id)
    ?.content.getName();
/**
 * Gives the rows in the order of the names, not of the tree. Rows without a root id are passed
 * over, so a header cannot be taken for an item. A name that does not exist gives undefined in
 * spite of the type.
 */
const find = (names: string) =>
  (names.match(/\w+/g) ?? []).map(
    (name) => listItems().find(({ content }) => content.getName() === name && content.getRootId())!,
  );
const write = (items: ProjectTreeItem[]) => items.map(({ content }) => content.getName()).join(' ');
const getScenes = () => writeOutline(tree.project.getLayoutsRootFolder());

describe('A selection', () => {
  beforeEach(() => show('A Caves(B Deep(C)) D + Rain + Swim Run'));

  it.each([
    ['stays in its section', 'A D Rain', '', 'A D'],
    ['loses what lies in a folder that leaves it', 'A B C D', 'Caves', 'A D'],
    ['can be of extensions', 'Swim Run', '', 'Swim Run'],
    ['can be empty', '', 'A', ''],
  ])('%s', (_, clicked, removed, gives) => {
    // The first argument is what was clicked, the second what leaves the selection. In the second
    // case Caves takes B with it, and also C, which lies one folder deeper.
    expect(write(limitSelection(find(clicked), find(removed))!)).toBe(gives);
  });

  it('never has the header of a section, and loses what a closed row hides', () => {
    // Index 1 is the section of the scenes, after the settings.
    const header = makeProjectTreeItems(tree)[1]!;
    expect(limitSelection([header], [])).toBeNull();
    expect(write(withoutItemsInside(find('A C Rain'), header))).toBe('Rain');
    // C lies inside Deep and is dropped from the selection, while Deep itself stays.
    expect(write(withoutItemsInside(find('A C Deep'), find('Deep')[0]!))).toBe('A Deep');
  });
});

describe('What is dropped', () => {
  beforeEach(() => show('A Caves(B Deep(C)) D + Rain + Swim Run Fly'));

  // Null stands for a refused drop. A folder cannot go into itself or its own subfolders, and one
  // such folder makes the whole selection fail, as with "A Caves" after B. Scenes cannot leave
  // their section either.
  it.each<[selection: string, where: TreeDropPosition, target: string, gives: string | null]>([
    ['A', 'inside', 'Caves', 'Caves(A B Deep(C)) D'],
    ['A D', 'after', 'C', 'Caves(B Deep(C A D))'],
    ['Caves', 'inside', 'Deep', null],
    ['A Caves', 'after', 'B', null],
    ['A', 'after', 'Rain', null],
    ['A', 'after', 'Swim', null],
  ])('%s, %s %s, gives %s', (selection, where, target, gives) => {
    const [targetItem] = find(target);
    expect(canDropSelection(find(selection), targetItem!)).toBe(gives !== null);
    // Called for refused drops too, to show that dropSelection checks for itself and leaves the
    // scenes as they were.
    dropSelection(tree, find(selection), targetItem!, where);
    expect(getScenes()).toBe(gives ?? 'A Caves(B Deep(C)) D');
  });

  it.each([
    ['Swim', 'Run Fly Swim'],
    ['Swim Run', 'Swim Run Fly'],
  ])('moves one extension, and never several: %s', (selection, gives) => {
    dropSelection(tree, find(selection), find('Fly')[0]!, 'after');
    const { project } = tree;
    expect([0, 1, 2].map((index) => project.getEventsFunctionsExtensionAt(index).getName()).join(' ')).toBe(
      gives,
    );
  });
});

describe('Deleting', () => {
  beforeEach(() => show('A Caves(B Deep(C)) Old(Older()) D + Rain + Swim'));
  // A deletion is started without a promise to wait for. A timer fires after the pending promise
  // callbacks have run, so the deletion is over by then.
  const settle = () => new Promise((done) => setTimeout(done));

  // An undefined question means that none is asked, and undefined scenes that they are unchanged.
  // In the last column null means that the selection was cleared, undefined that it was not
  // touched. Old holds only the empty folder Older, so it goes without a question.
  it.each([
    ['a folder names what it holds', 'Caves', true, 'Remove folder and scenes', 'A Old(Older()) D', null],
    ['folders without items asks nothing', 'Old', true, undefined, 'A Caves(B Deep(C)) D', null],
    ['several asks once', 'A Caves B Old', true, 'Remove scenes', 'D', null],
    ['one that is refused keeps it', 'A', false, 'Remove scene', undefined, undefined],
    ['several that is refused forgets the selection', 'A Old', false, 'Remove scene', undefined, null],
  ])('%s', async (_, selection, answer, question, scenes, selectedThen) => {
    testFrame.answers.push(answer);
    deleteSelection(tree, find(selection));
    await settle();
    expect(testFrame.asked).toEqual(question ? [question] : []);
    expect(getScenes()).toBe(scenes ?? 'A Caves(B Deep(C)) Old(Older()) D');
    expect(selected).toBe(selectedThen);
  });

  // Covers two scenes at the root, one in a folder, and an extension, which is deleted by its own
  // row and not by deleteNodes.
  it.each(['A D', 'B', 'Swim'])(
    'to cut %s leaves the clipboard as it was until that is confirmed',
    async (names) => {
      Clipboard.set('Anything', 1);
      // The refusal comes first, because the items must still be there for the second round.
      for (const answer of [false, true]) {
        testFrame.answers.push(answer);
        cutSelection(tree, find(names));
        await settle();
        expect(Clipboard.has('Anything')).toBe(!answer);
      }
    },
  );
});

describe('What is new', () => {
  beforeEach(() => show('A Caves(B) D'));

  it('gets its name at once, and is selected', () => {
    groupSelectionInFolder(tree, find('D B'));
    // The new folder goes first in the root and takes D and B in the order of the selection, which
    // leaves Caves empty.
    expect([getScenes(), selected, renamed]).toEqual(['NewFolder(D B) A Caves()', 'NewFolder', 'NewFolder']);
    find('A')[0]!.content.copy();
    find('Caves')[0]!.content.paste();
    // The name A is taken, so the copy becomes A2 and is the one to be renamed.
    expect([getScenes(), selected, renamed]).toEqual(['NewFolder(D B) A Caves(A2)', 'A2', 'A2']);
  });

  it('comes from the menus of the rows', () => {
    const choose = (name: string, label: string) =>
      find(name)[0]!
        .content.buildMenuTemplate()
        .find((entry) => entry.label === label)!.click!();
    Clipboard.set('Anything', 1);
    choose('B', 'Duplicate');
    // Duplicating does not go through the clipboard.
    expect(Clipboard.has('Anything')).toBe(true);
    choose('Caves', 'Add a folder');
    choose('Caves', 'Add a scene');
    // A new folder goes first in Caves, a copy right after its original, and a new scene last.
    expect(getScenes()).toBe('A Caves(NewFolder() B B2 Untitled scene) D');
    // Three menu entries were chosen, and each counts as one change.
    expect(testFrame.frame.getServices().unsavedChanges.getChangesCount()).toBe(3);
  });
});

describe('What the store says of an extension', () => {
  const open = (name: string) => tree.openExtension(tree.project.getEventsFunctionsExtension(name));
  const getDialog = () => tree.frame.store.getState().openedDialog;

  it('is shown for the one that was clicked last, unless another dialog has opened meanwhile', async () => {
    show('A + Rain + Swim Run');
    const registry: Record<string, ExtensionShortHeader> = {};
    // An extension must have its origin in the store, or openExtension would go to the editor
    // without asking.
    for (const name of ['Swim', 'Run']) {
      tree.project.getEventsFunctionsExtension(name).setOrigin(storeOriginName, name);
      registry[name] = { name } as ExtensionShortHeader;
    }
    // Keeps the answers of the store back, so that the test can choose when and in which order
    // they arrive.
    const answers: ((registry: ExtensionRegistry) => void)[] = [];
    const store = vi
      .spyOn(extensionStore, 'getRegistry')
      .mockImplementation(() => new Promise((answer) => answers.push(answer)));
    onTestFinished(() => store.mockRestore());

    const clicks = [open('Swim'), open('Run')];
    // Run is answered before Swim. The late answer for Swim must not replace the dialog of Run.
    // Taking the answers out of the list makes the next request the first one again.
    for (const answer of answers.splice(0).reverse()) answer(registry);
    await Promise.all(clicks);
    expect(getDialog()).toEqual({ name: 'extension details', extension: registry['Run'] });

    const late = open('Swim');
    // Swim is still the last extension clicked here, so it is the change of dialog alone that
    // makes its answer unwanted.
    tree.openDialog({ name: 'preferences' });
    answers[0]!(registry);
    await late;
    expect(getDialog()).toEqual({ name: 'preferences' });
  });
});
