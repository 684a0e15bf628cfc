import type { ExportCache } from '../analysis/ExportCache';
import { findIncludedSheets, readSheet } from '../analysis/events/readSheet';
import type { EventsList } from '../events/EventsList';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import type { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import type { GeneratedCode } from './generateSceneCode';
import { Names } from './Names';
import type { NamesInScope } from './NamesInScope';

/** A script with the events of a sheet, for all scenes that link it. */
export interface SharedSheet extends GeneratedCode {
  readonly name: string;
  /** What the scenes register for it, as for events of their own. */
  readonly onceTriggers: readonly number[];
  readonly continuations: readonly string[];
  readonly problems: readonly ProjectDiagnostic[];
}

/** A script, and what it was made for: names in the sheet can mean something else in another scene. */
export interface SheetVersion {
  readonly events: EventsList;
  readonly title: string;
  /** What the sheet sees of the scenes that share it. */
  readonly seen: string;
  readonly sheet: SharedSheet;
}

/**
 * The sheets that scenes link: hundreds of scenes can have the same one. Names in it can mean something else in another
 * scene, which then gets a version of its own.
 */
export class SharedSheets {
  private readonly versions = new Map<EventsList, Map<string, SheetVersion>>();
  /** Made by former exports, for scenes that have not changed since. */
  private readonly former = new Map<EventsList, Map<string, SheetVersion>>();
  private readonly names = new Names();

  constructor(
    private readonly project: Project,
    private readonly cache: ExportCache,
    private readonly namesInScope: NamesInScope,
    private readonly generate: (
      name: string,
      title: string,
      events: EventsList,
      layout: Layout,
    ) => SharedSheet,
  ) {}

  /** Nothing for a sheet that includes the scene itself: how much of it runs depends on where it begins. */
  find(title: string, events: EventsList, layout: Layout): SheetVersion | undefined {
    const included = findIncludedSheets(this.project, events, this.cache);
    if (included.has(layout.events)) return undefined;
    const words = [...included].map((sheet) => readSheet(this.project, sheet, this.cache).words);
    const seen = this.namesInScope.describeScene(layout, words);
    const known = this.versions.get(events)?.get(seen);
    if (known) return known;
    const name = this.names.of(events, seen, title);
    const former = this.former.get(events)?.get(seen);
    const version =
      former?.sheet.name === name
        ? former
        : { events, title, seen, sheet: this.generate(name, title, events, layout) };
    add(this.versions, version);
    return version;
  }

  /** Offers what a scene that hasn't changed was made with. */
  offer(versions: readonly SheetVersion[]): void {
    for (const version of versions) add(this.former, version);
  }
  /** Whether the scene's sheets are still called what its code calls them: that depends on the scenes before it. */
  adopt(versions: readonly SheetVersion[]): boolean {
    return versions.every((version) => {
      const { events, seen, title, sheet } = version;
      if (this.names.of(events, seen, title) !== sheet.name) return false;
      add(this.versions, version);
      return true;
    });
  }
}

function add(all: Map<EventsList, Map<string, SheetVersion>>, version: SheetVersion): void {
  const ofSheet = all.get(version.events) ?? new Map<string, SheetVersion>();
  ofSheet.set(version.seen, version);
  all.set(version.events, ofSheet);
}
