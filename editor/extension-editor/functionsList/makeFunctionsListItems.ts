/*
 * Builds the tree of the extension editor's list: a fixed section that opens dialogs, then one
 * each for objects, behaviors, functions and gameplay tests. The rows of these four come from
 * their own modules, and `makeRoot` puts them under a root with a way to add more. Nothing is kept
 * between calls, so the caller gets the extension's present content and has to call again after an
 * edit.
 */
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { ExtensionEditorDialog } from '../model/ExtensionEditor';
import { addNewBehavior, addNewObject, makeEntityRows } from './entityRows';
import type { FunctionsListContext, FunctionsListItem } from './FunctionsListItem';
import { addFolder, addNewEventsFunction, makeExpandEntry, makeFunctionRows } from './functionRows';
import { addNewGameplayTest, makeGameplayTestRows } from './gameplayTestRows';
import { makeAddButton, orPlaceholder, separator } from './rowParts';

/**
 * What differs between the sections that the user can add to. `addLabel` is a descriptor because
 * the button takes it untranslated, while the menu needs the text.
 */
interface Section {
  id: string;
  name: string;
  rows: FunctionsListItem[];
  placeholder: string;
  addLabel: MessageDescriptor;
  add(): void;
  otherEntries?: MenuItemTemplate[];
}

/**
 * Gives the button and the first menu entry the same `add`, so both ways of adding act alike. A
 * section without rows gets a placeholder, whose id is derived from the root's, such as
 * `extension-tests-placeholder`.
 */
const makeRoot = ({
  id,
  name,
  rows,
  placeholder,
  addLabel,
  add,
  otherEntries = [],
}: Section): FunctionsListItem => ({
  id,
  name,
  isRoot: true,
  children: orPlaceholder(rows, `${id}-placeholder`, placeholder),
  rightButton: makeAddButton(addLabel, add),
  buildMenuTemplate: () => [{ label: i18n._(addLabel), click: add }, ...otherEntries],
});

/** Everything that the extension holds now. */
export function makeFunctionsListItems(list: FunctionsListContext): FunctionsListItem[] {
  const { scope, extension, openDialog } = list.editor;
  const rootFolder = extension.getEventsFunctions().getRootFolder();
  // These rows have no `rename`, `delete` or menu: a click that opens a dialog is all they offer.
  const makeEntry = (
    id: string,
    name: string,
    icon: string,
    dialog: ExtensionEditorDialog,
  ): FunctionsListItem => ({
    id,
    name,
    thumbnail: `res/icons_default/${icon}_black.svg`,
    // Ignores the row's position, so the HTML id stays the same wherever the row is.
    getHtmlId: () => id,
    onClick: () => openDialog(dialog),
  });

  return [
    {
      id: 'extension-configuration',
      name: t('Extension'),
      isRoot: true,
      children: [
        makeEntry('extension-properties', t('Properties'), 'properties', { name: 'options' }),
        makeEntry('extension-global-variables', t('Extension global variables'), 'global_variable24', {
          name: 'variables',
          isGlobalTabInitiallyOpen: true,
        }),
        makeEntry('extension-scene-variables', t('Extension scene variables'), 'scene_variable24', {
          name: 'variables',
          isGlobalTabInitiallyOpen: false,
        }),
      ],
    },
    makeRoot({
      id: 'extension-objects',
      name: t('Objects'),
      rows: makeEntityRows(list, 'object'),
      placeholder: t('Start by adding a new object.'),
      addLabel: msg('Add an object'),
      add: () => addNewObject(list),
    }),
    makeRoot({
      id: 'extension-behaviors',
      name: t('Behaviors'),
      rows: makeEntityRows(list, 'behavior'),
      placeholder: t('Start by adding a new behavior.'),
      addLabel: msg('Add a behavior'),
      add: () => addNewBehavior(list),
    }),
    makeRoot({
      id: 'extension-functions',
      name: t('Functions'),
      rows: makeFunctionRows(list, scope, rootFolder),
      placeholder: t('Start by adding a new function.'),
      addLabel: msg('Add a function'),
      // The extension's own scope, with no behavior or object in it, makes this a free function
      // and not a method.
      add: () => addNewEventsFunction(list, scope, rootFolder),
      otherEntries: [
        { label: t('Add a new folder'), click: () => addFolder(list, scope, rootFolder) },
        separator,
        makeExpandEntry(list, 'extension-functions', rootFolder),
      ],
    }),
    makeRoot({
      id: 'extension-tests',
      name: t('Gameplay tests'),
      rows: makeGameplayTestRows(list),
      placeholder: t('Start by adding a new gameplay test.'),
      addLabel: msg('Add a gameplay test'),
      add: () => addNewGameplayTest(list),
    }),
  ];
}
