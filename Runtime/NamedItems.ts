/** Items by name. A plain record, so that the debugger can walk and edit it like any other data. */
export class NamedItems<T> {
  items: Record<string, T> = Object.create(null) as Record<string, T>;

  get(name: string): T | undefined {
    return this.items[name];
  }
  set(name: string, item: T): T {
    this.items[name] = item;
    return item;
  }
  has(name: string): boolean {
    return name in this.items;
  }
  delete(name: string): void {
    delete this.items[name];
  }
  clear(): void {
    this.items = Object.create(null) as Record<string, T>;
  }
  names(): string[] {
    return Object.keys(this.items);
  }
  values(): T[] {
    return Object.values(this.items);
  }
}
