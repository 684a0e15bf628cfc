import { indented } from './javaScript';
import { Names } from './Names';
import { Triggers } from './Triggers';

/** A script that is generated. It may hold several functions of a behavior or an object, each with its events. */
export class ScriptFile {
  readonly names = new Names();
  /** Functions that the user wrote in JavaScript. */
  readonly writtenFunctions: string[] = [];
  /** Scripts of the runtime without which this one can't run. */
  readonly includeFiles = new Set<string>();
  /** They hash the events that have a "trigger once", in the order of its ids. */
  readonly onceTriggers: (() => number)[] = [];
  readonly triggers = new Triggers();

  /**
   * Triggers stored by the same scene or instance need unique ids.
   *
   * @param base code to which the ids are added
   */
  constructor(
    private readonly firstOnceTrigger = 1,
    private readonly base = '',
  ) {}

  /** Returns the code of its id. */
  takeOnceTrigger(hashEvent: () => number): string {
    return `${this.base}${this.firstOnceTrigger + this.onceTriggers.push(hashEvent) - 1}`;
  }

  /** User code isn't re-indented: its strings can span lines. */
  wrap(code: string): string {
    const parts = [...this.writtenFunctions, indented(`const { evtTools, toFinite } = vnrt;\n\n${code}`)];
    return `(() => {\n${parts.join('\n\n')}\n})();\n`;
  }
}
