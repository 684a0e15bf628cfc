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
