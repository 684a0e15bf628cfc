import { Vector, VectorString } from '../../binding/collections';
import {
  insertAt,
  itemAt,
  moveItem,
  positionOf,
  removeAt,
  removeNamed,
  replaceAll,
} from '../../binding/namedList';
import { type JsonRecord, readBoolean, readList, readNumber, readString } from '../../serialization/json';
import { loaded, SerializableObject } from '../../serialization/SerializableObject';
import type { VariableData } from '../../tables/savedFormat';
import { newUuid } from '../../tables/uuid';
import { Namings } from '../NameIndex';

export const variableNamings = new Namings();

/** The name of each type in files and events, by its enum value. */
const typeNames = ['string', 'number', 'boolean', 'structure', 'array', 'mixed', 'unknown'] as const;
export type VariableTypeName = (typeof typeNames)[number];

/** For variables without a stored identifier: they get this one with the next change, and undo steps have it before. */
const reservedUuids = new WeakMap<Variable, string>();

/** A variable with its initial value: a string, a number, a boolean, or a structure or array of other variables. */
export class Variable extends SerializableObject {
  static readonly String = 0;
  static readonly Number = 1;
  static readonly Boolean = 2;
  static readonly Structure = 3;
  static readonly Array = 4;
  /** Stands for the variables of several objects whose types differ. */
  static readonly MixedTypes = 5;
  static readonly Unknown = 6;

  static isPrimitive(type: number): boolean {
    return type <= Variable.Boolean;
  }
  static typeAsString(type: number): VariableTypeName {
    return typeNames[type] ?? 'unknown';
  }

  private ownName = '';
  type: number = Variable.String;
  value: string | number | boolean = '';
  /** The variables in a structure or an array. */
  readonly children: Variable[] = [];
  isMixed = false;
  folded = false;
  persistentUuid = '';

  /** Its name in the container or structure that holds it; empty in an array. */
  get name(): string {
    return this.ownName;
  }
  set name(name: string) {
    this.ownName = name;
    variableNamings.count++;
  }

  getType(): number {
    return this.type;
  }

  // --- Simple values

  getString(): string {
    return String(this.value);
  }
  setString(value: string): void {
    this.setSimpleValue(Variable.String, value);
  }
  getValue(): number {
    return typeof this.value === 'string' ? Number.parseFloat(this.value) || 0 : Number(this.value);
  }
  setValue(value: number): void {
    this.setSimpleValue(Variable.Number, value);
  }
  getBool(): boolean {
    const { value } = this;
    return typeof value === 'string' ? value !== '' && value !== '0' && value !== 'false' : Boolean(value);
  }
  setBool(value: boolean): void {
    this.setSimpleValue(Variable.Boolean, value);
  }
  private setSimpleValue(type: number, value: string | number | boolean): void {
    this.type = type;
    this.value = value;
    this.isMixed = false;
    this.clearChildren();
  }

  /** Casts it to another type, keeping as much of the value as possible. What was mixed stays so. */
  castTo(type: VariableTypeName): void {
    const { isMixed } = this;
    if (type === 'string') this.setString(this.getString());
    else if (type === 'number') this.setValue(this.getValue());
    else if (type === 'boolean') this.setBool(this.getBool());
    else if (type === 'structure') this.becomeCollection(Variable.Structure);
    else if (type === 'array') this.becomeCollection(Variable.Array);
    if (Variable.isPrimitive(this.type)) this.isMixed = isMixed;
  }
  private becomeCollection(type: number): void {
    if (this.type === type) return;
    const isMixed = this.type === Variable.MixedTypes || this.children.some((child) => child.isMixedInside());
    this.isMixed = isMixed && type === Variable.Array;
    // The elements of a mixed array are unknown.
    if (this.isMixed) this.clearChildren();
    this.type = type;
    this.value = '';
    this.children.forEach((child, index) => {
      child.name = type === Variable.Array ? '' : String(index);
    });
  }

  /** Whether it stands for several variables with different values. */
  hasMixedValues(): boolean {
    return this.isMixed;
  }
  /** Whether it, or something in it, does. */
  isMixedInside(): boolean {
    return this.isMixed || this.children.some((child) => child.isMixedInside());
  }
  /** Gives a copy of it values of its own. */
  settle(): this {
    if (this.type === Variable.MixedTypes) this.setString('');
    this.isMixed = false;
    for (const child of this.children) child.settle();
    return this;
  }

  // --- Structures

  hasChild(name: string): boolean {
    return positionOf(this.children, name) >= 0;
  }
  /** The child of that name; a missing one is created. */
  getChild(name: string): Variable {
    this.becomeCollection(Variable.Structure);
    const child = this.children.find((candidate) => candidate.name === name);
    return child ?? this.append(name, new Variable());
  }
  insertChild(name: string, variable: Variable): Variable {
    this.becomeCollection(Variable.Structure);
    const position = positionOf(this.children, name);
    const copy = this.append(name, variable.clone());
    if (position >= 0) {
      removeAt(this.children, position);
      moveItem(this.children, this.children.length - 1, position);
    }
    return copy;
  }
  removeChild(name: string): void {
    removeNamed(this.children, name);
  }
  renameChild(oldName: string, newName: string): boolean {
    const child = this.children.find((candidate) => candidate.name === oldName);
    if (!child || this.hasChild(newName)) return false;
    child.name = newName;
    return true;
  }
  getAllChildrenNames(): VectorString {
    return new VectorString(this.children.map((child) => child.name));
  }

  // --- Arrays

  getAtIndex(index: number): Variable {
    return itemAt(this.children, index, 'child');
  }
  pushNew(): Variable {
    this.becomeCollection(Variable.Array);
    return this.append('', new Variable());
  }
  insertAtIndex(variable: Variable, index: number): Variable {
    this.becomeCollection(Variable.Array);
    const copy = variable.clone();
    copy.name = '';
    return insertAt(this.children, copy, index);
  }
  removeAtIndex(index: number): void {
    removeAt(this.children, index);
  }
  moveChildInArray(from: number, to: number): void {
    moveItem(this.children, from, to);
  }
  getAllChildrenArray(): Vector<Variable> {
    return new Vector([...this.children]);
  }

  // --- Both

  getChildrenCount(): number {
    return this.children.length;
  }
  clearChildren(): void {
    replaceAll(this.children, []);
  }
  private append(name: string, child: Variable): Variable {
    child.name = name;
    this.children.push(child);
    return child;
  }

  isFolded(): boolean {
    return this.folded;
  }
  setFolded(folded: boolean): void {
    this.folded = folded;
  }
  getPersistentUuid(): string {
    return this.persistentUuid;
  }
  resetPersistentUuid(): this {
    this.persistentUuid = newUuid();
    for (const child of this.children) child.resetPersistentUuid();
    return this;
  }
  ensurePersistentUuids(): void {
    this.persistentUuid ||= this.reserveUuid();
    for (const child of this.children) child.ensurePersistentUuids();
  }

  private reserveUuid(): string {
    const uuid = reservedUuids.get(this) ?? newUuid();
    reservedUuids.set(this, uuid);
    return uuid;
  }

  clone(): Variable {
    return loaded(new Variable(), this.save());
  }

  /** With `isIdentified`, the data also has the identifiers that aren't stored yet. */
  save(isIdentified = false): VariableData {
    const persistentUuid = this.persistentUuid || (isIdentified && this.reserveUuid());
    const data: VariableData = {};
    if (this.folded) data.folded = true;
    if (this.isMixed) data.hasMixedValues = true;
    if (this.name) data.name = this.name;
    if (persistentUuid) data.persistentUuid = persistentUuid;
    data.type = Variable.typeAsString(this.type);
    if (Variable.isPrimitive(this.type)) data.value = this.value;
    else data.children = this.children.map((child) => child.save(isIdentified));
    return data;
  }

  load(data: JsonRecord): void {
    const children = readList(data, 'children', (item) => loaded(new Variable(), item));
    const type = readType(data);
    const value = readValue(data, type);
    this.name = readString(data, 'name');
    this.folded = readBoolean(data, 'folded');
    this.persistentUuid = readString(data, 'persistentUuid');
    this.type = type;
    this.value = value;
    this.isMixed = readBoolean(data, 'hasMixedValues');
    replaceAll(this.children, children);
  }

  protected override destroyChildren(): void {
    this.clearChildren();
  }
}

/** Without a type, it is inferred from the value. */
function readType(data: JsonRecord): number {
  const name = readString(data, 'type').toLowerCase();
  const type = typeNames.indexOf(name as VariableTypeName);
  if (type >= 0) return type;
  if (Array.isArray(data['children'])) return Variable.Structure;
  if (typeof data['value'] === 'number') return Variable.Number;
  return typeof data['value'] === 'boolean' ? Variable.Boolean : Variable.String;
}

function readValue(data: JsonRecord, type: number): string | number | boolean {
  if (type === Variable.Number) return readNumber(data, 'value');
  if (type === Variable.Boolean) return readBoolean(data, 'value');
  return type === Variable.String ? readString(data, 'value') : '';
}
