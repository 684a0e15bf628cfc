import type { EventsScript } from './EventsScript';
import { commentCode, grouped, indented, negated } from './javaScript';
import { type ObjectSource, withoutGoneCode } from './objects';

/**
 * A generated function under construction. Names that it uses and that its enclosing scope doesn't have become
 * parameters automatically.
 */
export class FunctionCode {
  private readonly lines: string[] = [];
  private readonly own = new Set<string>();
  private readonly parameters = new Set<string>();
  /** The lists of picked instances that there are, and whether the function may change them. */
  private readonly lists = new Map<ObjectSource, 'given' | 'own'>();
  /** The lines that declare lists. */
  private readonly starts = new Map<ObjectSource, number>();
  /** The caller's lists that may still hold deleted instances, and the count of deletions up to which it shows them. */
  private readonly unchecked = new Map<ObjectSource, string | undefined>();
  /** The lines that take those out, before the event can delete any itself: its actions still read these. */
  private readonly checks: string[] = [];
  /** The count up to which the events inside still see deleted instances, and the line that declares it. */
  private shownDeletions: string | undefined;
  private shownDeletionsLine = -1;
  /** The function of the event that this one is a part of. */
  private event: FunctionCode = this;
  /** The statement that runs when a condition is false. */
  failure = 'return;';
  private readonly tests: string[] = [];
  /** The types of the conditions and functions that it asks. */
  readonly asked = new Set<string>();
  /** Identifies the event that the function belongs to. */
  hashEvent = () => 0;
  /** Given once the function has its place in the script. */
  name = '';

  constructor(
    readonly script: EventsScript,
    outer?: FunctionCode,
    private readonly comment = '',
  ) {
    if (!outer) return;
    this.hashEvent = outer.hashEvent;
    this.shownDeletions = outer.shownDeletions;
    for (const source of outer.lists.keys()) {
      this.lists.set(source, 'given');
      const { unchecked, shownDeletions } = outer;
      this.unchecked.set(source, unchecked.has(source) ? unchecked.get(source) : shownDeletions);
    }
  }

  /** A function for some of the event's conditions. */
  beginPart(): FunctionCode {
    const part = new FunctionCode(this.script, this);
    part.event = this.event;
    return part;
  }

  add(line: string): void {
    this.lines.push(line);
  }
  declare(name: string, value: string): string {
    this.own.add(name);
    this.add(`const ${name} = ${value};`);
    return name;
  }
  /** Records that the code uses a name, and returns it. */
  use(name: string): string {
    if (name === this.shownDeletions && this.shownDeletionsLine >= 0)
      this.lines[this.shownDeletionsLine] = `const ${name} = evtTools.lists.countDeletions();`;
    if (!this.own.has(name) && !this.script.isSeenEverywhere(name)) this.parameters.add(name);
    return name;
  }
  getParameters(): readonly string[] {
    return [...this.parameters];
  }

  /** Returns early unless a condition is true. */
  require(test: string): void {
    this.tests.push(test);
    this.add(`if (${negated(test)}) ${this.failure}`);
  }
  /** The function's only condition, if it consists of nothing else. */
  getPlainTest(): string | undefined {
    const { tests, lines } = this;
    if (tests.length < lines.length) return undefined;
    return tests.length === 1 ? tests[0] : tests.map(grouped).join(' && ') || 'true';
  }
  /** Adopts code that was generated for another function. */
  include(other: FunctionCode): void {
    for (const name of other.parameters) this.use(name);
    this.noteAsked(other);
  }

  private noteAsked({ asked }: FunctionCode): void {
    for (const type of asked) this.asked.add(type);
  }

  // --- Picked instances

  isPicked(source: ObjectSource): boolean {
    return this.lists.has(source);
  }
  /** The picked instances; all instances if the events haven't mentioned the object yet. */
  pick(source: ObjectSource, { isChanged = false } = {}): string {
    const state = this.lists.get(source);
    if (!state) return this.startList(source, source.copyOfAll(this));
    this.event.dropDeleted(source);
    if (state === 'given' && isChanged) this.setList(source, source.copy(source.list));
    return this.use(source.list);
  }
  private dropDeleted(source: ObjectSource): void {
    const shown = this.unchecked.get(source);
    if (this.unchecked.delete(source))
      this.checks.push(
        `${this.use(source.list)} = ${withoutGoneCode(this, source.list, shown && this.use(shown))};`,
      );
  }
  /** The events inside belong to this one: they still see what its actions have just deleted. */
  showDeletions(): void {
    this.shownDeletions = this.script.file.names.of(this, 'shownDeletions', 'deletionsBefore');
    this.own.add(this.shownDeletions);
    // Written once an event inside needs it.
    this.shownDeletionsLine = this.lines.push('') - 1;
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
  /** For instances created in this event: nothing is picked unless it was before. */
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
  /** The caller passes copies of these lists, without deleted instances. */
  ownLists(sources: Iterable<ObjectSource>): void {
    for (const source of [...sources]) {
      this.lists.set(source, 'own');
      this.unchecked.delete(source);
    }
  }
  /** The same for a function that runs later. */
  ownAllLists(): void {
    this.ownLists(this.lists.keys());
    this.shownDeletions = undefined;
  }
  /** Another function keeps these lists: from now on, changes are made to copies. */
  shareLists(sources: readonly ObjectSource[]): void {
    for (const source of sources) this.lists.set(source, 'given');
  }
  /** The lists that differ from the caller's. */
  getChangedLists(): readonly ObjectSource[] {
    return [...this.lists].flatMap(([source, state]) => (state === 'own' ? [source] : []));
  }

  // --- Text

  /** A call from another function, which may pass other values than its variables of the same names. */
  callFrom(caller: FunctionCode, others: ReadonlyMap<string, string> = new Map()): string {
    caller.noteAsked(this);
    const values = this.getParameters().map((name) => others.get(name) ?? caller.use(name));
    return `${this.name}(${values.join(', ')})`;
  }
  getBody(): string {
    return [...this.checks, ...this.lines].filter(Boolean).join('\n');
  }
  toString(): string {
    const comment = this.comment ? `${commentCode(this.comment)}\n` : '';
    const start = `function ${this.name}(${this.getParameters().join(', ')}) {`;
    return `${comment}${start}${this.lines.length > 0 ? `\n${indented(this.getBody())}\n` : ''}}`;
  }
}
