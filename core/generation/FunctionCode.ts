import type { EventsScript } from './EventsScript';
import { commentCode, grouped, indented, negated } from './javaScript';
import type { ObjectSource } from './objects';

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
  /** The first line that runs events inside of this one, and whether these are given lists. */
  private innerStart: number | undefined;
  private areListsPassedOn = false;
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
    for (const source of outer.lists.keys()) this.lists.set(source, 'given');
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
  /** The caller passes copies of these lists. */
  ownLists(sources: Iterable<ObjectSource> = this.lists.keys()): void {
    for (const source of [...sources]) this.lists.set(source, 'own');
  }
  /** Another function keeps these lists: from now on, changes are made to copies. */
  shareLists(sources: readonly ObjectSource[]): void {
    for (const source of sources) this.lists.set(source, 'given');
  }
  /** The lists that differ from the caller's. */
  getChangedLists(): readonly ObjectSource[] {
    return [...this.lists].flatMap(([source, state]) => (state === 'own' ? [source] : []));
  }

  // --- Events inside of this one

  /** All that follows belongs to them. */
  beginInner(): void {
    this.innerStart ??= this.lines.length;
  }
  /** A call of such an event, or of a round of a loop: without the instances that were deleted since the first one. */
  callInner(inner: FunctionCode, others: ReadonlyMap<string, string> = new Map()): string {
    this.beginInner();
    const values = new Map(others);
    for (const { list } of this.lists.keys())
      if (inner.parameters.has(list) && !others.has(list))
        values.set(list, `evtTools.lists.withoutGone(${this.use(list)}, ${this.useInnerStart()})`);
    return inner.callFrom(this, values);
  }
  /** The count of deletions when the first of them began. */
  useInnerStart(): string {
    this.areListsPassedOn = true;
    return 'start';
  }

  // --- Text

  /** A call from another function, which may pass other values than its variables of the same names. */
  callFrom(caller: FunctionCode, others: ReadonlyMap<string, string> = new Map()): string {
    caller.noteAsked(this);
    const values = this.getParameters().map((name) => others.get(name) ?? caller.use(name));
    return `${this.name}(${values.join(', ')})`;
  }
  getBody(): string {
    const lines = [...this.lines];
    if (this.areListsPassedOn)
      lines.splice(this.innerStart!, 0, 'const start = evtTools.lists.countDeletions();');
    return lines.join('\n');
  }
  toString(): string {
    const comment = this.comment ? `${commentCode(this.comment)}\n` : '';
    const start = `function ${this.name}(${this.getParameters().join(', ')}) {`;
    return `${comment}${start}${this.lines.length > 0 ? `\n${indented(this.getBody())}\n` : ''}}`;
  }
}
