import type { ExportCache } from '../analysis/ExportCache';
import { ExternalEvents } from '../project/ExternalEvents';
import { ExternalLayout } from '../project/ExternalLayout';
import { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { writeAllButItems } from '../project/writeProjectInSteps';
import type { Json } from '../serialization/json';
import type { SerializableObject } from '../serialization/SerializableObject';

/**
 * Serializes a project to JSON, in steps between which the user can go on editing. The pieces are those of the moment in
 * which the last step ends. Scenes that have not changed since an earlier time are reused.
 *
 * @param keep turns the text of a scene into what the cache holds
 * @param store where that is: another one has none of those that were kept earlier
 */
export function* saveInPieces<Piece extends object>(
  project: Project,
  cache: ExportCache,
  keep: (text: string) => Piece,
  store: object,
): Generator<undefined, (string | Piece)[]> {
  const saveItem = (item: SerializableObject): string | Piece => {
    const hasLists =
      item instanceof Layout || item instanceof ExternalEvents || item instanceof ExternalLayout;
    if (!hasLists) return JSON.stringify(item.save());
    const versions: unknown[] = [];
    const rest = item.saveWith((list): Json => {
      versions.push(cache.versionOf(list));
      return null;
    });
    return cache.reuse(item, 'saved', [store, JSON.stringify(rest), ...versions], () =>
      keep(JSON.stringify(item.save())),
    );
  };
  for (const item of writeAllButItems(project)) {
    if (typeof item !== 'string' && item.isAlive) saveItem(item);
    yield;
  }
  return writeAllButItems(project).map((item) => (typeof item === 'string' ? item : saveItem(item)));
}
