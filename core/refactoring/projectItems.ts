/*
 * Carries the changed name of a scene, external layout, external events, easing or leaderboard to
 * the places that refer to it by text. Choices in event parameters go through the shared renaming
 * in events, with a test on the kind of parameter, while link events and plain fields of the
 * project are compared and set directly. Collecting and replacing leaderboard ids share one
 * visitor, whose callback decides what is written back.
 */
import { objectsOf } from '../analysis/objectsOf';
import { type MapStringString, SetString } from '../binding/collections';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import { LinkEvent } from '../events/kinds/LinkEvent';
import { walkProject, walkSheets } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import { renameInText } from '../expressions/namesInText';
import type { Project } from '../project/Project';
import { isEasingType } from '../tables/easings';
import { renameInEvents, renamingVisitor } from './renameInEvents';

/* Renames of named project items. Each item already has its new name when these are called. */

export function renameLayout(project: Project, oldName: string, newName: string): void {
  renameChoice(project, 'sceneName', oldName, newName);
  // Links find external events before scenes.
  if (!project.hasExternalEventsNamed(oldName)) renameInLinks(project, oldName, newName);
  // Both kinds of item store their scene as a plain name, so without this they would still ask for
  // the old one.
  for (const item of [...project.externalLayouts, ...project.externalEvents])
    if (item.associatedLayout === oldName) item.associatedLayout = newName;
  if (project.firstLayout === oldName) project.firstLayout = newName;
  if (project.previewLayout === oldName) project.previewLayout = newName;
}

export const renameExternalLayout = (project: Project, oldName: string, newName: string): void =>
  renameChoice(project, 'externalLayoutName', oldName, newName);

export const renameExternalEvents = (project: Project, oldName: string, newName: string): void =>
  renameInLinks(project, oldName, newName);

/**
 * The type is compared exactly, and only direct values count: a text parameter that happens to
 * equal the name of the scene stays as it is.
 */
function renameChoice(project: Project, type: string, oldName: string, newName: string): void {
  renameInEvents(
    project,
    { oldName, newName },
    () => true,
    (use) => use.kind === 'value' && use.place.type === type,
  );
}

function renameInLinks(project: Project, oldName: string, newName: string): void {
  walkProject(project, {
    event: (event) => {
      if (event instanceof LinkEvent && event.target === oldName) event.target = newName;
    },
  });
}

// --- Easings. The events of an extension only know its own.

export const renameNamedEasing = (project: Project, oldName: string, newName: string): void =>
  walkSheets(project, renamingVisitor({ oldName, newName }, isEasing));

/**
 * Sheets are matched by identity, so `extension` has to be the very object that the walk puts in
 * the scope; a copy would match nothing.
 */
export const renameNamedEasingInEventsFunctionsExtension = (
  project: Project,
  extension: EventsFunctionsExtension,
  oldName: string,
  newName: string,
): void =>
  renameInEvents(project, { oldName, newName }, ({ place }) => place.extension === extension, isEasing);

const isEasing = (use: NameUse): boolean => use.kind === 'value' && isEasingType(use.place);

// --- Leaderboards, which are called by the ids that a service gave them. Objects can have one as a property.

export function findAllLeaderboardIds(project: Project): SetString {
  const ids = new Set<string>();
  // Giving back the same id makes this a pure reading pass. Empty ids are visited too, but not
  // collected.
  visitLeaderboards(project, (id) => {
    if (id) ids.add(id);
    return id;
  });
  return new SetString(ids);
}

/**
 * Ids that the map lacks stay. Each use is looked up just once, so mapping `a` to `b` and `b` to
 * `a` swaps them.
 */
export const renameLeaderboards = (project: Project, { items: newIds }: MapStringString): void =>
  visitLeaderboards(project, (id) => newIds.get(id) ?? id);

/** The function returns the id to use instead. */
function visitLeaderboards(project: Project, visit: (id: string) => string): void {
  walkProject(project, {
    parameter: (text, at, scope) =>
      renameInText(text, at, scope, (use) => (isLeaderboard(use) ? visit(use.name) : use.name)),
  });
  for (const { configuration } of objectsOf(project))
    for (const { name, type, value } of configuration.getProperties().items.values())
      if (type.toLowerCase() === 'leaderboardid') {
        const id = visit(value);
        if (id !== value) configuration.updateProperty(name, id);
      }
}

const isLeaderboard = (use: NameUse): boolean =>
  use.kind === 'value' && use.place.type === 'leaderboardId' && use.isQuoted === true;
