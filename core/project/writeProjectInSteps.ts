import type { Json, JsonRecord } from '../serialization/json';
import type { SerializableObject } from '../serialization/SerializableObject';
import type { Project } from './Project';

const write = (item: SerializableObject): string => JSON.stringify(item.save());

/**
 * Serializes a project to JSON incrementally, one scene or similar item per step. The user keeps editing between
 * the steps, yet the result is a consistent snapshot, never half of a change.
 *
 * The snapshot is taken when everything but the items is written. Every item is read before and after that moment,
 * until none has changed
 * in between. Items that keep changing, such as a scene during a drag, are read at that very moment.
 */
export function* writeProjectInSteps(project: Project): Generator<undefined, string[]> {
  const texts = new Map<SerializableObject, string>();
  const timesChanged = new Map<SerializableObject, number>();
  for (;;) {
    const pieces = writeAllButItems(project);
    const items = pieces.filter((piece) => typeof piece !== 'string');
    const restless = new Set(items.filter((item) => (timesChanged.get(item) ?? 0) > 1));
    for (const item of restless) texts.set(item, write(item));

    let isSettled = true;
    for (const item of items) {
      if (restless.has(item)) continue;
      yield;
      const text = item.isAlive ? write(item) : '';
      const former = texts.get(item);
      if (text === former) continue;
      isSettled = false;
      texts.set(item, text);
      if (former !== undefined) timesChanged.set(item, (timesChanged.get(item) ?? 0) + 1);
    }
    if (isSettled) return pieces.map((piece) => (typeof piece === 'string' ? piece : texts.get(piece)!));
  }
}

/** The JSON of the project, with the items in place of theirs. */
export function writeAllButItems(project: Project): (string | SerializableObject)[] {
  const items = new Map<Json, SerializableObject>();
  const record = project.saveWith((item) => {
    const placeholder: JsonRecord = {};
    items.set(placeholder, item);
    return placeholder;
  });
  const pieces = Object.entries(record).flatMap(([key, value], index) => {
    const start = `${index === 0 ? '{' : ','}${JSON.stringify(key)}:`;
    if (!Array.isArray(value) || !items.has(value[0])) return [start, JSON.stringify(value)];
    const list = value.flatMap((placeholder, position) => [
      position === 0 ? '[' : ',',
      items.get(placeholder)!,
    ]);
    return [start, ...list, ']'];
  });
  return [...pieces, '}'];
}
