import type { EventsScript } from './EventsScript';
import { commentCode, grouped, indented, negated } from './javaScript';
import type { ObjectSource } from './objects';

/**
 * A function of the generated script while it is written. What it needs from outside, and doesn't find around it,
 * becomes a parameter by itself.
 */
export class FunctionCode {
  private readonly lines: string[] = [];
  private readonly own = new Set<string>();
  private readonly parameters = new Set<string>();
  /** The lists of picked instances that there are, and whether the function may change them. */
  private readonly lists = new Map<ObjectSource, 'given' | 'own'>();
  /** The lines that declare lists. */
  private readonly starts = new Map<ObjectSource, number>();
  /** What it does when a condition isn't true. */
  failure = 'return;';
  private readonly tests: string[] = [];
  /** Given once the function has its place in the script. */
  name = '';

  constructor(
    readonly script: EventsScript,
    outer?: FunctionCode,
    private readonly comment = '',
  ) {
    for (const source of outer?.lists.keys() ?? []) this.lists.set(source, 'given');
  }

  add(line: string): void {
    this.lines.push(line);
  }
  declare(name: string, value: string): string {
    this.own.add(name);
    this.add(`const ${name} = ${value};`);
    return name;
  }
  /** Says that the code mentions a name, and gives it back. */
  use(name: string): string {
    if (!this.own.has(name) && !this.script.isSeenEverywhere(name)) this.parameters.add(name);
    return name;
  }
  getParameters(): readonly string[] {
    return [...this.parameters];
  }

  /** Gives up unless something is true. */
  require(test: string): void {
    this.tests.push(test);
    this.add(`if (${negated(test)}) ${this.failure}`);
  }
  /** All that the function is about, when it does nothing but to require something. */
  getPlainTest(): string | undefined {
    const { tests, lines } = this;
    if (tests.length < lines.length) return undefined;
    return tests.length === 1 ? tests[0] : tests.map(grouped).join(' && ') || 'true';
  }
  /** Gets a piece of code that was written for another function. */
  include(other: FunctionCode): void {
    for (const name of other.parameters) this.use(name);
  }

  // --- Picked instances

  isPicked(source: ObjectSource): boolean {
    return this.lists.has(source);
  }
  /** The picked instances; all that there are when the events haven't mentioned the object yet. */
  pick(source: ObjectSource, { isChanged = false } = {}): string {
    const state = this.lists.get(source);
    if (!state) return this.startList(source, source.copy(source.all(this)));
    if (state === 'given' && isChanged) this.setList(source, source.copy(source.list));
    return this.use(source.list);
  }
  /** Picks other instances than before. */
  setList(source: ObjectSource, instances: string): void {
    if (!this.lists.has(source)) {
      this.startList(source, instances);
      return;
    }
    this.lists.set(source, 'own');
    const start = this.starts.get(source);
    if (start !== undefined) this.lines[start] = this.lines[start]!.replace('const', 'let');
    this.add(`${this.use(source.list)} = ${instances};`);
  }
  /** For what comes to be in this event: nothing is picked unless it was before. */
  pickCreated(source: ObjectSource): string {
    return this.isPicked(source)
      ? this.pick(source, { isChanged: true })
      : this.startList(source, source.empty(this));
  }
  private startList(source: ObjectSource, instances: string): string {
    this.lists.set(source, 'own');
    this.starts.set(source, this.lines.length);
    return this.declare(source.list, instances);
  }
  /** Whoever calls hands over copies of these lists. */
  ownLists(sources: Iterable<ObjectSource> = this.lists.keys()): void {
    for (const source of [...sources]) this.lists.set(source, 'own');
  }
  /** The lists that are no longer the ones of whoever called. */
  getChangedLists(): readonly ObjectSource[] {
    return [...this.lists].flatMap(([source, state]) => (state === 'own' ? [source] : []));
  }

  // --- Text

  /** A call from another function, which may hand over something else than what has the same name there. */
  callFrom(caller: FunctionCode, others: ReadonlyMap<string, string> = new Map()): string {
    const values = this.getParameters().map((name) => others.get(name) ?? caller.use(name));
    return `${this.name}(${values.join(', ')})`;
  }
  getBody(): string {
    return this.lines.join('\n');
  }
  toString(): string {
    const comment = this.comment ? `${commentCode(this.comment)}\n` : '';
    const start = `function ${this.name}(${this.getParameters().join(', ')}) {`;
    return `${comment}${start}${this.lines.length > 0 ? `\n${indented(this.getBody())}\n` : ''}}`;
  }
}
