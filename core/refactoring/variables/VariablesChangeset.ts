import { BoundObject } from '../../binding/BoundObject';
import { removeAt, replaceAll } from '../../binding/namedList';
import { Variable } from '../../model/variables/Variable';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import { loaded } from '../../serialization/SerializableObject';
import type { SerializerElement } from '../../serialization/SerializerElement';
import type { VariableData } from '../../tables/savedFormat';
import { copyAsOwn } from './groupVariables';
import { type EditedNames, OwnValues, type StateChange } from './OwnValues';

/** How a variable was, and how it is now. One of the two is missing where it was added or removed. */
interface VariableChange {
  readonly former?: Variable;
  readonly current?: Variable;
  readonly children: readonly VariableChange[];
}

/** Instances and variants have values of their own: only a group hands over those that were edited. */
const stateOf = (variable: Variable | undefined, hasValue: boolean): string =>
  JSON.stringify(variable?.save(), (key, value: unknown) =>
    key === 'folded' || (!hasValue && (key === 'value' || key === 'hasMixedValues')) ? undefined : value,
  ) ?? '';

/** The changes to a list of variables, computed by comparing with an earlier copy. */
export class VariablesChangeset extends BoundObject {
  private readonly original = new VariablesContainer();
  private readonly current: readonly Variable[];
  private readonly changes: readonly VariableChange[];
  private readonly names: EditedNames;
  private readonly stateChanges = new Map<boolean, readonly StateChange[]>();

  constructor(original: SerializerElement, { variables }: VariablesContainer) {
    super();
    this.original.unserializeFrom(original);
    this.current = [...variables];
    this.changes = compare(this.original.variables, variables);
    const namesOf = (list: readonly Variable[]) => new Set(list.map(({ name }) => name));
    this.names = { former: namesOf(this.original.variables), current: namesOf(variables) };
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
  /** The names of those that are gone, at any depth: instances lose their values. */
  findRemoved(): string[] {
    const removedIn = (changes: readonly VariableChange[]): string[] =>
      changes.flatMap(({ former, current, children }) =>
        former && !current ? [former.name] : removedIn(children),
      );
    return removedIn(this.changes);
  }
  /** The present names of the variables that have another type now, or such children. */
  findRetyped(): Set<string> {
    const isRetyped = ({ former, current, children }: VariableChange): boolean =>
      (former !== undefined && current !== undefined && former.type !== current.type) ||
      children.some(isRetyped);
    return new Set(this.changes.filter(isRetyped).flatMap(({ current }) => current?.name ?? []));
  }

  /** None for one that was added. */
  formerNameOf(name: string): string | undefined {
    return this.changes.find(({ current }) => current?.name === name)?.former?.name;
  }
  /** The present name of something, by its old name and those of the variables that it was in. */
  newNameOf(parents: readonly string[], name: string): string {
    let changes = this.changes;
    for (const parent of parents)
      changes = changes.flatMap(({ former, children }) => (former?.name === parent ? children : []));
    return newNameAmong(changes, name);
  }

  /** The names that a list's own variables keep when undo parts them from edited ones of the same name. */
  findOwnNames({ variables }: VariablesContainer): string[] {
    return new OwnValues(variables, this.findStateChanges('everything'), this.names).findOwnNames();
  }
  /** Applies the same changes to other variables, as far as they match the originals. */
  applyTo(variables: Variable[], depth: ChangeDepth): void {
    // Most instances have no variables of their own.
    if (depth === 'names' && !OwnValues.areIn(variables)) return;
    const values = new OwnValues(variables, this.findStateChanges(depth), this.names);
    apply(this.changes, this.current, variables, { depth, own: this.findOwn(variables, depth) });
    values.restore();
  }
  private findStateChanges(depth: ChangeDepth): readonly StateChange[] {
    const hasValue = depth === 'everything';
    const known = this.stateChanges.get(hasValue);
    if (known) return known;
    const changes = this.changes.flatMap(({ former, current }): StateChange[] => {
      const uuid = (former ?? current)?.persistentUuid;
      const [from, to] = [former, current].map((each) => ({
        name: each?.name,
        state: stateOf(each, hasValue),
      }));
      return uuid && from && to && from.state !== to.state ? [{ uuid, former: from, current: to }] : [];
    });
    this.stateChanges.set(hasValue, changes);
    return changes;
  }
  /** What another list has in the place of each original. Those that move take it along. */
  private findOwn(variables: readonly Variable[], depth: ChangeDepth): Application['own'] {
    const found = new Map<string, OwnVariable>();
    const search = (originals: readonly Variable[], others: readonly Variable[]) => {
      for (const former of originals) {
        const own = others.find(({ name }) => name === former.name);
        if (!own) continue;
        if (former.persistentUuid) found.set(former.persistentUuid, { former, data: own.save() });
        if (former.type === Variable.Structure && own.type === former.type)
          search(former.children, own.children);
      }
    };
    if (depth !== 'names') search(this.original.variables, variables);
    return found;
  }

  protected override destroyChildren(): void {
    this.original.destroy();
  }
}

/** Instances only have what differs from their object; variants have all, with values of their own. */
export type ChangeDepth = 'names' | 'names and additions' | 'everything';

interface OwnVariable {
  readonly former: Variable;
  readonly data: VariableData;
}

interface Application {
  readonly depth: ChangeDepth;
  /** By the identifiers of the originals. */
  readonly own: ReadonlyMap<string, OwnVariable>;
}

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

/**
 * The elements of an array can differ: then the reference is ambiguous, and the name stays. So does that of a child whose
 * structure has become an array: undo gives it back.
 */
function newNameAmong(changes: readonly VariableChange[], name: string): string {
  const names = new Set(
    changes.flatMap(({ former, current }) => (former?.name === name && current?.name ? current.name : [])),
  );
  const [newName] = names;
  return names.size === 1 && newName !== undefined ? newName : name;
}

function apply(
  changes: readonly VariableChange[],
  wanted: readonly Variable[],
  variables: Variable[],
  application: Application,
): void {
  // Found before any is renamed: two can have swapped their names.
  const targets = changes.map(({ former }) => variables.find(({ name }) => name === former?.name));
  // Whether the name is that of a variable which only this list has: it stays, and serves for both.
  const isOwnName = (name: string) =>
    variables.some((variable) => variable.name === name && !targets.includes(variable));
  changes.forEach((change, index) => {
    const { former, current } = change;
    const target = targets[index];
    if (!former) {
      if (!current || variables.some(({ name }) => name === current.name)) return;
      if (application.depth !== 'names') variables.push(add(current, application));
    } else if (!target) return;
    else if (!current || (former.name !== current.name && isOwnName(current.name)))
      removeAt(variables, variables.indexOf(target));
    else changeVariable(target, former, current, change.children, application);
  });
  if (application.depth === 'everything') arrange(changes, wanted, variables);
}

/** Follows a new order, among the variables that only this list has. */
function arrange(
  changes: readonly VariableChange[],
  wanted: readonly Variable[],
  variables: Variable[],
): void {
  const formerOrder = changes.flatMap(({ current }) => current ?? []);
  if (formerOrder.every((variable, index) => variable === wanted[index])) return;
  const arranged = wanted.flatMap(({ name }) => variables.find((variable) => variable.name === name) ?? []);
  const places = arranged.map((variable) => variables.indexOf(variable)).sort((one, other) => one - other);
  for (const [index, place] of places.entries()) variables[place] = arranged[index] as Variable;
}

/** The variable for an added one: what the list has elsewhere, if it comes from there. */
function add(current: Variable, application: Application): Variable {
  const own = application.own.get(current.persistentUuid);
  if (!own) return copy(current, application);
  const variable = loaded(new Variable(), own.data);
  const changes = compare(own.former.children, current.children);
  changeVariable(variable, own.former, current, changes, application);
  return variable;
}

function copy(current: Variable, application: Application): Variable {
  const variable = copyAsOwn(current);
  const children = current.children.map((child) => add(child, application));
  replaceAll(variable.children, children);
  return variable;
}

function changeVariable(
  target: Variable,
  former: Variable,
  current: Variable,
  children: readonly VariableChange[],
  application: Application,
): void {
  target.name = current.name;
  if (former.type !== current.type) target.castTo(Variable.typeAsString(current.type));
  if (current.type === Variable.Structure) apply(children, current.children, target.children, application);
  else if (application.depth === 'everything' && !current.isMixed && hasNewValue(former, current)) {
    const data = copy(current, application).save();
    target.load({ ...data, persistentUuid: target.persistentUuid });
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
