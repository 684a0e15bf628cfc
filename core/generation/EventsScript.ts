import type { ProjectDiagnostic } from '../analysis/ProjectDiagnostic';
import type { EventsList } from '../events/EventsList';
import type { FunctionCode } from './FunctionCode';
import type { ObjectSource } from './objects';
import type { ScriptFile } from './ScriptFile';
import type { Surroundings } from './Surroundings';

/** What all functions share that are made from the events of one sheet, and of those that it includes. */
export class EventsScript {
  /** In the order in which people read them. */
  readonly functions: FunctionCode[] = [];
  /** Sheets that are being written, so that none includes itself. */
  readonly openSheets: EventsList[] = [];
  private readonly objects = new Map<string, ObjectSource>();
  private readonly shared = new Map<string, string>();

  constructor(
    readonly file: ScriptFile,
    readonly surroundings: Surroundings,
    /** What people call the sheet: messages about mistakes in it say so. */
    readonly title: string,
    /** What the functions of its events are called; their paths follow. */
    readonly eventName = 'event',
    /** Hears of what can't work: the code is written all the same, without these parts. */
    readonly report: (problem: ProjectDiagnostic) => void = () => {},
  ) {}

  /** Declares something once for all functions. What it is made of stands around them. */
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
  /** Whether a name in the code is that of picked instances. */
  isList(name: string): boolean {
    return [...this.objects.values()].some(({ list }) => list === name);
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
