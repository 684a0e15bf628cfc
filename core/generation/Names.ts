const reserved = [
  ...['await', 'break', 'case', 'catch', 'class', 'const', 'continue', 'debugger', 'default', 'delete'],
  ...['do', 'else', 'enum', 'export', 'extends', 'false', 'finally', 'for', 'function', 'if', 'implements'],
  ...['import', 'in', 'instanceof', 'interface', 'let', 'new', 'null', 'package', 'private', 'protected'],
  ...['public', 'return', 'static', 'super', 'switch', 'this', 'throw', 'true', 'try', 'typeof', 'var'],
  ...['void', 'while', 'with', 'yield', 'arguments', 'eval', 'undefined', 'NaN', 'Infinity'],
  // Identifiers that generated code itself uses.
  ...['vnrt', 'evtTools', 'toFinite', 'Map', 'Math', 'Number', 'String', 'Boolean', 'firebase'],
  ...['scene', 'behavior', 'self', 'context', 'caller', 'count', 'i', 'deletions', 'firstTrigger', 'start'],
];

/** Allocates unique identifiers in a script, as close as possible to the names that users know. */
export class Names {
  private readonly taken = new Set(reserved);
  private readonly given = new Map<unknown, Map<string, string>>();
  /** What to try first after each name that is taken: thousands of events can want the same one. */
  private readonly nextNumbers = new Map<string, number>();

  /**
   * Always the same name for the same thing.
   *
   * @param owner what the thing belongs to, or a word for its kind
   */
  of(owner: unknown, thing: string, wanted = thing): string {
    let names = this.given.get(owner);
    if (!names) {
      names = new Map();
      this.given.set(owner, names);
    }
    let name = names.get(thing);
    if (name === undefined) {
      name = this.takeFree(wanted);
      names.set(thing, name);
    }
    return name;
  }

  private takeFree(wanted: string): string {
    const base = wanted.replace(/[^\p{ID_Continue}]/gu, '_').replace(/^(?!\p{ID_Start}|_)/u, '_');
    let name = base;
    let number = this.nextNumbers.get(base) ?? 2;
    for (; this.taken.has(name); number++) name = `${base}${number}`;
    this.nextNumbers.set(base, number);
    this.taken.add(name);
    return name;
  }
}
