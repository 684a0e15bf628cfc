import { BoundObject } from './BoundObject';

/** The vector types exposed to callers. Inside the library, lists are plain arrays; `items` is that array. */
export class Vector<Item> extends BoundObject {
  constructor(readonly items: Item[] = []) {
    super();
  }
  size(): number {
    return this.items.length;
  }
  at(index: number): Item {
    const item = this.items[index];
    if (item === undefined)
      throw new RangeError(`There is no item ${index} in a list of ${this.items.length}.`);
    return item;
  }
  get(index: number): Item {
    return this.at(index);
  }
  set(index: number, item: Item): void {
    this.items[index] = item;
  }
  push_back(item: Item): void {
    this.items.push(item);
  }
  clear(): void {
    this.items.length = 0;
  }
  toJSArray(): Item[] {
    return [...this.items];
  }
}

export class VectorString extends Vector<string> {}
export class VectorInt extends Vector<number> {}

export class SetString extends BoundObject {
  constructor(readonly items = new Set<string>()) {
    super();
  }
  toNewVectorString(): VectorString {
    return new VectorString([...this.items]);
  }
}

/** Maps by name, in insertion order. */
export class MapString<Value> extends BoundObject {
  constructor(readonly items = new Map<string, Value>()) {
    super();
  }
  has(name: string): boolean {
    return this.items.has(name);
  }
  get(name: string): Value {
    const value = this.items.get(name);
    if (value === undefined) throw new RangeError(`There is nothing named "${name}" in this map.`);
    return value;
  }
  set(name: string, value: Value): void {
    this.items.set(name, value);
  }
  keys(): VectorString {
    return new VectorString([...this.items.keys()]);
  }
}

export class MapStringString extends MapString<string> {}
