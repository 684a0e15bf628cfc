import { BoundObject } from '../../binding/BoundObject';
import { removeAt } from '../../binding/namedList';
import { Variable } from '../../model/variables/Variable';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import { loaded } from '../../serialization/SerializableObject';
import type { SerializerElement } from '../../serialization/SerializerElement';
import type { VariableData } from '../../tables/savedFormat';
import { copyAsOwn } from './groupVariables';

/** How a variable was, and how it is now. One of the two is missing where it was added or removed. */
interface VariableChange {
  readonly former?: Variable;
  readonly current?: Variable;
  readonly children: readonly VariableChange[];
}

/** The changes to a list of variables, computed by comparing with an earlier copy. */
export class VariablesChangeset extends BoundObject {
  private readonly original = new VariablesContainer();
  private readonly changes: readonly VariableChange[];

  constructor(original: SerializerElement, { variables }: VariablesContainer) {
    super();
    this.original.unserializeFrom(original);
    this.changes = compare(this.original.variables, variables);
  }

  /** The variables as they were. */
  get formerVariables(): readonly Variable[] {
    return this.original.variables;
  }
  /** The old names of everything that was renamed, at any depth. */
  findRenamed(): string[] {
    const renamedIn = (changes: readonly VariableChange[]): string[] =>
      changes.flatMap(({ former, current, children }) => [
        ...(former && current && former.name !== current.name ? [former.name] : []),
        ...renamedIn(children),
      ]);
    return renamedIn(this.changes);
  }
  /** The present names of the variables that have another type now, or such children. */
  findRetyped(): Set<string> {
    const isRetyped = ({ former, current, children }: VariableChange): boolean =>
      (former !== undefined && current !== undefined && former.type !== current.type) ||
      children.some(isRetyped);
    return new Set(this.changes.filter(isRetyped).flatMap(({ current }) => current?.name ?? []));
  }

  /** The present name of something, by its old name and those of the variables that it was in. */
  newNameOf(parents: readonly string[], name: string): string {
    let changes = this.changes;
    for (const parent of parents)
      changes = changes.flatMap(({ former, children }) => (former?.name === parent ? children : []));
    return newNameAmong(changes, name);
  }

  /** Whether a list has a variable of its own in place of one, by its old name. */
  isReplacedIn({ variables }: VariablesContainer, name: string): boolean {
    const change = this.changes.find(({ former }) => former?.name === name);
    return !!removedVariables.get(variables)?.has(change?.former?.persistentUuid ?? '');
  }
  /** Applies the same changes to other variables, as far as they match the originals. */
  applyTo(variables: Variable[], depth: ChangeDepth): void {
    apply(this.changes, variables, depth);
  }

  protected override destroyChildren(): void {
    this.original.destroy();
  }
}

/** Instances only have what differs from their object; variants have all, with values of their own. */
export type ChangeDepth = 'names' | 'names and additions' | 'everything';

/** The caller assigned identifiers before copying, so that renames can be detected. */
function compare(former: readonly Variable[], current: readonly Variable[]): VariableChange[] {
  const byIdentifier = new Map(current.map((variable) => [variable.persistentUuid, variable]));
  const byName = new Map(current.map((variable) => [variable.name, variable]));
  const known = new Set<Variable>();
  const changes = former.map((old, index): VariableChange => {
    const { persistentUuid, name } = old;
    const now = persistentUuid ? byIdentifier.get(persistentUuid) : name ? byName.get(name) : current[index];
    if (now) known.add(now);
    return { former: old, current: now, children: compare(old.children, now?.children ?? []) };
  });
  const added = current.filter((variable) => !known.has(variable));
  return [...changes, ...added.map((variable) => ({ current: variable, children: [] }))];
}

/** What changes took from other variables, which get it back when undo takes these changes back. */
const formerValues = new WeakMap<Variable, VariableData>();
/** In each list, by the identifier of the edited variable. */
const removedVariables = new WeakMap<Variable[], Map<string, VariableData>>();

const casts = new WeakMap<Variable, { former: VariableData; result: string }>();

/** Starts from what the variable was before the last cast, if nothing else has changed it since. */
function cast(variable: Variable, type: number): void {
  const last = casts.get(variable);
  const former = last?.result === JSON.stringify(variable.save()) ? last.former : variable.save();
  variable.load({ ...former, name: variable.name });
  variable.castTo(Variable.typeAsString(type));
  casts.set(variable, { former, result: JSON.stringify(variable.save()) });
}

function remove(variables: Variable[], variable: Variable, identifier: string): void {
  const removed = removedVariables.get(variables) ?? new Map<string, VariableData>();
  if (identifier) removedVariables.set(variables, removed.set(identifier, variable.save()));
  removeAt(variables, variables.indexOf(variable));
}

/** Returns whether the list had the variable until a change removed it. */
function restore(variables: Variable[], { persistentUuid, name }: Variable): boolean {
  const removed = removedVariables.get(variables);
  const data = removed?.get(persistentUuid);
  if (!data) return false;
  removed?.delete(persistentUuid);
  variables.push(loaded(new Variable(), { ...data, name }));
  return true;
}

/** The elements of an array can differ: then the reference is ambiguous, and the name stays. */
function newNameAmong(changes: readonly VariableChange[], name: string): string {
  const names = new Set(
    changes.flatMap(({ former, current }) => (former?.name === name && current ? current.name : [])),
  );
  const [newName] = names;
  return names.size === 1 && newName !== undefined ? newName : name;
}

function apply(changes: readonly VariableChange[], variables: Variable[], depth: ChangeDepth): void {
  // Found before any is renamed: two can have swapped their names.
  const targets = changes.map(({ former }) => variables.find(({ name }) => name === former?.name));
  // Of a variable that is only in this list: it stays, and serves for both.
  const isOwnName = (name: string) =>
    variables.some((variable) => variable.name === name && !targets.includes(variable));
  changes.forEach((change, index) => {
    const { former, current } = change;
    const target = targets[index];
    if (!former) {
      if (!current || variables.some(({ name }) => name === current.name)) return;
      if (!restore(variables, current) && depth !== 'names') variables.push(copyAsOwn(current));
    } else if (!target) return;
    else if (!current || (former.name !== current.name && isOwnName(current.name)))
      remove(variables, target, former.persistentUuid);
    else if (former.name === current.name || !restore(variables, current))
      changeVariable(target, former, current, change.children, depth);
  });
}

function changeVariable(
  target: Variable,
  former: Variable,
  current: Variable,
  children: readonly VariableChange[],
  depth: ChangeDepth,
): void {
  target.name = current.name;
  if (depth === 'everything' && former.isMixed !== current.isMixed) {
    const ownValue = formerValues.get(target);
    if (former.isMixed) formerValues.set(target, target.save());
    else if (ownValue) {
      target.load({ ...ownValue, name: current.name });
      return;
    }
  }
  if (former.type !== current.type) cast(target, current.type);
  if (current.type === Variable.Structure) apply(children, target.children, depth);
  else if (depth === 'everything' && !current.isMixed && hasNewValue(former, current)) {
    const copy = current.clone().resetPersistentUuid().save();
    target.load({ ...copy, persistentUuid: target.persistentUuid });
  } else if (current.type === Variable.Array) renameInside(target.children, children);
}

/** Other arrays have elements of their own, but call what is in them by the same names. */
function renameInside(elements: readonly Variable[], changes: readonly VariableChange[]): void {
  for (const element of elements)
    for (const member of element.children) {
      const sameMember = changes.flatMap(({ children }) =>
        children.filter(({ former }) => former?.name === member.name),
      );
      renameInside([member], sameMember);
      member.name = newNameAmong(sameMember, member.name);
    }
}

function hasNewValue(former: Variable, current: Variable): boolean {
  if (former.isMixed !== current.isMixed || former.value !== current.value) return true;
  return current.type === Variable.Array && JSON.stringify(former.save()) !== JSON.stringify(current.save());
}
