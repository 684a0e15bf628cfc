import {
  type Kinds,
  RuntimeBehavior,
  RuntimeObject,
  type Saved,
  savedClasses,
  Variable,
} from '@runtime/engine';

/*
 * The state of running objects as plain data: what saves hold, and what players of one game send each other.
 */

/** Plain JSON, in which what JSON lacks is a record with a `$` member. */
export type Encoded = null | boolean | number | string | Encoded[] | { [key: string]: Encoded };
export type SavedFields = { fields: Record<string, Encoded>; state?: Encoded };

/** Names a variable of a save: the key of its container, then its name and those of its children. */
export type VariablePath = string[];

const notSavable = Symbol('not savable');
const maxDepth = 40;

/** By prototype: online games write hundreds of objects many times a second. */
const notSavedNames = new WeakMap<object, ReadonlySet<string>>();
function getNotSaved(instance: object): ReadonlySet<string> {
  const prototype = Object.getPrototypeOf(instance);
  let names = notSavedNames.get(prototype);
  if (!names) {
    const found: string[] = [];
    for (let type = instance.constructor; type; type = Object.getPrototypeOf(type))
      if (Object.hasOwn(type, 'notSaved')) found.push(...Reflect.get(type, 'notSaved'));
    names = new Set(found);
    notSavedNames.set(prototype, names);
  }
  return names;
}

/** What a class may have beside its fields. Where it has none, a save must not put anything there. */
const hooks: ReadonlySet<string> = new Set<keyof Saved>([
  'getSaveState',
  'onRestored',
  'keepUnsaved',
  'getTimelessState',
]);

function isOfKind(instance: object, name: string, value: unknown): boolean {
  const kinds: Kinds | undefined = Reflect.get(instance.constructor, 'kinds');
  const isRight = kinds && Object.hasOwn(kinds, name) ? kinds[name] : undefined;
  return !isRight || value === null || (Array.isArray(value) ? value.every(isRight) : isRight(value));
}

export class FieldWriter {
  private readonly classNames = new Map([...savedClasses].map(([name, { prototype }]) => [prototype, name]));

  constructor(
    private readonly findPath: (variable: Variable) => VariablePath | undefined,
    /** Names an object for the reader. */
    private readonly getId: (object: RuntimeObject) => Encoded = ({ id }) => id,
  ) {}

  /** Leaves out what `isKnown` says, without encoding it. */
  writeFields(
    instance: object,
    depth = 0,
    isKnown?: (name: string, value: unknown) => boolean,
  ): SavedFields['fields'] {
    const notSaved = getNotSaved(instance);
    const fields: SavedFields['fields'] = {};
    for (const name of Object.keys(instance)) {
      const value = (instance as Record<string, unknown>)[name];
      if (isKnown?.(name, value) || notSaved.has(name)) continue;
      const encoded = this.encodeAny(value, depth);
      if (encoded !== notSavable) fields[name] = encoded;
    }
    return fields;
  }
  /** Returns undefined for a field that isn't saved. */
  writeField(instance: object, name: string): Encoded | undefined {
    if (!Object.hasOwn(instance, name) || getNotSaved(instance).has(name)) return undefined;
    return this.encode(Reflect.get(instance, name));
  }
  write(instance: object & Saved, depth = 0): SavedFields {
    return {
      fields: this.writeFields(instance, depth),
      ...(instance.getSaveState && { state: this.encode(instance.getSaveState()) }),
    };
  }

  /** Returns undefined when something in the value can't be saved. */
  encode(value: unknown): Encoded | undefined {
    const encoded = this.encodeAny(value, 0);
    return encoded === notSavable ? undefined : encoded;
  }
  private encodeAny(value: unknown, depth: number): Encoded | typeof notSavable {
    if (value === null || typeof value === 'string' || typeof value === 'boolean') return value;
    if (value === undefined) return { $: 'undefined' };
    if (typeof value === 'number')
      return Number.isFinite(value) ? value : { $: 'number', text: String(value) };
    if (typeof value !== 'object' || depth > maxDepth) return notSavable;
    if (value instanceof RuntimeObject) return { $: 'object', id: this.getId(value) };
    if (value instanceof RuntimeBehavior)
      return { $: 'behavior', id: this.getId(value.owner), name: value.name };
    if (value instanceof Variable)
      return { $: 'variable', path: this.findPath(value) ?? null, json: value.toJson() };

    const prototype = Object.getPrototypeOf(value);
    const className = this.classNames.get(prototype);
    if (className) return { $: 'instance', className, ...this.write(value, depth + 1) };
    const isRecord = prototype === Object.prototype || prototype === null;
    if (!isRecord && !(Array.isArray(value) || value instanceof Map || value instanceof Set))
      return notSavable;
    const items: Encoded[] = [];
    for (const item of isRecord ? Object.entries(value) : (value as Iterable<unknown>)) {
      const encoded = this.encodeAny(item, depth + 1);
      if (encoded === notSavable) return notSavable;
      items.push(encoded);
    }
    if (Array.isArray(value)) return items;
    return {
      $: value instanceof Map ? 'map' : value instanceof Set ? 'set' : prototype ? 'record' : 'dictionary',
      items,
    };
  }
}

export class FieldReader {
  private readonly restored: (() => void)[] = [];

  constructor(
    /** By the ids that the writer gave them. */
    private readonly objects: Pick<ReadonlyMap<unknown, RuntimeObject>, 'get' | 'has'>,
    private readonly findVariable: (path: VariablePath) => Variable | undefined,
  ) {}

  /** Without its state, an instance that has one isn't told that it was restored. */
  read(instance: object & Saved, { fields, state }: SavedFields): void {
    const notSaved = getNotSaved(instance);
    // Never a method or an accessor, whatever the save says.
    for (const [name, value] of Object.entries(fields)) {
      if (notSaved.has(name) || hooks.has(name) || (name in instance && !Object.hasOwn(instance, name)))
        continue;
      const decoded = this.decode(value, Reflect.get(instance, name));
      if (isOfKind(instance, name, decoded)) Reflect.set(instance, name, decoded);
    }
    if (instance.onRestored && (state !== undefined || !instance.getSaveState))
      this.restored.push(() => instance.onRestored?.(this.decode(state ?? null) as never));
  }
  /** To call after everything was read. */
  finish(): void {
    for (const notify of this.restored.splice(0)) notify();
  }

  /** An instance of a registered class is read into `current`, which others may hold. */
  decode(value: Encoded, current?: unknown): unknown {
    if (value === null || typeof value !== 'object') return value;
    if (Array.isArray(value)) {
      // Objects that aren't in the save leave the lists that held them.
      const isGone = (item: Encoded) => isReference(item) && !this.objects.has(item.id);
      return value.filter((item) => !isGone(item)).map((item) => this.decode(item));
    }
    const items = () => this.decode(value['items'] ?? []) as [string, unknown][];
    const pairs = () => items().filter((pair) => pair.length === 2);
    const object = this.objects.get(value['id']) ?? null;
    switch (value['$']) {
      case 'number':
        return Number(value['text']);
      case 'object':
        return object;
      case 'behavior':
        return object?.behaviors.find(({ name }) => name === value['name']) ?? null;
      case 'variable':
        return this.decodeVariable(value['path'] as VariablePath | null, String(value['json']));
      case 'map':
        return new Map(pairs());
      case 'set':
        return new Set(items());
      case 'record':
      case 'dictionary': {
        const entries = (value['items'] as [string, Encoded][]).map(([name, item]) => [
          name,
          this.decode(item),
        ]);
        return Object.setPrototypeOf(
          Object.fromEntries(entries),
          value['$'] === 'record' ? Object.prototype : null,
        );
      }
      case 'instance': {
        const prototype = savedClasses.get(String(value['className']))?.prototype;
        if (!prototype) return current;
        const instance =
          current && Object.getPrototypeOf(current) === prototype ? current : Object.create(prototype);
        this.read(instance, value as SavedFields);
        return instance;
      }
      default:
        return undefined;
    }
  }
  private decodeVariable(path: VariablePath | null, json: string): Variable {
    const found = path && this.findVariable(path);
    if (found) return found;
    const local = new Variable();
    local.fromJson(json);
    return local;
  }
}

const isReference = (value: Encoded): value is { $: string; id: Encoded } =>
  typeof value === 'object' &&
  value !== null &&
  !Array.isArray(value) &&
  (value['$'] === 'object' || value['$'] === 'behavior');
