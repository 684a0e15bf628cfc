import type { EventsFunctionsExtension, ObjectsContainer, Project } from '@core/library';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { getExtensions } from '@editor/project/extensions';
import { mapFor } from '@editor/project/mapFor';

/** The names of the places that a change broke. */
export interface Breakage {
  /** Scenes, external events and functions whose events have new errors. */
  events: string[];
  /** Objects whose type, or one of whose behaviors, is gone. */
  objects: string[];
}

interface Problem {
  place: string;
  /** Stays the same when its function moves to another extension. */
  key: string;
}

const findEventsProblems = (project: Project, extensions: EventsFunctionsExtension[]): Problem[] =>
  findProjectDiagnosticErrors(project, extensions).map((error) => ({
    place: error.locationName,
    key: JSON.stringify([
      error.locationType === 'extension' ? error.functionName : error.locationName,
      error.eventPath,
      'parameterIndex' in error && error.parameterIndex,
    ]),
  }));

function findObjectsProblems(project: Project): Problem[] {
  const lists: [owner: string | null, objects: ObjectsContainer][] = [[null, project.getObjects()]];
  for (const scene of mapFor(0, project.getLayoutsCount(), (index) => project.getLayoutAt(index)))
    lists.push([scene.getName(), scene.getObjects()]);
  for (const extension of getExtensions(project))
    for (const parent of extension.getEventsBasedObjects().entities)
      lists.push([`${extension.getName()} / ${parent.getName()}`, parent.getObjects()]);

  const isEventsBased = (type: string) => project.hasEventsFunctionsExtensionNamed(type.split('::')[0]!);
  return lists.flatMap(([owner, objects]) =>
    mapFor(0, objects.getObjectsCount(), (index) => objects.getObjectAt(index)).flatMap((object) => {
      const behaviorTypes = object
        .getAllBehaviorNames()
        .toJSArray()
        .map((name) => object.getBehavior(name).getTypeName());
      const missingTypes = [
        ...[object.getType()].filter((type) => isEventsBased(type) && !project.hasEventsBasedObject(type)),
        ...behaviorTypes.filter((type) => isEventsBased(type) && !project.hasEventsBasedBehavior(type)),
      ];
      const place = owner ? `${owner} / ${object.getName()}` : object.getName();
      return missingTypes.map((type) => ({ place, key: `${object.getName()} ${type}` }));
    }),
  );
}

function getNewPlaces(before: Problem[], after: Problem[]): string[] {
  const known = new Map<string, number>();
  for (const { key } of before) known.set(key, (known.get(key) ?? 0) + 1);
  const places = new Set<string>();
  for (const { key, place } of after) {
    const count = known.get(key) ?? 0;
    if (count > 0) known.set(key, count - 1);
    else places.add(place);
  }
  return [...places];
}

/** Every use of an extension's function, behavior or object goes through a type that starts with its name. */
function mayUse(user: EventsFunctionsExtension, used: EventsFunctionsExtension[]): boolean {
  const text = JSON.stringify(user.save());
  return used.some((extension) => text.includes(`${extension.getName()}::`));
}

/**
 * Call it before a deletion, a move or a change of type in some extensions, and its result afterwards. Both need the
 * declarations of the project's extensions to be up to date.
 */
export function watchForBreakage(project: Project, changed: EventsFunctionsExtension[]): () => Breakage {
  // Validating the events of all extensions would freeze a large project.
  const concerned = getExtensions(project).filter((each) => changed.includes(each) || mayUse(each, changed));
  const [events, objects] = [findEventsProblems(project, concerned), findObjectsProblems(project)];
  return () => ({
    events: getNewPlaces(events, findEventsProblems(project, concerned)),
    objects: getNewPlaces(objects, findObjectsProblems(project)),
  });
}
