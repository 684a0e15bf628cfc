import { Project } from '../project/Project';
import { SerializerElement } from '../serialization/SerializerElement';

/** What isn't part of what an object is: its identity, caches, and references to what holds it. */
const leftOut = new Set([
  'address',
  'parent',
  'node',
  'declared',
  'index',
  'byLayer',
  'stackingChangesSeen',
  'placeInList',
  'listRevision',
  'numberedRevision',
  'defaultBehaviors',
]);

/**
 * Everything that an object of the library holds, field by field, as plain data: two objects are alike when
 * this is. What `save` forgets shows here.
 */
export function stateOf(value: unknown, seen = new Set<unknown>()): unknown {
  if (typeof value === 'function') return 'a function';
  if (typeof value !== 'object' || value === null) return value;
  if (seen.has(value)) return 'as before';
  // What needs its project must know it; which one that is differs.
  if (value instanceof Project && seen.size > 0) return 'its project';
  seen.add(value);
  if (value instanceof SerializerElement) return value.toPlain();
  if (value instanceof Map) return Array.from(value, ([key, item]) => [key, stateOf(item, seen)]);
  if (value instanceof Set) return [...value];
  if (Array.isArray(value)) return value.map((item) => stateOf(item, seen));
  return Object.fromEntries(
    Object.entries(value)
      .filter(([key]) => !leftOut.has(key))
      .map(([key, field]) => [key, stateOf(field, seen)])
      .filter(([, state]) => !isEmpty(state)),
  );
}

/** Lazily created parts may or may not exist. */
const isEmpty = (state: unknown) =>
  state === undefined || (typeof state === 'object' && state !== null && Object.keys(state).length === 0);
