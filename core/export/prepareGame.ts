import { ExportCache } from '../analysis/ExportCache';
import { readSheet } from '../analysis/events/readSheet';
import { instancesContainersOf } from '../analysis/objectsOf';
import { findInInstances } from '../analysis/resources/findResourcesInUse';
import { runAtOnce } from '../binding/steps';
import type { EventsList } from '../events/EventsList';
import { walkProject } from '../events/walkEvents';
import { type GeneratedScene, generateScenes } from '../generation/generateScenes';
import type { Project } from '../project/Project';
import { type DataPart, makeScenesData } from './gameData';
import { findUsedResources, type UsedResources } from './usedResources';

/** What takes long to make of a game. */
export interface PreparedGame {
  readonly scenes: readonly GeneratedScene[];
  readonly resources: UsedResources;
  /** Of the scenes and external layouts. */
  readonly data: readonly DataPart[];
}

/**
 * Prepares an export, in steps between which the caller can pause. After any change to the project it has to begin anew, and
 * finds what it had made in the cache.
 */
export function* prepareGame(
  project: Project,
  { cache = new ExportCache(), isInGameEdition = false }: PreparationOptions = {},
): Generator<undefined, PreparedGame> {
  const sheets: EventsList[] = [];
  walkProject(project, { sheet: (events) => sheets.push(events) < 0 });
  for (const sheet of sheets) {
    readSheet(project, sheet, cache);
    yield;
  }
  for (const instances of instancesContainersOf(project)) {
    findInInstances(instances, cache);
    yield;
  }
  const scenes = yield* generateScenes(project, cache);
  const resources = findUsedResources(project, { isInGameEdition }, cache);
  yield;
  return { scenes, resources, data: yield* collect(makeScenesData(project, resources, cache)) };
}

export interface PreparationOptions {
  readonly cache?: ExportCache;
  readonly isInGameEdition?: boolean;
}

function* collect<Item>(steps: Iterable<Item>): Generator<undefined, Item[]> {
  const items: Item[] = [];
  for (const item of steps) {
    items.push(item);
    yield;
  }
  return items;
}

export const prepareGameAtOnce = (project: Project, options?: PreparationOptions): PreparedGame =>
  runAtOnce(prepareGame(project, options));
