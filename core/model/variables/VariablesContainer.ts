import {
  adoptAll,
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  positionOf,
  removeNamed,
  replaceAll,
  replaceAllNamed,
} from '../../binding/namedList';
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { VariableData } from '../../tables/savedFormat';
import { NameIndex } from '../NameIndex';
import { Variable, variableNamings } from './Variable';

/** The variables of a project, a scene, an object, an instance, an event or an extension, in order. */
export class VariablesContainer extends SerializableList {
  static override readonly trackedName = 'VariablesContainer';

  /** Whose variables these are. */
  static readonly Unknown = 0;
  static readonly Global = 1;
  static readonly ExtensionGlobal = 2;
  static readonly Scene = 3;
  static readonly ExtensionScene = 4;
  static readonly Object = 5;
  static readonly Local = 6;
  static readonly Parameters = 7;
  static readonly Properties = 8;

  readonly variables: Variable[] = [];
  /** Created on first use: most containers, those of instances and events, are never searched. */
  private index?: NameIndex<Variable>;

  constructor(readonly sourceType: number = VariablesContainer.Unknown) {
    super();
  }

  getSourceType(): number {
    return this.sourceType;
  }
  count(): number {
    return this.variables.length;
  }
  find(name: string): Variable | undefined {
    this.index ??= new NameIndex(this.variables, variableNamings);
    return this.index.find(name);
  }
  has(name: string): boolean {
    return this.find(name) !== undefined;
  }
  get(name: string): Variable {
    return this.find(name) ?? itemNamed(this.variables, name, 'variable');
  }
  getAt(index: number): Variable {
    return itemAt(this.variables, index, 'variable');
  }
  getNameAt(index: number): string {
    return this.getAt(index).name;
  }
  getPosition(name: string): number {
    return positionOf(this.variables, name);
  }
  insertNew(name: string, position: number): Variable {
    const variable = new Variable();
    variable.name = name;
    return insertAt(this.variables, variable, position);
  }
  /** Stores a copy and returns it. */
  insert(name: string, variable: Variable, position: number): Variable {
    const copy = variable.clone();
    copy.name = name;
    return insertAt(this.variables, copy, position);
  }
  rename(oldName: string, newName: string): boolean {
    const variable = this.find(oldName);
    if (!variable || this.has(newName)) return false;
    variable.name = newName;
    return true;
  }
  move(from: number, to: number): void {
    moveItem(this.variables, from, to);
  }
  remove(name: string): void {
    removeNamed(this.variables, name);
  }
  /** Holds exactly these from now on, without copying or destroying any. */
  adopt(variables: readonly Variable[]): void {
    adoptAll(this.variables, variables);
    this.index?.forget();
  }
  clear(): void {
    replaceAll(this.variables, []);
  }
  /** Gives each variable an identifier that stays with it when it is renamed. */
  ensurePersistentUuids(): void {
    for (const variable of this.variables) variable.ensurePersistentUuids();
  }

  save(): VariableData[] {
    return this.variables.map((variable) => variable.save());
  }
  load(data: Json): void {
    const variables = readItems(data, (item) => loaded(new Variable(), item));
    replaceAllNamed(this.variables, variables);
  }

  protected override destroyChildren(): void {
    this.clear();
  }
}
