import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import type { Variable } from '../model/variables/Variable';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';

type Words = readonly ReadonlySet<string>[];

/** Describes what the code of events can depend on, of all that their words can name. */
export class NamesInScope {
  private readonly descriptions = new Map<vnObject | Variable, string>();

  constructor(private readonly project: Project) {}

  describeScene = (layout: Layout, words: Words): string =>
    this.describe(layout.objects, layout.variables, this.findGroups(layout, words), words);
  /** The global objects and variables. */
  describeProject = ({ objects, variables }: Project, layout: Layout, words: Words): string =>
    this.describe(objects, variables, this.findGroups(layout, words), words);

  /** All that events could name there. */
  describeAll = ({ objects, variables }: Layout | Project): string =>
    this.describe(objects, variables, objects.groups.groups);

  /** Global groups can have objects of scenes, and the other way round. */
  private findGroups(layout: Layout, words: Words) {
    return [...this.project.objects.groups.groups, ...layout.objects.groups.groups].filter((group) =>
      isNamed(group, words),
    );
  }

  private describe(
    { objects }: ObjectsContainer,
    { variables }: VariablesContainer,
    groups: readonly { name: string; objectNames: readonly string[] }[],
    words?: Words,
  ): string {
    const members = new Set(groups.flatMap(({ objectNames }) => objectNames));
    // Lines, since hundreds of scenes can name the same objects: nested JSON would be escaped for each again.
    return [
      ...objects
        .filter((object) => members.has(object.name) || isNamed(object, words))
        .map((object) => this.describeOnce(object, describeObject)),
      ...groups.map(({ name, objectNames }) => JSON.stringify([name, objectNames])),
      ...variables
        .filter((variable) => isNamed(variable, words))
        .map((variable) => this.describeOnce(variable, describeVariable)),
    ].join('\n');
  }

  private describeOnce<Item extends vnObject | Variable>(item: Item, describe: (item: Item) => string) {
    const known = this.descriptions.get(item) ?? describe(item);
    this.descriptions.set(item, known);
    return known;
  }
}

/** Only old projects have names of more than one word. */
const isNamed = ({ name }: { name: string }, words?: Words): boolean =>
  !words || words.some((some) => some.has(name)) || /[^\p{L}\p{N}_]/u.test(name);

const describeObject = ({ name, type, behaviors, variables }: vnObject): string =>
  JSON.stringify([
    name,
    type,
    behaviors.map((behavior) => [behavior.name, behavior.type]),
    variables.variables.map(describeVariable),
  ]);
const describeVariable = (variable: Variable): string =>
  JSON.stringify(variable.save(), (key, value) =>
    ['value', 'persistentUuid', 'folded'].includes(key) ? undefined : value,
  );
