import type { VariableData } from '@core/tables/savedFormat';
import { NamedItems } from '../NamedItems';
import { Variable } from './Variable';

/** The variables of a game, a scene, an instance, an extension or a running event. */
export class VariablesContainer {
  _variables = new NamedItems<Variable>();

  constructor(data: readonly VariableData[] = []) {
    this.load(data);
  }

  /** Adds these variables, with their values. Those of the same name take the new value and stay the same object. */
  load(data: readonly VariableData[]): void {
    for (const variable of data) this.get(variable.name ?? '').load(variable);
  }
  /** Hot reload: a variable keeps its value unless its initial value was changed and the game hasn't touched it. */
  updateFrom(old: readonly VariableData[] = [], current: readonly VariableData[] = []): void {
    if (old === current) return;
    for (const variable of current) {
      const name = variable.name ?? '';
      const before =
        old.find((candidate) => candidate.name === name) ?? this.followRename(variable, old, current);
      if (this.has(name) && (!before || JSON.stringify(before) === JSON.stringify(variable))) continue;
      if (!before || !this.has(name) || this.get(name).hasValueOf(before)) this.get(name).load(variable);
    }
    for (const { name = '' } of old)
      if (!current.some((variable) => variable.name === name)) this.remove(name);
  }
  /** A variable that was renamed stays the same object. Returns its former data. */
  private followRename(
    { name = '', persistentUuid }: VariableData,
    old: readonly VariableData[],
    current: readonly VariableData[],
  ): VariableData | undefined {
    if (!persistentUuid || this.has(name)) return undefined;
    const former = old.find((candidate) => candidate.persistentUuid === persistentUuid);
    const formerName = former?.name ?? '';
    if (!this.has(formerName) || current.some((variable) => variable.name === formerName)) return undefined;
    this._variables.set(name, this.get(formerName));
    this.remove(formerName);
    return former;
  }
  /** A missing one is made. */
  get(name: string): Variable {
    return this._variables.get(name) ?? this._variables.set(name, new Variable());
  }
  has(name: string): boolean {
    return this._variables.has(name);
  }
  remove(name: string): void {
    this._variables.delete(name);
  }
}
