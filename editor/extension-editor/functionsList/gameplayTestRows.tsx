/*
 * Makes the rows for an extension's gameplay tests and inserts new or pasted ones. Running,
 * opening, renaming and deleting go through the workbench's callbacks, while inserting and moving
 * change the extension here, inside `edit`. A new test and a pasted one share `insertTest`, which
 * differs only in how the test is filled. The rows hold the index and name from when they were
 * built, so they have to be made again after a change.
 */
import type { Test } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { defaultGameplayTestSource } from '@editor/project/items/gameplayTests';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { PlayIcon } from '@ui/icons/icons';
import { type FunctionsListContext, type FunctionsListItem, getIndexAfterDrop } from './FunctionsListItem';
import { ItemClipboard, makeClipboardEntries, makeDeleteEntry, makeRenameEntry, separator } from './rowParts';

const clipboard = new ItemClipboard('Gameplay test', 'test');

/**
 * Made from the pointer, not the name, so the row keeps its id when the test is renamed.
 */
const getTestId = (test: Test): string => `gameplay-test-${test.ptr}`;

/** Inserts nothing when `fill` throws. */
function insertTest(
  list: FunctionsListContext,
  name: string,
  position: number,
  fill: (test: Test) => void,
): void {
  const tests = list.editor.extension.getTests();
  const freeName = generateUniqueName(name, (candidate) => tests.hasTestNamed(candidate));
  edit({ kind: 'projectItems', place: list.editor.scope }, () => {
    const test = tests.insertNewTest(freeName, position);
    try {
      fill(test);
    } catch (error) {
      // `fill` may have loaded another name before it threw, and `removeTest` searches by name.
      // Without this line it could miss the new test or hit the one that was copied.
      test.setName(freeName);
      tests.removeTest(freeName);
      throw error;
    }
    // Loading a copy brings the name of its source along, which may be taken here.
    test.setName(freeName);
    // Comes after the final name is set, so that the user starts typing from that one.
    list.editName(getTestId(test));
  });
}

export const addNewGameplayTest = (list: FunctionsListContext): void =>
  insertTest(list, 'MyTest', list.editor.extension.getTests().getTestsCount(), (test) =>
    test.setSource(defaultGameplayTestSource),
  );

function makeTestRow(list: FunctionsListContext, test: Test, index: number): FunctionsListItem {
  const { extension, workbench } = list.editor;
  const callbacks = workbench.projectItems.gameplayTestsCallbacks;
  const tests = extension.getTests();
  const scope = { type: 'extension', extensionName: extension.getName() } as const;
  const name = test.getName();
  const run = () => callbacks.onRunGameplayTest(scope, name);
  const remove = (onConfirmed?: () => void) => void callbacks.onDeleteGameplayTest(scope, test, onConfirmed);
  const copy = () => clipboard.write(list, name, serializeToJSObject(test));
  const paste = () =>
    void clipboard.paste(list, (copied) =>
      insertTest(list, copied.name, index + 1, (pasted) => {
        unserializeFromJSObject(pasted, copied.record);
        // With `||=`, a trusted copy never clears a mark that is already there.
        extension.isUntrusted ||= !copied.isTrusted;
      }),
    );

  const item: FunctionsListItem = {
    id: getTestId(test),
    name,
    index,
    container: tests,
    getHtmlId: (row) => `gameplay-test-item-${row}`,
    dataset: { 'gameplay-test': name },
    rightComponent: (
      <IconButton
        size="small"
        tooltip={msg('Run the test')}
        onClick={(event) => {
          // Keeps the click from reaching the row, which would open the test as well.
          event.stopPropagation();
          run();
        }}
      >
        <PlayIcon fontSize="small" />
      </IconButton>
    ),
    onClick: () => callbacks.onOpenGameplayTest(scope, name),
    rename: (newName) => callbacks.onRenameGameplayTest(scope, name, newName),
    delete: () => remove(),
    copy,
    // Hands the copying to the deletion as its `onConfirmed`, instead of writing to the clipboard
    // right away.
    cut: () => remove(copy),
    paste,
    moveAt: (target, where) =>
      edit({ kind: 'projectItems', place: list.editor.scope }, () =>
        tests.moveTest(index, getIndexAfterDrop(index, target, where)),
      ),
    buildMenuTemplate: () => [
      { label: t('Run'), click: run },
      separator,
      makeRenameEntry(list, item),
      makeDeleteEntry(item),
      separator,
      ...makeClipboardEntries(item, clipboard),
      {
        label: t('Duplicate'),
        // Goes through the clipboard, so it replaces what the user had copied there.
        click() {
          copy();
          paste();
        },
      },
    ],
  };
  return item;
}

export const makeGameplayTestRows = (list: FunctionsListContext): FunctionsListItem[] =>
  list.editor.extension.getTests().tests.map((test, index) => makeTestRow(list, test, index));
