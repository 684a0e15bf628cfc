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
    if (old !== current) updateVariables(this._variables.items, old, current);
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

type Variables = Record<string, Variable>;

function updateVariables(
  running: Variables,
  old: readonly VariableData[],
  current: readonly VariableData[],
): void {
  for (const variable of current) {
    const name = variable.name ?? '';
    const before =
      old.find((candidate) => candidate.name === name) ?? followRename(running, variable, old, current);
    const known = running[name];
    // Events can add and remove children of a structure.
    if (!before) running[name] = known ?? new Variable(variable);
    else if (known && JSON.stringify(before) !== JSON.stringify(variable))
      updateVariable(known, before, variable);
  }
  for (const { name = '' } of old)
    if (!current.some((variable) => variable.name === name)) delete running[name];
}

function updateVariable(running: Variable, old: VariableData, current: VariableData): void {
  if (running.hasValueOf(old)) running.load(current);
  // The game has touched some of its children: the others follow the editor.
  else if ([running.getType(), old.type, current.type].every((type) => type === 'structure'))
    updateVariables(running._children, old.children ?? [], current.children ?? []);
}

/** A variable that was renamed stays the same object. Returns its former data. */
function followRename(
  running: Variables,
  { name = '', persistentUuid }: VariableData,
  old: readonly VariableData[],
  current: readonly VariableData[],
): VariableData | undefined {
  if (!persistentUuid || running[name]) return undefined;
  const former = old.find((candidate) => candidate.persistentUuid === persistentUuid);
  const formerName = former?.name ?? '';
  const variable = running[formerName];
  if (!variable || current.some((candidate) => candidate.name === formerName)) return undefined;
  running[name] = variable;
  delete running[formerName];
  return former;
}
