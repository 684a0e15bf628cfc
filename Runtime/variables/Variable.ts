import type { VariableData, VariableType } from '../data';
import { readNumber } from './readNumber';

type Value = string | number | boolean;

/** Shared by all empty collections, so that simple variables stay small. */
const noChildren: Record<string, Variable> = Object.freeze(Object.create(null));
const noElements: Variable[] = Object.freeze([]) as never;

/**
 * A variable of a running game: a string, a number, a boolean, or a structure or array of others. Reading it as another
 * type converts; writing changes the type. Accessing a missing child creates it.
 */
export class Variable {
  /** The value of strings that were never set. Games made when it was '0' keep that. */
  static unsetText = '';

  _type: VariableType = 'number';
  _str = '';
  _value = 0;
  _bool = false;
  _children: Record<string, Variable> = noChildren;
  _childrenArray: Variable[] = noElements;
  private isSet = false;

  constructor(data?: VariableData) {
    if (data) this.load(data);
  }

  /** Loads the value of a variable as projects save it. */
  load(data: VariableData): void {
    const type = data.type || guessType(data);
    if (type === 'structure') {
      this.castTo('structure');
      this.clearChildren();
      for (const child of data.children ?? []) this.getChild(child.name ?? '').load(child);
    } else if (type === 'array') {
      this.castTo('array');
      this.clearChildren();
      for (const child of data.children ?? []) this._childrenArray.push(new Variable(child));
    } else if (type === 'number') this.setNumber(readNumber(data.value ?? 0));
    else if (type === 'boolean') this.setBoolean(data.value === true || data.value === 'true');
    else this.setString(String(data.value ?? Variable.unsetText));
  }

  /** Whether it still has the value that it was given by this data. */
  hasValueOf(data: VariableData): boolean {
    return this.toJson() === new Variable(data).toJson();
  }

  getType(): VariableType {
    return this._type;
  }
  isPrimitive(): boolean {
    return this._type !== 'structure' && this._type !== 'array';
  }

  /** Casts it to another type, keeping as much of the value as possible. */
  castTo(type: VariableType): void {
    if (type === this._type) return;
    if (type === 'string') this.setString(this.getAsString());
    else if (type === 'number') this.setNumber(this.getAsNumber());
    else if (type === 'boolean') this.setBoolean(this.getAsBoolean());
    else if (type === 'structure') {
      const elements = this._childrenArray;
      this.become('structure');
      elements.forEach((element, index) => {
        this._children[index] = element;
      });
    } else if (type === 'array') {
      const children = Object.values(this._children);
      this.become('array');
      this._childrenArray.push(...children);
    }
  }
  private become(type: VariableType): void {
    this._type = type;
    this.isSet = true;
    this._children = type === 'structure' ? Object.create(null) : noChildren;
    this._childrenArray = type === 'array' ? [] : noElements;
  }

  // --- Simple values

  getAsNumber(): number {
    if (this._type === 'number') return this._value;
    if (this._type === 'string') return readNumber(this._str);
    return this._type === 'boolean' && this._bool ? 1 : 0;
  }
  getAsString(): string {
    if (this._type === 'string') return this._str;
    if (this._type === 'number') return this.isSet ? String(this._value) : Variable.unsetText;
    if (this._type === 'boolean') return this._bool ? 'true' : 'false';
    return this.toJson();
  }
  getAsBoolean(): boolean {
    if (this._type === 'boolean') return this._bool;
    if (this._type === 'number') return this._value !== 0;
    if (this._type === 'string') return this._str !== '' && this._str !== '0' && this._str !== 'false';
    return true;
  }
  getValue(): Value {
    if (this._type === 'number') return this._value;
    return this._type === 'boolean' ? this._bool : this.getAsString();
  }

  setNumber(value: number): void {
    if (this._type !== 'number') this.become('number');
    this.isSet = true;
    this._value = value;
  }
  setString(value: string): void {
    if (this._type !== 'string') this.become('string');
    this._str = value;
  }
  setBoolean(value: boolean): void {
    if (this._type !== 'boolean') this.become('boolean');
    this._bool = value;
  }
  setValue(value: Value): void {
    if (typeof value === 'number') this.setNumber(value);
    else if (typeof value === 'boolean') this.setBoolean(value);
    else this.setString(String(value));
  }
  toggle(): void {
    this.setBoolean(!this.getAsBoolean());
  }

  // --- Structures

  hasChild(name: string): boolean {
    return name in this._children;
  }
  getChild(name: string): Variable {
    if (this._type === 'array') return this.getChildAt(readNumber(name));
    if (this._type !== 'structure') this.become('structure');
    const child = this._children[name];
    if (child) return child;
    const made = new Variable();
    this._children[name] = made;
    return made;
  }
  removeChild(name: string): void {
    if (this._type === 'structure') delete this._children[name];
  }
  getChildNames(): string[] {
    return Object.keys(this._children);
  }

  // --- Arrays

  getChildAt(index: number): Variable {
    if (this._type === 'structure') return this.getChild(String(index));
    if (this._type !== 'array') this.become('array');
    const position = Math.max(0, Math.floor(index));
    // An index far beyond the end is a bug in the game: don't allocate millions of elements.
    if (position >= this._childrenArray.length + 100_000) return new Variable();
    while (this._childrenArray.length <= position) this._childrenArray.push(new Variable());
    return this._childrenArray[position]!;
  }
  /** Puts a copy at the end. */
  push(value: Variable | Value): void {
    this.castTo('array');
    const element = new Variable();
    if (value instanceof Variable) element.copyFrom(value);
    else element.setValue(value);
    this._childrenArray.push(element);
  }
  removeAt(index: number): void {
    if (index >= 0 && index < this._childrenArray.length) this._childrenArray.splice(Math.floor(index), 1);
  }

  // --- Both

  getChildrenCount(): number {
    return this._type === 'array' ? this._childrenArray.length : Object.keys(this._children).length;
  }
  getChildren(): Variable[] {
    return this._type === 'array' ? this._childrenArray : Object.values(this._children);
  }
  clearChildren(): void {
    if (!this.isPrimitive()) this.become(this._type);
  }

  copyFrom(other: Variable): void {
    if (other === this) return;
    // What is copied may contain this variable, so it is read whole first.
    this.fromObject(other.toObject());
  }

  // --- Plain data

  toObject(): unknown {
    if (this._type === 'array') return this._childrenArray.map((element) => element.toObject());
    if (this._type !== 'structure') return this.getValue();
    const names = Object.keys(this._children);
    return Object.fromEntries(names.map((name) => [name, this._children[name]!.toObject()]));
  }
  fromObject(value: unknown): void {
    if (Array.isArray(value)) {
      this.become('array');
      for (const item of value) {
        const element = new Variable();
        element.fromObject(item);
        this._childrenArray.push(element);
      }
    } else if (typeof value === 'object' && value !== null) {
      this.become('structure');
      for (const [name, item] of Object.entries(value)) this.getChild(name).fromObject(item);
    } else if (typeof value === 'number' || typeof value === 'boolean') this.setValue(value);
    else this.setString(value === null || value === undefined ? '' : String(value));
  }
  toJson(): string {
    return JSON.stringify(this.toObject());
  }
  /** Returns false, and changes nothing, when the text isn't JSON. */
  fromJson(text: string): boolean {
    try {
      this.fromObject(JSON.parse(text));
      return true;
    } catch {
      return false;
    }
  }
}

function guessType({ children, value }: VariableData): string {
  if (children) return 'structure';
  return typeof value === 'number' || typeof value === 'boolean' ? typeof value : 'string';
}
