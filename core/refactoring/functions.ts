/*
 * Redirects the uses of a function after its name or extension changes, by exact match on its full
 * type name. A free function is named by extension and function, a method by extension, owner and
 * function. Methods that serve as expressions take a longer path, since events name those by owner
 * type and short name. Renaming also updates the functions that point to the renamed one as their
 * getter; moving leaves those pointers alone.
 */
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsContainer } from '../events/extensions/EventsFunctionsContainer';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../project/Project';
import { renameInEvents } from './renameInEvents';
import { renameTypes } from './types';

/* Functions still have their old name when these are called. */

export function renameEventsFunction(
  project: Project,
  extension: EventsFunctionsExtension,
  oldName: string,
  newName: string,
): void {
  moveEventsFunction(project, extension, extension.name, extension.name, oldName, newName);
  // Getter links hold the bare function name, which the type renaming does not cover.
  renameGetter(extension.eventsFunctions, oldName, newName);
}

/** Redirects every use to the copy that is already in another extension. */
export const moveEventsFunction = (
  project: Project,
  _source: EventsFunctionsExtension,
  sourceName: string,
  targetName: string,
  oldName: string,
  newName: string,
): void => renameFunctionType(project, `${sourceName}::${oldName}`, `${targetName}::${newName}`);

export const renameBehaviorEventsFunction = (
  project: Project,
  extension: EventsFunctionsExtension,
  { name, eventsFunctions }: EventsBasedBehavior,
  oldName: string,
  newName: string,
): void => renameMethod(project, eventsFunctions, `${extension.name}::${name}`, oldName, newName);

export const renameObjectEventsFunction = (
  project: Project,
  extension: EventsFunctionsExtension,
  { name, eventsFunctions }: EventsBasedObject,
  oldName: string,
  newName: string,
): void => renameMethod(project, eventsFunctions, `${extension.name}::${name}`, oldName, newName);

/**
 * Looks for the function under its old name, so a function renamed beforehand would not be
 * recognized as an expression.
 */
function renameMethod(
  project: Project,
  functions: EventsFunctionsContainer,
  ownerType: string,
  oldName: string,
  newName: string,
): void {
  // Otherwise, expressions of that name are the built-in ones that every object has.
  if (functions.functions.some((each) => each.name === oldName && each.isExpression()))
    renameMember(project, ownerType, oldName, newName);
  else renameFunctionType(project, `${ownerType}::${oldName}`, `${ownerType}::${newName}`);
  renameGetter(functions, oldName, newName);
}

/** Renames what events read or call of a behavior or an object. */
export function renameMember(project: Project, ownerType: string, oldName: string, newName: string): void {
  // No scope is left out, as the owner type already tells which uses are meant; a function Grow of
  // another owner stays.
  renameInEvents(
    project,
    { oldName, newName },
    () => true,
    (use) => use.kind === 'expression' && use.ownerType === ownerType,
  );
  renameFunctionType(project, `${ownerType}::${oldName}`, `${ownerType}::${newName}`);
}

function renameFunctionType(project: Project, oldType: string, newType: string): void {
  const same = (type: string) => type;
  renameTypes(project, {
    object: same,
    behavior: same,
    // Compares whole names: renaming Farm::Nest::Grow leaves Farm::Nest::GrowFast as it is.
    function: (type) => (type === oldType ? newType : type),
  });
}

function renameGetter({ functions }: EventsFunctionsContainer, oldName: string, newName: string): void {
  // Only functions of the same container are candidates, and several can share one getter.
  for (const reader of functions) if (reader.getterName === oldName) reader.getterName = newName;
}
