/** What the object and behavior tools have in common. */
import type { vnObject } from '@core/library';
import {
  isObjectBeingEdited,
  type ObjectsPlace,
  reservedChildName,
} from '@editor/project/objects/objectEdits';
import { untilAborted } from '@foundation/async/untilAborted';
import { findClosestName } from '@foundation/text/findClosestName';
import type { EditorCallbacks, EditorFunctionContext } from '../model/EditorFunction';
import { getErrorMessage, refuse } from '../model/results';
import { instancesScopeTypes, scopeArgument } from '../model/scopeArguments';
import type { ResolvedScope } from '../scopes/resolveScope';
import { getScopeObjectsContainer, isProjectExtensionTypeName } from '../scopes/scopeOperations';

export const objectsScopeArgument = scopeArgument(
  instancesScopeTypes,
  'Where the object is. A scene also sees the global objects.',
);

export const getReservedChildNameMessage = ({ label }: ResolvedScope): string =>
  `"${reservedChildName}" is a reserved child name: in the events of ${label} it designates the custom object itself.`;

/**
 * The spread comes first, so that the container looked up here replaces the one in the scope.
 */
export const toObjectsPlace = (scope: ResolvedScope): ObjectsPlace => ({
  ...scope,
  objectsContainer: getScopeObjectsContainer(scope),
});

/** Cancel in the object's dialog would take a tool's change back. */
export function checkObjectsAreNotBeingEdited(objects: readonly vnObject[]): void {
  // Names only the first object that is open. If a group has two, the second is reported on the
  // next try.
  const edited = objects.find(isObjectBeingEdited);
  if (edited)
    refuse(`"${edited.getName()}" is open in the object editor. Ask the user to close it, then retry.`);
}

/** Loads or installs the extension that declares a type of object or behavior. */
export async function ensureTypeIsAvailable(
  context: EditorFunctionContext,
  type: string,
  getKnownTypes: () => string[],
): Promise<void> {
  // Extensions of the project itself can't be installed from elsewhere, so they only have to be
  // brought up to date.
  if (isProjectExtensionTypeName(context.project, type))
    return untilAborted(context.ensureExtensionsUpToDate(), context.signal);
  // A type without "::" names no extension, so there is nothing to load.
  if (!type.includes('::')) return;
  // Everything before the first "::", so "Tools::Timer" gives "Tools".
  const extensionName = type.slice(0, type.indexOf('::'));
  try {
    await untilAborted(context.ensureExtensionInstalled({ extensionName }), context.signal);
  } catch (error) {
    // The console gets the whole error, the caller only its message with the types that can be
    // used instead.
    console.warn(`Could not get extension "${extensionName}" installed:`, error);
    refuse(
      `Could not install extension "${extensionName}": ${getErrorMessage(error)}${suggestType(type, getKnownTypes())}`,
    );
  }
}

/** Starts with a space. Agents often guess half of a type, so the halves are compared too. */
export function suggestType(type: string, knownTypes: readonly string[]): string {
  // Compares one part of the names, -1 for the last and 0 for the first, and returns the first
  // known type with the closest part. A name without "::" is its own first and last part.
  const findByHalf = (index: number) => {
    const getHalf = (each: string) => each.split('::').at(index) ?? each;
    const half = findClosestName(getHalf(type), knownTypes.map(getHalf));
    return knownTypes.find((each) => getHalf(each) === half);
  };
  // The whole name goes first, then the last part, then the extension. For
  // "Effects::EffectBehavior", the last part can still lead to "EffectCapability::EffectBehavior".
  const closest = findClosestName(type, knownTypes) ?? findByHalf(-1) ?? findByHalf(0);
  return `${closest ? ` Did you mean "${closest}"?` : ''} Existing types: ${knownTypes.join(', ')}.`;
}

/**
 * Returns a callback: nothing opens until the link is used.
 */
export const makeSceneLink = (callbacks: EditorCallbacks, sceneName: string) => () =>
  callbacks.onOpenLayout(sceneName, {
    openEventsEditor: true,
    openSceneEditor: true,
    focusWhenOpened: 'scene',
  });
