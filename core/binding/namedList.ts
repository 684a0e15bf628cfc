/* Helpers for ordered containers of named items. Out-of-bounds positions from callers are clamped. */
import type { BoundObject } from './BoundObject';

export interface Named extends BoundObject {
  name: string;
}

export const positionOf = (items: readonly Named[], name: string): number =>
  items.findIndex((item) => item.name === name);

export function itemNamed<Item extends Named>(items: readonly Item[], name: string, kind: string): Item {
  const item = items.find((candidate) => candidate.name === name);
  if (!item) throw new RangeError(`There is no ${kind} named "${name}".`);
  return item;
}

export function itemAt<Item>(items: readonly Item[], index: number, kind: string): Item {
  const item = items[index];
  if (!item) throw new RangeError(`There is no ${kind} at ${index}: there are ${items.length}.`);
  return item;
}

export function insertAt<Item>(items: Item[], item: Item, position: number): Item {
  items.splice(clamp(position, items.length), 0, item);
  return item;
}

export function moveItem<Item>(items: Item[], from: number, to: number): void {
  if (from < 0 || from >= items.length) return;
  const [item] = items.splice(from, 1);
  items.splice(clamp(to, items.length), 0, item as Item);
}

/** Removes and destroys the item at a position. */
export function removeAt(items: BoundObject[], position: number): void {
  if (position >= 0) items.splice(position, 1)[0]?.destroy();
}

/** The same for the item of that name, if there is one. */
export function removeNamed(items: Named[], name: string): void {
  removeAt(items, positionOf(items, name));
}

export function removeWhere<Item extends BoundObject>(
  items: Item[],
  isUnwanted: (item: Item) => boolean,
): void {
  const unwanted = items.filter(isUnwanted);
  let length = 0;
  let next = 0;
  for (const item of items)
    if (item === unwanted[next]) next++;
    else items[length++] = item;
  items.length = length;
  for (const item of unwanted) item.destroy();
}

/** Replaces all items, and destroys the old ones. */
export function replaceAll<Item extends BoundObject>(items: Item[], others: Item[]): void {
  const former = items.splice(0, items.length);
  for (const item of others) items.push(item);
  for (const item of former) item.destroy();
}

/**
 * The same with items from a file, whose repeated names get a number. Version control merges two lists that each have got an
 * item of that name into one. As items are found by name, the second would be out of reach, and deleting it would delete the
 * first.
 */
export function replaceAllNamed<Item extends Named>(items: Item[], others: Item[]): void {
  const names = new Set(others.map(({ name }) => name));
  if (names.size < others.length) {
    const lastNumbers = new Map<string, number>();
    for (const item of others) {
      const { name } = item;
      const lastNumber = lastNumbers.get(name);
      let number = lastNumber ?? 1;
      if (lastNumber !== undefined) {
        do number++;
        while (names.has(name + number));
        item.name = name + number;
        names.add(item.name);
      }
      lastNumbers.set(name, number);
    }
  }
  replaceAll(items, others);
}

/** Like `replaceAll`, but destroys nothing: the caller answers for the items that it leaves out. */
export function adoptAll<Item>(items: Item[], others: readonly Item[]): void {
  items.length = others.length;
  for (let index = 0; index < others.length; index++) items[index] = others[index] as Item;
}

const clamp = (position: number, length: number) => Math.min(Math.max(0, position), length);
