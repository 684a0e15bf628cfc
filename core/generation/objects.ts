import type { FunctionCode } from './FunctionCode';
import { grouped, textCode } from './javaScript';

/** Where the instances of the objects in events come from, and their identifiers in the code. */
export interface ObjectSource {
  /** The object's name in the events. */
  readonly name: string;
  /** The picked instances. */
  readonly list: string;
  /** All that can be picked. */
  all(code: FunctionCode): string;
  /** The same in a list that the code may change. */
  copyOfAll(code: FunctionCode): string;
  copy(list: string): string;
  empty(code: FunctionCode): string;
  /** The same as what functions of the runtime take: entries of a map from names of objects to lists. */
  entries(code: FunctionCode, list: string): string;
  /** A list of one instance, or an empty one when that belongs to another object. */
  only(code: FunctionCode, instance: string, isAlone: boolean): string;
  /** Whether the instances are in a map: a function doesn't know which objects it is given. */
  readonly isMap: boolean;
}

/** The instances of one object of the game, in an array. */
export class KnownObject implements ObjectSource {
  readonly isMap = false;

  constructor(
    readonly name: string,
    readonly list: string,
    readonly all: (code: FunctionCode) => string,
    private readonly gameName: (code: FunctionCode) => string = () => textCode(name),
  ) {}

  copyOfAll(code: FunctionCode): string {
    return this.copy(this.all(code));
  }
  copy(list: string): string {
    // A freshly built list isn't shared.
    return list.startsWith('[') ? list : `${list}.slice()`;
  }
  empty(): string {
    return '[]';
  }
  entries(code: FunctionCode, list: string): string {
    return `[${this.gameName(code)}, ${list}]`;
  }
  only(code: FunctionCode, instance: string, isAlone: boolean): string {
    return isAlone ? `[${instance}]` : `${instance}.name === ${this.gameName(code)} ? [${instance}] : []`;
  }
}

/** Code of a list without what earlier events of a function have deleted. */
type WithoutGone = (code: FunctionCode, list: string) => string;

/** The instance whose function it is. */
export class OwnObject extends KnownObject {
  constructor(
    name: string,
    list: string,
    instance: (code: FunctionCode) => string,
    private readonly withoutGone: WithoutGone,
  ) {
    super(
      name,
      list,
      (code) => `[${instance(code)}]`,
      (code) => `${instance(code)}.name`,
    );
  }
  override copyOfAll(code: FunctionCode): string {
    return this.withoutGone(code, this.all(code));
  }
}

/** The objects that a function is given for one of its parameters. */
export class GivenObjects implements ObjectSource {
  readonly isMap = true;

  constructor(
    readonly name: string,
    readonly list: string,
    /** What the function's parameter is called. */
    private readonly parameter: string,
    private readonly withoutGone: WithoutGone,
  ) {}

  all(code: FunctionCode): string {
    return this.withoutGone(code, code.use(this.parameter));
  }
  copyOfAll(code: FunctionCode): string {
    return this.copy(this.all(code));
  }
  copy(list: string): string {
    return `evtTools.lists.copy(${list})`;
  }
  empty(code: FunctionCode): string {
    return `evtTools.lists.empty(${code.use(this.parameter)})`;
  }
  entries(_code: FunctionCode, list: string): string {
    return `...${list}`;
  }
  only(code: FunctionCode, instance: string): string {
    return `evtTools.lists.only(${code.use(this.parameter)}, ${instance})`;
  }
}

/** How a piece of code uses the instances that it mentions. */
export type Picking =
  /** Takes some of them away. */
  | 'narrow'
  /** Acts on them: from then on, they are the picked ones. */
  | 'act'
  /** Adds new ones. */
  | 'create'
  /** Only needs the object names. */
  | 'mention'
  /** Only looks at them. */
  | 'look';

function listOf(code: FunctionCode, source: ObjectSource, picking: Picking): string {
  if (picking === 'narrow') return code.pick(source, { isChanged: true });
  if (picking === 'create') return code.pickCreated(source);
  if (picking === 'mention' && !code.isPicked(source)) return source.empty(code);
  return picking === 'act' || code.isPicked(source) ? code.pick(source) : source.all(code);
}

/** As functions of the runtime take them: a map from names of objects to lists. */
export function mapCode(code: FunctionCode, sources: readonly ObjectSource[], picking: Picking): string {
  const lists = sources.map((source) => {
    const list = listOf(code, source, picking);
    // Even a read-only list may be mutated by the callee.
    return picking === 'look' ? source.copy(list) : list;
  });
  return sources.length === 1 && sources[0]?.isMap ? lists[0]! : groupCode(code, sources, lists);
}
function groupCode(code: FunctionCode, sources: readonly ObjectSource[], lists: readonly string[]): string {
  const entries = sources.map((source, index) => source.entries(code, lists[index]!)).join(', ');
  // A function can be given one object for several parameters.
  const mayRepeat = sources.some(({ isMap }) => isMap);
  return mayRepeat ? `evtTools.lists.group([${entries}])` : `new Map([${entries}])`;
}

/** Something whose `values()` are the lists. */
export function listsCode(code: FunctionCode, sources: readonly ObjectSource[], picking: Picking): string {
  if (sources.some(({ isMap }) => isMap)) return mapCode(code, sources, picking);
  return `[${sources.map((source) => listOf(code, source, picking)).join(', ')}]`;
}

/** All instances in one array. */
export function instancesCode(
  code: FunctionCode,
  sources: readonly ObjectSource[],
  picking: Picking,
): string {
  const lists = sources.map((source) => listOf(code, source, picking));
  if (sources.some(({ isMap }) => isMap))
    return `evtTools.lists.allIn(${lists.length === 1 ? lists[0]! : groupCode(code, sources, lists)})`;
  return lists.length === 1 ? lists[0]! : `[${lists.map((list) => `...${list}`).join(', ')}]`;
}

/** The first instance, which may be missing. */
export function firstInstanceCode(code: FunctionCode, sources: readonly ObjectSource[]): string {
  const candidates = sources.map((source) => {
    const list = listOf(code, source, 'look');
    if (list.startsWith('[')) return list.slice(1, -1);
    return `${source.isMap ? `evtTools.lists.allIn(${list})` : list}[0]`;
  });
  return grouped(candidates.join(' ?? ') || 'undefined');
}
