import type { EventsList } from '../events/EventsList';
import type { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import type { FunctionCode } from './FunctionCode';
import type { ObjectSource } from './objects';
import type { ScriptFile } from './ScriptFile';
import type { Surroundings } from './Surroundings';

/** State shared by all functions generated from one sheet and the sheets that it includes. */
export class EventsScript {
  /** In the order in which users read them. */
  readonly functions: FunctionCode[] = [];
  /** Sheets being generated, to detect circular links. */
  readonly openSheets: EventsList[] = [];
  /** Lets a function call a linked sheet that has a script of its own. False if the sheet has to be included. */
  callLinked: (name: string, linked: EventsList, code: FunctionCode) => boolean = () => false;
  private readonly objects = new Map<string, ObjectSource>();
  private readonly shared = new Map<string, string>();

  constructor(
    readonly file: ScriptFile,
    readonly surroundings: Surroundings,
    /** The sheet's display name, for error messages. */
    readonly title: string,
    /** The name prefix of its events' functions; their paths follow. */
    readonly eventName = 'event',
    /** Receives diagnostics. The code is still generated, without the faulty parts. */
    readonly report: (problem: ProjectDiagnostic) => void = () => {},
  ) {}

  /** Declares a constant once, in the scope that encloses all functions. */
  readonly share = (code: FunctionCode, name: string, value: string): string => {
    this.shared.set(name, value);
    return code.use(name);
  };
  getShared(): ReadonlyMap<string, string> {
    return this.shared;
  }
  isSeenEverywhere(name: string): boolean {
    return this.surroundings.isClosure && (name === 'scene' || this.shared.has(name));
  }

  findObject(name: string): ObjectSource {
    let object = this.objects.get(name);
    if (!object) {
      object = this.surroundings.makeObject(name, this);
      this.objects.set(name, object);
    }
    return object;
  }
  /** The object whose picked instances have this name in the code. */
  findPicked(list: string): ObjectSource | undefined {
    return [...this.objects.values()].find((source) => source.list === list);
  }
  /** What one instance of an object or a group is called. */
  getItemName(objectName: string): string {
    const wanted = objectName.charAt(0).toLowerCase() + objectName.slice(1);
    return this.file.names.of('instance', objectName, wanted);
  }

  addFunction(code: FunctionCode, wantedName: string): void {
    code.name = this.file.names.of(code, wantedName);
    this.functions.push(code);
  }
}
