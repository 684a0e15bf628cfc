/**
 * Events have no identity in a project, so tools name them by position: the path "2.1" is the second sub-event of the
 * third event, and "event-2.1" its id.
 */
import type { BaseEvent, EventsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';

/**
 * Takes the dotted path without a prefix: "2.1" gives "event-2.1".
 */
export const toEventId = (path: string): string => `event-${path}`;

/**
 * An empty `parentPath` stands for the top level, so index 2 gives "2" there, and index 1 under
 * "2" gives "2.1".
 */
export const joinEventPath = (parentPath: string, index: number): string =>
  parentPath ? `${parentPath}.${index}` : String(index);

/**
 * Does no checking: a part that is not a number turns into NaN. Text from outside goes through
 * `parseEventPath` instead.
 */
export const toPathList = (path: string): number[] => path.split('.').map(Number);

/** In document order. */
export type EventsByPath = ReadonlyMap<string, BaseEvent>;

/**
 * Walks depth first and stores each event before its sub-events, and a Map keeps the order of
 * insertion: that is what makes the result follow document order. The paths hold only until an
 * event is inserted, moved or removed, after which the map must be collected again.
 */
export function collectEventsByPath(eventsList: EventsList): EventsByPath {
  const eventsByPath = new Map<string, BaseEvent>();
  const collect = ({ events }: EventsList, parentPath: string) =>
    events.forEach((event, index) => {
      const path = joinEventPath(parentPath, index);
      eventsByPath.set(path, event);
      collect(event.subEvents, path);
    });
  collect(eventsList, '');
  return eventsByPath;
}

/** Document order: an event comes before its sub-events. */
export function comparePathLists(one: readonly number[], other: readonly number[]): number {
  // Indices compare as numbers: [2, 9] comes before [2, 10], while the texts "2.9" and "2.10"
  // would sort the other way.
  for (let at = 0; at < Math.min(one.length, other.length); at++)
    if (one[at] !== other[at]) return one[at]! - other[at]!;
  // Reached when one list is the start of the other. [2] against [2, 1] gives -1, so the parent
  // comes first.
  return one.length - other.length;
}

/**
 * Returns null for an event at the top level, which has no parent event.
 */
export const getParentEventPath = (path: string): string | null =>
  path.includes('.') ? path.slice(0, path.lastIndexOf('.')) : null;

/** Innermost first. */
export function getAncestorPaths(path: string): string[] {
  // "3.1.0" gives ["3.1", "3"], and a path at the top level gives an empty list.
  const parent = getParentEventPath(path);
  return parent === null ? [] : [parent, ...getAncestorPaths(parent)];
}

/**
 * The dot after the ancestor keeps "1" from matching "10.2". A path is not its own descendant.
 */
export const isDescendantEventPath = (path: string, ancestorPath: string): boolean =>
  path.startsWith(`${ancestorPath}.`);

/**
 * An existing path wins over a name: "2" means the third event, even if a group is called "2".
 * Group names are compared without case or outer spaces and need not be unique, so several paths
 * may come back, in document order. Nothing found gives an empty list.
 */
export function findEventPathsByIdOrGroupName(idOrGroupName: string, eventsByPath: EventsByPath): string[] {
  const path = idOrGroupName.replace(/^event-/, '');
  if (eventsByPath.has(path)) return [path];
  const normalize = (name: string) => name.trim().toLowerCase();
  const isNamedGroup = (event: BaseEvent) =>
    event.type === eventTypes.group && normalize(vn.asGroupEvent(event).name) === normalize(idOrGroupName);
  return [...eventsByPath].filter(([, event]) => isNamedGroup(event)).map(([found]) => found);
}

/**
 * Takes the first match in document order when several groups share the name. The indentation is
 * two spaces for each level below the top: "3.1.0" gives four.
 */
export function findEventByIdOrGroupName({
  eventsList,
  eventIdOrGroupName,
}: {
  eventsList: EventsList;
  eventIdOrGroupName: string;
}): { event: BaseEvent; path: string; indentation: string } | null {
  const eventsByPath = collectEventsByPath(eventsList);
  const [path] = findEventPathsByIdOrGroupName(eventIdOrGroupName, eventsByPath);
  if (path === undefined) return null;
  return { event: eventsByPath.get(path)!, path, indentation: '  '.repeat(toPathList(path).length - 1) };
}

export function parseEventPath(text: string): number[] {
  const isId = text.startsWith('event-');
  const path = text.replace(/^event-/, '');
  // Each part is checked before the conversion because `Number('')` is 0: without this, "1..2"
  // would be read as [1, 0, 2]. The pattern lets a minus sign through, so that a negative index
  // gets its own message further down.
  if (!path.split('.').every((part) => /^-?\d+$/.test(part)))
    throw new Error(
      isId
        ? `Invalid event path string content: "${text}". Ensure numbers are separated by dots.`
        : `Invalid event path string format: "${text}". Expected "event-X.Y.Z" or "X.Y.Z".`,
    );
  if (!isId)
    console.warn(`Event path string "${text}" does not start with "event-". Parsed as direct indices.`);
  const pathList = toPathList(path);
  const negative = pathList.find((index) => index < 0);
  if (negative !== undefined)
    throw new Error(`Event path indices must be positive in string "${text}", but found ${negative}.`);
  return pathList;
}

/** Throws when the path leads nowhere. An insertion may also go after the last event. */
export function getParentListAndIndex(
  rootEventsList: EventsList,
  pathList: readonly number[],
  mode: 'insertion' | 'access',
): { parentList: EventsList; eventIndexInParentList: number } {
  const last = pathList.at(-1);
  if (last === undefined) throw new Error('Path cannot be empty for getParentListAndIndex.');
  const path = pathList.join('.');
  let parentList = rootEventsList;
  // All indices but the last choose an event to go into. A negative or too large one finds no
  // event and throws here. Depths in the messages count from 1.
  for (const [at, index] of pathList.slice(0, -1).entries()) {
    const event = parentList.events[index];
    if (!event)
      throw new Error(
        `Invalid event path: index ${index} out of bounds at depth ${at + 1} (max: ${parentList.events.length - 1}). Path: ${path}`,
      );
    if (!event.canHaveSubEvents())
      throw new Error(
        `Event at path segment ${at + 1} (index ${index}) cannot have sub-events. Path: ${path}`,
      );
    parentList = event.subEvents;
  }
  // The comparison with `max` below would let a negative index pass.
  if (last < 0) throw new Error(`Invalid event path: final index ${last} is negative. Path: ${path}.`);
  // In a list of 3 events, an access may use 0 to 2 and an insertion 0 to 3. In an empty list the
  // maximum for access is -1, so even index 0 is refused.
  const max = parentList.events.length - (mode === 'access' ? 1 : 0);
  if (last > max)
    throw new Error(
      `Invalid event path for ${mode}: final index ${last} is out of bounds. Max allowed for ${mode}: ${max}. Path: ${path}`,
    );
  return { parentList, eventIndexInParentList: last };
}

/**
 * The 'access' mode has checked the last index before `getEventAt` gets it, so a wrong path throws
 * with a message that tells where it went wrong.
 */
export function getEventAtPathList(rootEventsList: EventsList, pathList: readonly number[]): BaseEvent {
  const { parentList, eventIndexInParentList } = getParentListAndIndex(rootEventsList, pathList, 'access');
  return parentList.getEventAt(eventIndexInParentList);
}

export const findEventPathsByAiGeneratedEventId = (rootEventsList: EventsList, id: string): number[][] =>
  [...collectEventsByPath(rootEventsList)]
    .filter(([, event]) => event.aiGeneratedEventId === id)
    .map(([path]) => toPathList(path));
