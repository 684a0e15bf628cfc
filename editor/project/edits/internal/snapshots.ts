/**
 * Snapshots of a list of instances, events or variables. Each shares with the one before it whatever didn't change, so a
 * step costs memory for its own changes only, and restoring one touches only the items that differ.
 */
import type { Project } from '@core/library';
import type { Json, JsonRecord } from '@core/serialization/json';
import { getItemAccess, type Item, type ItemAccess, type UndoableContainer } from './itemAccess';

interface Entry {
  item: Item;
  /** Without the sub-events, which are `children`. */
  record: JsonRecord;
  readonly children: Snapshot;
}

/** Entries are kept in chunks: otherwise every step would copy an array of 100,000 pointers. */
type Chunk = readonly Entry[];
export type Snapshot = readonly Chunk[];

const chunkSize = 256;
const emptySnapshot: Snapshot = [];

/** Undoing a deletion creates a new item. Other snapshots still name the dead one, and find its successor here. */
const successors = new WeakMap<Item, Item>();

/** For records that are in no list. The items themselves could keep a closed project in memory. */
const noItem = { isAlive: false } as Item;

/** The items as they are now, without the list that they are in: it only tells of which kind they are. */
export function holdItems(list: UndoableContainer, items: readonly Item[]): Snapshot {
  const access = getItemAccess(list);
  const hold = (item: Item): Entry => {
    const subList = access.getSubList?.(item);
    const children = subList ? holdAll(access.getItems(subList)) : emptySnapshot;
    return { item: noItem, record: access.save(item), children };
  };
  const holdAll = (all: readonly Item[]): Snapshot => (all.length > 0 ? [all.map(hold)] : emptySnapshot);
  return holdAll(items);
}

/** As the items were saved, with their sub-events. */
export const getRecords = (snapshot: Snapshot): JsonRecord[] =>
  snapshot
    .flat()
    .map(({ record, children }) =>
      children.length > 0 ? { ...record, events: getRecords(children) } : record,
    );

/** The revisions of the lists for which snapshots were taken or restored: as long as one stays, so does the order. */
const revisions = new WeakMap<Snapshot, number>();

function getItem(entry: Entry): Item {
  while (!entry.item.isAlive) {
    const successor = successors.get(entry.item);
    if (!successor) break;
    entry.item = successor;
  }
  return entry.item;
}

/** The item itself, or what undo has created in its place. */
export const findSuccessor = <Type extends Item>(item: Type): Type =>
  getItem({ item, record: {}, children: emptySnapshot }) as Type;

/**
 * Returns `previous` itself when nothing changed. Insertions, deletions and moves are always detected; with `changed`,
 * the content of all other known items is trusted to be the same.
 */
export function takeSnapshot(
  container: UndoableContainer,
  previous = emptySnapshot,
  changed?: ReadonlySet<object>,
): Snapshot {
  const access = getItemAccess(container);
  const revision = access.getRevision?.(container);
  /** Where the named items are, if the list can tell: then the others aren't looked at. */
  const positions =
    changed && access.getPosition && getPositions(container, changed as ReadonlySet<Item>, access);

  function captureItem(item: Item, known?: Entry): Entry {
    const subList = access.getSubList?.(item);
    const children = subList ? captureList(access.getItems(subList), known?.children) : emptySnapshot;
    let record = known?.record;
    if (!record || !changed || changed.has(item)) {
      const saved = access.save(item);
      if (!record || !isSameContent(record, saved)) record = saved;
    }
    return known?.record === record && known.children === children ? known : { item, record, children };
  }

  function captureChunk(chunk: Chunk): Chunk {
    if (positions) return chunk;
    let copy: Entry[] | undefined;
    for (let index = 0; index < chunk.length; index++) {
      const entry = chunk[index] as Entry;
      const captured = captureItem(entry.item, entry);
      if (captured === entry) continue;
      copy ??= [...chunk];
      copy[index] = captured;
    }
    return copy ?? chunk;
  }

  /** `positions` are in order. */
  function captureAt(positions: readonly number[], known: Snapshot): Snapshot {
    const chunks = [...known];
    let [index, start] = [0, 0];
    for (const position of positions) {
      for (; position >= start + chunks[index]!.length; index++) start += chunks[index]!.length;
      const entry = chunks[index]![position - start] as Entry;
      const captured = captureItem(entry.item, entry);
      if (captured === entry) continue;
      if (chunks[index] === known[index]) chunks[index] = [...known[index]!];
      (chunks[index] as Entry[])[position - start] = captured;
    }
    return chunks.some((chunk, at) => chunk !== known[at]) ? chunks : known;
  }

  function captureList(items: readonly Item[], known = emptySnapshot): Snapshot {
    if (items.length === 0) return emptySnapshot;
    // Nearly all lists of sub-events are short and unchanged: they are checked without allocating anything.
    const first = known[0];
    if (known.length !== 1 || first?.length !== items.length || !isAt(first, items, 0))
      return captureRuns(items, known);
    const chunk = captureChunk(first);
    return chunk === first ? known : [chunk];
  }

  function captureRuns(items: readonly Item[], known: Snapshot): Snapshot {
    const { runs, findEntry } = matchChunks(items, known);
    const chunks = runs.map((run) =>
      'chunk' in run ? captureChunk(run.chunk) : run.items.map((item) => captureItem(item, findEntry(item))),
    );
    const isSame = chunks.length === known.length && chunks.every((chunk, index) => chunk === known[index]);
    return isSame ? known : chunks;
  }

  let snapshot = previous;
  if (!positions || revisions.get(previous) !== revision)
    snapshot = captureList(access.getItems(container), previous);
  if (positions) snapshot = captureAt(positions, snapshot);
  if (revision !== undefined) revisions.set(snapshot, revision);
  return snapshot;
}

const getPositions = (list: UndoableContainer, items: ReadonlySet<Item>, access: ItemAccess): number[] =>
  Array.from(items, (item) => access.getPosition?.(list, item) ?? -1)
    .filter((position) => position >= 0)
    .sort((a, b) => a - b);

function isAt(chunk: Chunk, items: readonly Item[], start: number): boolean {
  for (let index = 0; index < chunk.length; index++) {
    const entry = chunk[index] as Entry;
    const item = items[start + index];
    if (entry.item !== item && getItem(entry) !== item) return false;
  }
  return true;
}

type Run = { chunk: Chunk } | { items: Item[] };

/**
 * Splits a list into the known chunks that are still in one piece, and runs of the items between them, whose entries
 * are to be found in the same order.
 */
function matchChunks(
  items: readonly Item[],
  known: Snapshot,
): { runs: Run[]; findEntry: (item: Item) => Entry | undefined } {
  const unmatched = new Map(known.map((chunk) => [getItem(chunk[0] as Entry), chunk]));
  const runs: Run[] = [];
  for (let position = 0; position < items.length; ) {
    const item = items[position] as Item;
    const chunk = unmatched.get(item);
    const last = runs.at(-1);
    if (chunk && isAt(chunk, items, position)) {
      unmatched.delete(item);
      runs.push({ chunk });
      position += chunk.length;
      continue;
    }
    if (last && 'items' in last && last.items.length < chunkSize) last.items.push(item);
    else runs.push({ items: [item] });
    position++;
  }
  return { runs, findEntry: searchInOrder([...unmatched.values()]) };
}

/** Most items still follow each other: after a deletion, stepping over the dead ones spares indexing thousands. */
function searchInOrder(chunks: readonly Chunk[]): (item: Item) => Entry | undefined {
  const entries = chunks.flat();
  let next = 0;
  let index: Map<Item, Entry> | undefined;
  return (item) => {
    let entry = entries[next];
    while (entry && !getItem(entry).isAlive) entry = entries[++next];
    if (entry?.item === item) {
      next++;
      return entry;
    }
    index ??= indexEntries(chunks);
    return index.get(item);
  };
}

/** The entries that differ, each with what it was; undefined if the lists don't hold the same items in the same order. */
function compareContents(from: Snapshot, to: Snapshot): [known: Entry, entry: Entry][] | undefined {
  if (from.length !== to.length) return undefined;
  const differences: [Entry, Entry][] = [];
  for (const [index, chunk] of from.entries()) {
    const other = to[index] as Chunk;
    if (chunk === other) continue;
    if (chunk.length !== other.length) return undefined;
    for (let at = 0; at < chunk.length; at++) {
      const [known, entry] = [chunk[at] as Entry, other[at] as Entry];
      if (known === entry) continue;
      if (getItem(known) !== getItem(entry)) return undefined;
      differences.push([known, entry]);
    }
  }
  return differences;
}

/**
 * Whether they have the same content in the same order, though some items may have been created anew, or be in other
 * chunks.
 */
export function areSameSnapshots(one: Snapshot, other: Snapshot): boolean {
  if (one === other) return true;
  let start = 0;
  while (start < one.length && one[start] === other[start]) start++;
  const [entries, others] = [one.slice(start).flat(), other.slice(start).flat()];
  return (
    entries.length === others.length &&
    entries.every((entry, index) => isSameEntry(entry, others[index] as Entry))
  );
}

const isSameEntry = (one: Entry, other: Entry): boolean =>
  one === other ||
  (isSameContent(one.record, other.record) && areSameSnapshots(one.children, other.children));

function indexEntries(chunks: Iterable<Chunk>): Map<Item, Entry> {
  const entries = new Map<Item, Entry>();
  for (const chunk of chunks) for (const entry of chunk) entries.set(getItem(entry), entry);
  return entries;
}

/**
 * Puts the container back into the state `wanted`. Items that exist in both states keep their identity.
 * Items that are loaded or created are added to `touched`.
 */
export function restoreSnapshot(
  container: UndoableContainer,
  current: Snapshot,
  wanted: Snapshot,
  project?: Project,
  touched?: Set<object>,
): void {
  const access = getItemAccess(container);
  const displaced: Item[] = [];
  const placed = new Set<Item>();

  function restoreItem(entry: Entry, known?: Entry): Item {
    let item = getItem(entry);
    if (!item.isAlive) {
      const successor = access.create(entry.record, project);
      successors.set(item, successor);
      item = entry.item = successor;
      touched?.add(item);
    } else if (known?.record !== entry.record && !isSameContent(access.save(item), entry.record)) {
      access.load(item, entry.record, project);
      touched?.add(item);
    }
    placed.add(item);
    const subList = access.getSubList?.(item);
    if (subList) restoreList(subList, known?.children ?? takeSnapshot(subList), entry.children);
    return item;
  }

  function restoreList(list: UndoableContainer, from: Snapshot, to: Snapshot): void {
    if (from === to) return;
    const differences = compareContents(from, to);
    if (differences) {
      for (const [known, entry] of differences) restoreItem(entry, known);
      return;
    }
    const [fromChunks, toChunks] = [new Set(from), new Set(to)];
    const known = indexEntries(from.filter((chunk) => !toChunks.has(chunk)));
    for (const item of known.keys()) displaced.push(item);
    const restoreChunks = (chunks: Snapshot) =>
      chunks.flatMap((chunk) =>
        chunk.map((entry) =>
          fromChunks.has(chunk) ? entry.item : restoreItem(entry, known.get(getItem(entry))),
        ),
      );
    // Only the part between what both have at the start and at the end is touched.
    let [head, tail] = [0, 0];
    const shortest = Math.min(from.length, to.length);
    while (head < shortest && from[head] === to[head]) head++;
    while (head + tail < shortest && from.at(-1 - tail) === to.at(-1 - tail)) tail++;
    const count = (chunks: Snapshot) => chunks.reduce((sum, chunk) => sum + chunk.length, 0);
    const items = access.getItems(list);
    const middle = restoreChunks(to.slice(head, to.length - tail));
    const [start, end] = [count(from.slice(0, head)), count(from.slice(0, from.length - tail))];
    const isSameOrder =
      middle.length === end - start && middle.every((item, index) => item === items[start + index]);
    if (!isSameOrder) access.setItems(list, items.slice(0, start).concat(middle, items.slice(end)));
  }

  // Items may have been added or removed without an edit, and a dead one must never end up in the list.
  restoreList(container, takeSnapshot(container, current, new Set()), wanted);
  for (const item of displaced) if (!placed.has(item)) discard(item, placed, access);
  const revision = access.getRevision?.(container);
  if (revision !== undefined) revisions.set(wanted, revision);
}

/** Destroys an item, but not the sub-events that have moved out of it. */
function discard(item: Item, placed: ReadonlySet<Item>, access: ItemAccess): void {
  const subList = item.isAlive && access.getSubList?.(item);
  if (subList) {
    for (const child of access.getItems(subList)) if (!placed.has(child)) discard(child, placed, access);
    access.setItems(subList, []);
  }
  item.destroy();
}

/** Snapshots share their entries: all of them get the new name, of their object or of their layer, at once. */
export function renameInInstances(
  snapshots: readonly Snapshot[],
  field: 'name' | 'layer',
  { oldName, newName, zOrderShift = 0 }: { oldName: string; newName: string; zOrderShift?: number },
): void {
  for (const chunk of new Set(snapshots.flat()))
    for (const entry of chunk)
      if (entry.record[field] === oldName)
        entry.record = {
          ...entry.record,
          [field]: newName,
          zOrder: Number(entry.record['zOrder']) + zOrderShift,
        };
}

/** Returns the function that leaves items out of snapshots, which go on sharing the others. */
export function makeFilter(isKept: (record: JsonRecord) => boolean): (snapshot: Snapshot) => Snapshot {
  const known = new Map<Chunk, Chunk>();
  const filterChunk = (chunk: Chunk): Chunk => {
    const kept =
      known.get(chunk) ??
      (chunk.every(({ record }) => isKept(record)) ? chunk : chunk.filter(({ record }) => isKept(record)));
    known.set(chunk, kept);
    return kept;
  };
  return (snapshot) => {
    const chunks = snapshot.map(filterChunk);
    if (chunks.every((chunk, index) => chunk === snapshot[index])) return snapshot;
    const filled = chunks.filter((chunk) => chunk.length > 0);
    return filled.length > 0 ? filled : emptySnapshot;
  };
}

/** Both expressions and JSON escape some characters, so only the longest part without them is searched for. */
const getSearchText = (name: string): string =>
  name.split(/["\\\p{Cc}]/u).reduce((longest, part) => (part.length > longest.length ? part : longest));

/**
 * The items of all snapshots that may use one of the names, not counting their sub-events. Each comes with the scopes that
 * it is in, from the outermost.
 */
function findUses(
  snapshots: readonly Snapshot[],
  names: readonly string[],
  access: ItemAccess,
): Map<Entry, readonly JsonRecord[]> {
  const texts = names.map(getSearchText);
  // They share most of what they hold.
  const seen = new Set<Snapshot | Chunk>();
  const found = new Map<Entry, readonly JsonRecord[]>();
  const isUsed = (record: JsonRecord): boolean => {
    const uses = access.getUses?.(record);
    const written = uses && texts.length > 0 ? JSON.stringify(uses) : '';
    const isNamed = written !== '' && texts.some((text) => written.includes(text));
    return isNamed || !!access.hasFormerContent?.(record);
  };
  const search = (snapshot: Snapshot, scopes: readonly JsonRecord[]) => {
    if (seen.has(snapshot)) return;
    seen.add(snapshot);
    for (const chunk of snapshot) {
      if (seen.has(chunk)) continue;
      seen.add(chunk);
      for (const entry of chunk) {
        if (!found.has(entry) && isUsed(entry.record)) found.set(entry, scopes);
        const scope = access.getScope?.(entry.record);
        search(entry.children, scope ? [...scopes, scope] : scopes);
      }
    }
  };
  for (const snapshot of snapshots) search(snapshot, []);
  return found;
}

/**
 * Lets a refactoring rewrite the items of the snapshots that use a name, together with the list itself: until it is
 * done, they are part of the list. Returns the function that ends this.
 */
export function lendItems(
  container: UndoableContainer,
  snapshots: readonly Snapshot[],
  names: readonly string[],
  project: Project,
): () => void {
  const access = getItemAccess(container);
  const putInside = (item: Item, scope: JsonRecord): Item => {
    const outer = access.create(scope, project);
    access.setItems(access.getSubList!(outer), [item]);
    return outer;
  };
  const lent = Array.from(findUses(snapshots, names, access), ([entry, scopes]) => {
    const item = access.create(entry.record, project);
    return { entry, item, outermost: scopes.reduceRight(putInside, item) };
  });
  if (lent.length === 0) return () => {};
  const items = [...access.getItems(container)];
  access.setItems(container, [...items, ...lent.map(({ outermost }) => outermost)]);
  return () => {
    access.setItems(container, items);
    for (const { entry, item, outermost } of lent) {
      entry.record = access.save(item);
      outermost.destroy();
    }
  };
}

/** View state, and the identifiers that are handed out when a dialog opens: changes of these aren't undone. */
const ignoredKeys = new Set([
  ...['folded', 'eventsSheetExpanded', 'scrollTop', 'cursorLine', 'cursorColumn'],
  'persistentUuid',
]);
const isContent = (key: string) => !ignoredKeys.has(key);

function isSameContent(one: Json, other: Json): boolean {
  if (Object.is(one, other)) return true;
  if (typeof one !== 'object' || typeof other !== 'object' || !one || !other) return false;
  if (Array.isArray(one) || Array.isArray(other))
    return (
      Array.isArray(one) &&
      Array.isArray(other) &&
      one.length === other.length &&
      one.every((value, index) => isSameContent(value, other[index]))
    );
  for (const key in one) if (!isSameContent(one[key], other[key]) && isContent(key)) return false;
  for (const key in other) if (!(key in one) && isContent(key)) return false;
  return true;
}
