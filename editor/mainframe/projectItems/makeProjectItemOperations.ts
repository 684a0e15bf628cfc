/*
 * Binds the frame to the functions that react to changes of project items, so that editors can
 * call them without knowing the frame. It returns two groups of callbacks: one for items in
 * general, and one for gameplay tests. The entries hold no state and only pass their arguments on.
 * `satisfies` checks them against the operations that editors expect, while the result keeps its
 * exact type.
 */
import type { EditorOperations } from '@editor/workbench/EditorContainerProps';
import type { Frame } from '../state/Frame';
import { openExtensionPart, openInstructionOrExpression } from '../tabs/openProjectItems';
import { deleteGameplayTests } from './deleteProjectItems';
import {
  createEventsFunction,
  deleteEventsBasedObjectVariant,
  onDeletedEventsBasedObject,
  onEventsBasedObjectMoved,
  onRenamedEventsBasedObject,
} from './extensionChanges';
import {
  createExtensionWithBehavior,
  onExtensionInstalled,
  onWillInstallExtension,
} from './installedExtensions';
import {
  onProjectItemRenamedOutsideEditor,
  onWillDeleteExtensionItem,
  onWillDeleteGameplayTest,
  onWillDeleteScene,
} from './outsideChanges';
import { renameGameplayTest } from './renameProjectItems';

/** What editors can ask for, or tell, when the items of the project come, get other names or go. */
export const makeProjectItemOperations = (frame: Frame) =>
  ({
    onCreateEventsFunction: (extensionName, eventsFunction, editorName) =>
      createEventsFunction(frame, extensionName, eventsFunction, editorName),
    onRenamedEventsBasedObject: (extension, oldName, newName) =>
      onRenamedEventsBasedObject(frame, extension, oldName, newName),
    onDeletedEventsBasedObject: (extension, name) => onDeletedEventsBasedObject(frame, extension, name),
    onDeleteEventsBasedObjectVariant: (extension, eventsBasedObject, variant) =>
      deleteEventsBasedObjectVariant(frame, extension, eventsBasedObject, variant),
    // Needs all four names, unlike the two moves below, which only open the item at its new place.
    onEventsBasedObjectMoved: (oldExtensionName, newExtensionName, oldName, newName) =>
      onEventsBasedObjectMoved(frame, oldExtensionName, newExtensionName, oldName, newName),
    onEventsBasedBehaviorMoved: (_oldExtensionName, newExtensionName, _oldName, newName) =>
      openExtensionPart(frame, newExtensionName, { behaviorName: newName }),
    // Instructions and expressions are found by their full type, such as "Pier::Dock" for a
    // function Dock in Pier.
    onEventsFunctionMoved: (_oldExtensionName, newExtensionName, _oldName, newName) =>
      openInstructionOrExpression(frame, `${newExtensionName}::${newName}`),
    // Belongs before the new content is put in place, as it closes the tabs of the former one. The
    // next callback comes afterwards: it asks for a reload and reports the edit.
    onWillInstallExtension: (names) => onWillInstallExtension(frame, names),
    onExtensionInstalled: (names) => onExtensionInstalled(frame, names),
    onCreateNewExtensionWithBehavior: (project, object) =>
      createExtensionWithBehavior(frame, project, object),
    onProjectItemRenamedOutsideEditor: (item) => onProjectItemRenamedOutsideEditor(frame, item),
    // This and the next two are for the time before the deletion, while the item can still be
    // asked for its name.
    onWillDeleteScene: (deletion) => onWillDeleteScene(frame, deletion),
    onWillDeleteGameplayTest: (deletion) => onWillDeleteGameplayTest(frame, deletion),
    onWillDeleteExtensionItem: (item) => onWillDeleteExtensionItem(frame, item),
  }) satisfies Partial<EditorOperations>;

/** The part of `gameplayTestsCallbacks` that changes tests. */
export const makeGameplayTestItemOperations = (frame: Frame) =>
  ({
    onRenameGameplayTest: (scope, oldName, newName) => renameGameplayTest(frame, scope, oldName, newName),
    // The deletion takes a list, so a single test is wrapped in one.
    onDeleteGameplayTest: (scope, test) => deleteGameplayTests(frame, scope, [test]),
  }) satisfies Partial<EditorOperations['gameplayTestsCallbacks']>;
