import { insertAt, positionOf, removeAt } from '../../binding/namedList';
import { Variable } from '../../model/variables/Variable';
import { findFormerContent, keepFormerContent } from '../../serialization/formerContent';
import { loaded } from '../../serialization/SerializableObject';
import type { VariableData } from '../../tables/savedFormat';

/** An edited variable before or after a change. Where it doesn't exist, it has no name. */
interface EditedState {
  readonly name?: string;
  readonly state: string;
}
export interface StateChange {
  readonly uuid: string;
  readonly former: EditedState;
  readonly current: EditedState;
}
/** The names of all edited variables, before and after the change. */
export interface EditedNames {
  readonly former: ReadonlySet<string>;
  readonly current: ReadonlySet<string>;
}

/** What the other list was when an edited variable was in some state. */
interface KnownList {
  readonly name?: string;
  readonly list: readonly VariableData[];
}
/** By the states of one edited variable. The latest is the last. */
type KnownLists = ReadonlyMap<string, KnownList>;
/** More than editors can undo. */
const mostStates = 100;

interface Followed extends StateChange {
  /** All that the variable was called. Some can also be names of variables that only the other list has. */
  readonly names: readonly string[];
  readonly known: KnownLists;
}

const findKnownLists = (variables: readonly Variable[]) =>
  findFormerContent<ReadonlyMap<string, KnownLists>>(variables, 'own values');

const find = (list: readonly VariableData[], name: string) => list.find((data) => data.name === name);

/** Saves the variables. Those that are as they were share their records: a list may be remembered hundreds of times. */
const saveSharing = (variables: readonly Variable[], known: readonly VariableData[]): VariableData[] =>
  variables.map((variable) => {
    const data = variable.save();
    const former = find(known, variable.name);
    return former && JSON.stringify(former) === JSON.stringify(data) ? former : data;
  });

/** Identifiers are handed out when a dialog opens. */
const contentOf = (data: VariableData | undefined): string | undefined =>
  JSON.stringify(data, (key, value: unknown) =>
    key === 'folded' || key === 'persistentUuid' ? undefined : value,
  );

/**
 * What a list has in the place of variables that are edited elsewhere: those of an instance, of a variant, or of a member of
 * a group. Undo gives it back what a change took from it, whatever has happened to its other variables since.
 */
export class OwnValues {
  private readonly present: ReadonlySet<Variable>;
  private readonly formerList: readonly VariableData[];
  private readonly followed: readonly Followed[];

  /** Without variables, there is nothing to take, but maybe something to give back. */
  static areIn = (variables: readonly Variable[]): boolean =>
    variables.length > 0 || !!findKnownLists(variables);

  /** To be created before the list follows the changes. */
  constructor(
    private readonly variables: Variable[],
    changes: readonly StateChange[],
    private readonly editedNames: EditedNames,
  ) {
    this.present = new Set(variables);
    const known = findKnownLists(variables);
    const lists = [...(known?.values() ?? [])].flatMap((each) => [...each.values()]);
    this.formerList = saveSharing(variables, lists.at(-1)?.list ?? []);
    this.followed = changes.map((change) => this.follow(change, known?.get(change.uuid) ?? new Map()));
  }

  private follow(change: StateChange, known: KnownLists): Followed {
    const { former, current } = change;
    const lists = [...known.values()];
    const names = [...new Set([...lists, former, current].flatMap(({ name }) => name ?? []))];
    const last = known.get(former.state) ?? lists.at(-1);
    const isUnchanged = (name: string) =>
      this.isOfOther(name, 'former', former) ||
      contentOf(find(last?.list ?? [], name)) === contentOf(find(this.formerList, name));
    // What something else has changed since starts anew.
    return { ...change, names, known: last && names.every(isUnchanged) ? known : new Map() };
  }
  private isOfOther(name: string, time: keyof EditedNames, edited: EditedState): boolean {
    return name !== edited.name && this.editedNames[time].has(name);
  }

  /** What the list had when the edited variables were as they are now: by name, with its position there. */
  private findFormer(): Map<string, { index: number; data?: VariableData }> {
    const former = this.followed.flatMap(({ current, names, known }) => {
      const list = known.get(current.state)?.list;
      if (!list) return [];
      return names
        .filter((name) => !this.isOfOther(name, 'current', current))
        .map((name) => {
          const index = list.findIndex((data) => data.name === name);
          return [name, { index, data: list[index] }] as const;
        });
    });
    return new Map(former);
  }

  /** The names that the list's own variables keep when undo parts them from edited ones of the same name. */
  findOwnNames(): string[] {
    return [...this.findFormer()].flatMap(([name, { data }]) =>
      data && !this.editedNames.current.has(name) ? [name] : [],
    );
  }

  /** To be called after the list has followed the changes. */
  restore(): void {
    const { variables } = this;
    const returning: { index: number; data: VariableData }[] = [];
    for (const [name, { index, data }] of this.findFormer()) {
      const position = positionOf(variables, name);
      const variable = variables[position];
      if (variable && data && this.present.has(variable)) {
        if (contentOf(variable.save()) !== contentOf(data))
          variable.load({ persistentUuid: variable.persistentUuid, ...data });
        continue;
      }
      removeAt(variables, position);
      if (data) returning.push({ index, data });
    }
    returning.sort((one, other) => one.index - other.index);
    for (const { index, data } of returning) insertAt(variables, loaded(new Variable(), data), index);
    this.remember();
  }

  private remember(): void {
    const { variables, formerList, followed } = this;
    const list = saveSharing(variables, formerList);
    const known = new Map(findKnownLists(variables));
    for (const { uuid, former, current, names, known: lists } of followed) {
      const others = [...lists].filter(([state]) => state !== former.state && state !== current.state);
      const states = [
        ...others,
        [former.state, { name: former.name, list: formerList }] as const,
        [current.state, { name: current.name, list }] as const,
      ];
      const isKnown = lists.size > 0 || names.some((name) => find(formerList, name) ?? find(list, name));
      if (isKnown) known.set(uuid, new Map(states.slice(-mostStates)));
      else known.delete(uuid);
    }
    keepFormerContent(variables, 'own values', known.size > 0 ? known : undefined);
  }
}
