import { indented } from './javaScript';
import { Names } from './Names';

/** A script that is generated. It may hold several functions of a behavior or an object, each with its events. */
export class ScriptFile {
  readonly names = new Names();
  /** Functions that somebody wrote in JavaScript. */
  readonly writtenFunctions: string[] = [];
  /** Scripts of the runtime without which this one can't run. */
  readonly includeFiles = new Set<string>();
  private onceTriggersCount = 0;

  /** Those that are remembered by the same scene or instance need numbers of their own. */
  constructor(private readonly firstOnceTrigger = 1) {}

  takeOnceTrigger(): number {
    return this.firstOnceTrigger + this.onceTriggersCount++;
  }

  /** What somebody wrote keeps its lines as they are: texts can go over several of them. */
  wrap(code: string): string {
    const parts = [...this.writtenFunctions, indented(`const { evtTools } = vnrt;\n\n${code}`)];
    return `(() => {\n${parts.join('\n\n')}\n})();\n`;
  }
}
