import type { EventsList } from '../events/EventsList';
import { EventsScope } from '../events/EventsScope';
import { LinkEvent } from '../events/kinds/LinkEvent';
import { walkEvents } from '../events/walkEvents';
import type { vnObject } from '../model/objects/vnObject';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import type { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import type { Json } from '../serialization/json';
import type { GeneratedCode } from './generateSceneCode';
import { Names } from './Names';

/** A script with the events of a sheet, for all scenes that link it. */
export interface SharedSheet extends GeneratedCode {
  readonly name: string;
  /** What the scenes register for it, as for events of their own. */
  readonly onceTriggers: readonly number[];
  readonly continuations: readonly string[];
  readonly problems: readonly ProjectDiagnostic[];
}

interface KnownSheet {
  /** All words in it, and in the sheets that it includes in turn. */
  readonly words: ReadonlySet<string>;
  readonly included: ReadonlySet<EventsList>;
  /** By what they see of a scene. */
  readonly versions: Map<string, SharedSheet>;
}

/**
 * The sheets that scenes link: hundreds of scenes can have the same one. Names in it can mean something else in another
 * scene, which then gets a version of its own.
 */
export class SharedSheets {
  private readonly sheets = new Map<EventsList, KnownSheet>();
  private readonly names = new Names();

  constructor(
    private readonly project: Project,
    private readonly generate: (
      name: string,
      title: string,
      events: EventsList,
      layout: Layout,
    ) => SharedSheet,
  ) {}

  /** Nothing for a sheet that includes the scene itself: how much of it runs depends on where it begins. */
  find(title: string, events: EventsList, layout: Layout): SharedSheet | undefined {
    const known = this.sheets.get(events) ?? this.read(events);
    this.sheets.set(events, known);
    if (known.included.has(layout.events)) return undefined;
    const seen = describeScene(this.project, layout, known.words);
    const sheet =
      known.versions.get(seen) ?? this.generate(this.names.of(events, seen, title), title, events, layout);
    known.versions.set(seen, sheet);
    return sheet;
  }

  private read(events: EventsList): KnownSheet {
    const included = new Set([events]);
    const words = new Set<string>();
    // Sheets added during the iteration are visited too.
    for (const sheet of included) {
      addWords(sheet.save(), words);
      walkEvents(sheet, new EventsScope({ project: this.project }), {
        event: (event) => {
          const linked = event instanceof LinkEvent && event.findEvents(this.project);
          if (linked) included.add(linked);
        },
      });
    }
    return { words, included, versions: new Map() };
  }
}

function addWords(data: Json | undefined, words: Set<string>): void {
  if (typeof data === 'string') for (const [word] of data.matchAll(/[\p{L}\p{N}_]+/gu)) words.add(word);
  else if (typeof data === 'object' && data !== null)
    for (const item of Object.values(data)) addWords(item, words);
}

/** What the code of events with these words can depend on. */
function describeScene(
  project: Project,
  { objects: { objects, groups }, variables }: Layout,
  words: ReadonlySet<string>,
): string {
  // Only old projects have names of more than one word.
  const isNamed = ({ name }: { name: string }) => words.has(name) || /[^\p{L}\p{N}_]/u.test(name);
  // Global groups can have objects of scenes.
  const namedGroups = [...project.objects.groups.groups, ...groups.groups].filter(isNamed);
  const members = new Set(namedGroups.flatMap(({ objectNames }) => objectNames));
  return JSON.stringify([
    objects.filter((object) => isNamed(object) || members.has(object.name)).map(describeObject),
    namedGroups.map(({ name, objectNames }) => [name, objectNames]),
    describeVariables(variables, isNamed),
  ]);
}
const describeObject = ({ name, type, behaviors, variables }: vnObject) => [
  name,
  type,
  behaviors.map((behavior) => [behavior.name, behavior.type]),
  describeVariables(variables),
];
const describeVariables = ({ variables }: VariablesContainer, isNamed = (_: { name: string }) => true) =>
  JSON.stringify(
    variables.filter(isNamed).map((variable) => variable.save()),
    (key, value) => (['value', 'persistentUuid', 'folded'].includes(key) ? undefined : value),
  );
