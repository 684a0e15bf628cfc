import type { Json, JsonRecord } from '../../serialization/json';
import type { SerializableObject } from '../../serialization/SerializableObject';
import type { Project } from './Project';

const write = (item: SerializableObject): string => JSON.stringify(item.save());

/**
 * Writes a project as JSON, a scene or its like at each step. People go on working between the steps, yet the pieces
 * give the project as it was at one moment, and never half of a change.
 *
 * That moment is when all but the items is written. Every item is read before and after it, until none has changed
 * in between. Those that keep changing, as the scene in which something is dragged, are read at that very moment.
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

/** The JSON of the project, with the items where their own is to stand. */
function writeAllButItems(project: Project): (string | SerializableObject)[] {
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
