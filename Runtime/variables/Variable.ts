import type { VariableData, VariableType } from '@core/tables/savedFormat';
import { toFinite, writeNumber } from '../numbers';
import { readNumber } from './readNumber';

type Value = string | number | boolean;

/** Shared by all empty collections, so that simple variables stay small. */
const noChildren: Record<string, Variable> = Object.freeze(Object.create(null));
const noElements: Variable[] = Object.freeze([]) as never;

/** Reading a value takes more of the stack than writing it: what other players send must not end in an error here. */
const mostLevels = 500;

/**
 * A variable of a running game: a string, a number, a boolean, or a structure or array of others. Reading it as
 * another type converts; writing changes the type. A child that isn't there reads as a new variable, and only
 * joins its parent when something is written to it.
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
  /** Where a missing child goes once it is written to. */
  private missingFrom: { parent: Variable; key: string | number } | null = null;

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
    if (!this.isSet) this.markSet();
    this._type = type;
    this._children = type === 'structure' ? Object.create(null) : noChildren;
    this._childrenArray = type === 'array' ? [] : noElements;
  }

  /** Every first write passes here. */
  private markSet(): void {
    this.isSet = true;
    if (!this.missingFrom) return;
    const { parent, key } = this.missingFrom;
    this.missingFrom = null;
    parent.findStored().putChild(key, this);
  }
  /** Itself, unless it was missing and another variable has taken its place since. */
  private findStored(): Variable {
    const { missingFrom } = this;
    return missingFrom?.parent.findStored().findChild(missingFrom.key) ?? this;
  }

  // --- Simple values

  getAsNumber(): number {
    if (this._type === 'number') return this._value;
    if (this._type === 'string') return readNumber(this._str);
    return this._type === 'boolean' && this._bool ? 1 : 0;
  }
  getAsString(): string {
    if (this._type === 'string') return this._str;
    if (this._type === 'number') return this.isSet ? writeNumber(this._value) : Variable.unsetText;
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

  /** The value as the name or the position of a child. */
  getAsKey(): string | number {
    return this._type === 'string' ? this._str : this.getAsNumber();
  }

  setNumber(value: number): void {
    if (this._type !== 'number') this.become('number');
    if (!this.isSet) this.markSet();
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
  getChild(key: string | number): Variable {
    return this.findChild(key) ?? this.makeMissingChild(key);
  }
  removeChild(name: string): void {
    if (this._type === 'structure') delete this._children[name];
  }
  getChildNames(): string[] {
    return Object.keys(this._children);
  }

  // --- Arrays

  getChildAt(index: number): Variable {
    return this.findChild(index) ?? this.makeMissingChild(index);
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

  private findChild(key: string | number): Variable | undefined {
    return this._type === 'array' ? this._childrenArray[toPosition(key)] : this._children[key];
  }
  private makeMissingChild(key: string | number): Variable {
    const child = new Variable();
    child.missingFrom = { parent: this, key };
    return child;
  }
  private putChild(key: string | number, child: Variable): void {
    if (this.isPrimitive()) this.become(typeof key === 'number' ? 'array' : 'structure');
    if (this._type === 'structure') {
      this._children[key] = child;
      return;
    }
    const elements = this._childrenArray;
    const position = toPosition(key);
    // An index before the start or far beyond the end is a bug in the game: don't allocate millions of elements.
    if (!(position >= 0 && position < elements.length + 100_000)) return;
    while (elements.length < position) elements.push(new Variable());
    elements[position] = child;
  }

  clone(): Variable {
    const copy = new Variable();
    copy.copyFrom(this);
    return copy;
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
  /** What is nested too deeply is left out. */
  fromObject(value: unknown, level = 0): void {
    if (level > mostLevels) return;
    if (Array.isArray(value)) {
      this.become('array');
      for (const item of value) {
        const element = new Variable();
        element.fromObject(item, level + 1);
        this._childrenArray.push(element);
      }
    } else if (typeof value === 'object' && value !== null) {
      this.become('structure');
      for (const [name, item] of Object.entries(value)) this.getChild(name).fromObject(item, level + 1);
    } else if (typeof value === 'number') this.setNumber(toFinite(value));
    else if (typeof value === 'boolean') this.setBoolean(value);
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

const toPosition = (key: string | number): number =>
  Math.floor(typeof key === 'number' ? key : readNumber(key));

function guessType({ children, value }: VariableData): string {
  if (children) return 'structure';
  return typeof value === 'number' || typeof value === 'boolean' ? typeof value : 'string';
}
