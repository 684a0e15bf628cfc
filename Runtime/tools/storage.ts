import { getLocalStorage } from '../game/localStorage';
import { getStorageKey } from '../game/storageKeys';
import { reportError } from '../reportError';
import type { Variable } from '../variables/Variable';

/*
 * What a game keeps on the player's device: each storage is one JSON document, its groups are the records in it. A group
 * that has a value too keeps it under the empty name.
 */

/** JSON has null for numbers such as infinity. */
type Content = Group | string | number | null;
type Group = { [name: string]: Content };

const isGroup = (content: Content | undefined): content is Group =>
  typeof content === 'object' && content !== null;

/** By key, what was last read or written. As long as the storage has this text, its content needn't be parsed again. */
const known = new Map<string, { text: string; content: Group }>();

function read(storage: string, key: string): Group {
  try {
    const text = getLocalStorage().getItem(key);
    const last = known.get(key);
    if (last && last.text === text) return last.content;
    const saved: unknown = text ? JSON.parse(text) : {};
    const content = typeof saved === 'object' && saved !== null ? (saved as Group) : {};
    if (text) known.set(key, { text, content });
    return content;
  } catch (error) {
    reportError(`The storage "${storage}" can't be read: it counts as empty.`, error);
    return {};
  }
}

type Edit = (content: Group) => void;
/** What the events of this frame have read or changed. */
const opened = new Map<string, { content: Group; edits: Edit[] }>();

/**
 * Until the running events end: writing a large storage for each of many values would hold up the game. The microtask
 * comes before anything else can run, so that nothing is lost if the game is closed.
 */
function open(storage: string) {
  const key = getStorageKey(storage);
  let found = opened.get(key);
  if (!found) {
    found = { content: read(storage, key), edits: [] };
    opened.set(key, found);
    queueMicrotask(() => {
      const { content, edits } = opened.get(key)!;
      opened.delete(key);
      if (edits.length > 0) write(storage, key, content, edits);
    });
  }
  return found;
}
function write(storage: string, key: string, content: Group, edits: readonly Edit[]): void {
  // The content has changed already: if it can't be saved, the last one counts again.
  known.delete(key);
  try {
    const text = JSON.stringify(content);
    getLocalStorage().setItem(key, text);
    known.set(key, { text, content });
  } catch (error) {
    if (edits.length === 1) reportError(`Nothing could be saved in the storage "${storage}".`, error);
    else for (const edit of edits) writeAlone(storage, key, edit);
  }
}
/** One value that is too large must not cost the others. */
function writeAlone(storage: string, key: string, edit: Edit): void {
  const content = read(storage, key);
  edit(content);
  write(storage, key, content, [edit]);
}
function change(storage: string, edit: Edit): void {
  const { content, edits } = open(storage);
  edit(content);
  edits.push(edit);
}

const has = (group: Group, name: string): boolean => Object.hasOwn(group, name);
/** Names such as `__proto__` must become members like any other. */
const set = (group: Group, name: string, value: Content) =>
  Object.defineProperty(group, name, { value, enumerable: true, configurable: true, writable: true });

/** What is at `Game/Player/Score`. */
function find(storage: string, path: string): Content | undefined {
  let found: Content | undefined = open(storage).content;
  for (const name of path.split('/')) {
    if (!isGroup(found) || !has(found, name)) return undefined;
    found = found[name];
  }
  return found;
}
function findValue(storage: string, path: string): string | number | null | undefined {
  let found = find(storage, path);
  while (isGroup(found)) found = has(found, '') ? found[''] : undefined;
  return found;
}
/** Makes the groups that lead there. */
function findPlace(content: Group, path: string): [group: Group, name: string] {
  const names = path.split('/');
  const last = names.pop()!;
  let group = content;
  for (const name of names) {
    const inner = has(group, name) ? group[name] : undefined;
    const next: Group = isGroup(inner) ? inner : inner === undefined ? {} : { '': inner };
    set(group, name, next);
    group = next;
  }
  return [group, last];
}
function setValue(group: Group, name: string, value: string | number | null): void {
  const inner = has(group, name) ? group[name] : undefined;
  if (isGroup(inner)) setValue(inner, '', value);
  else set(group, name, value);
}
function writeValue(storage: string, path: string, value: string | number): void {
  // As JSON keeps it: without infinite numbers, and without the sign of -0.
  const stored = typeof value !== 'number' ? value : Number.isFinite(value) ? value + 0 : null;
  change(storage, (content) => setValue(...findPlace(content, path), stored));
}

export const hasGroup = (storage: string, path: string): boolean => find(storage, path) !== undefined;
export const writeNumber: (storage: string, path: string, value: number) => void = writeValue;
export const writeString: (storage: string, path: string, value: string) => void = writeValue;
/** Without a saved value the variable stays as it is. */
export function readNumber(storage: string, path: string, variable: Variable): void {
  const value = findValue(storage, path);
  if (typeof value === 'number') variable.setNumber(value);
  else if (typeof value === 'string') variable.setNumber(Number.parseFloat(value) || 0);
}
export function readString(storage: string, path: string, variable: Variable): void {
  const value = findValue(storage, path);
  if (typeof value === 'string' || typeof value === 'number') variable.setString(String(value));
}
export function deleteGroup(storage: string, path: string): void {
  if (!hasGroup(storage, path)) return;
  change(storage, (content) => {
    const [group, name] = findPlace(content, path);
    delete group[name];
  });
}
export const clear = (storage: string): void =>
  change(storage, (content) => {
    for (const name of Object.keys(content)) delete content[name];
  });
