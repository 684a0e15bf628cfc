import { ExportCache } from '../analysis/ExportCache';
import { runAtOnce } from '../binding/steps';
import type { EventsList } from '../events/EventsList';
import { EventsScope } from '../events/EventsScope';
import type { DiagnosticReport } from '../project/DiagnosticReport';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import type { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import { hashText } from '../serialization/hashText';
import { EventsScript } from './EventsScript';
import { writeEventsInSteps } from './events';
import { FunctionCode } from './FunctionCode';
import { indented, recordCode, textCode } from './javaScript';
import { NamesInScope } from './NamesInScope';
import { SceneSurroundings } from './SceneSurroundings';
import { ScriptFile } from './ScriptFile';
import { type SharedSheet, SharedSheets, type SheetVersion } from './SharedSheets';
import type { Triggers } from './Triggers';

export interface GeneratedCode {
  readonly code: string;
  readonly hash: number;
  /** Scripts of the runtime without which this one can't run. */
  readonly includeFiles: ReadonlySet<string>;
  /** What it depends on of the functions that it calls. */
  readonly triggers: Triggers;
}

export interface SceneCode extends GeneratedCode {
  /** Those of the shared sheets that it needs. */
  readonly sheets: readonly SheetVersion[];
}

/**
 * Turns the events of a scene into a script, and adds their diagnostics to the report. Sheets that it links become a part
 * of the script, unless scenes share them.
 */
export const generateSceneCode = (
  ...scene: [project: Project, layout: Layout, report: DiagnosticReport, shared?: SharedSheets]
): SceneCode => runAtOnce(generateSceneCodeInSteps(...scene));

export function* generateSceneCodeInSteps(
  project: Project,
  layout: Layout,
  report: DiagnosticReport,
  shared?: SharedSheets,
): Generator<undefined, SceneCode> {
  const file = new ScriptFile();
  const surroundings = new SceneSurroundings();
  const { continuations } = surroundings;
  const script = new EventsScript(file, surroundings, layout.name, 'event', (problem) =>
    report.diagnostics.push(problem),
  );
  const started = new Map<EventsList, SheetVersion>();
  const events = yield* writeSheet(script, layout.events, { project, layout }, (name, linked, frame) => {
    // The second time, it needs a state of its own.
    const version = started.has(linked) ? undefined : shared?.find(name, linked, layout);
    if (!version) return false;
    started.set(linked, version);
    const { sheet } = version;
    const first = file.onceTriggers.length + 1;
    file.onceTriggers.push(...sheet.onceTriggers.map((hash) => () => hash));
    continuations.push(...sheet.continuations);
    for (const path of sheet.includeFiles) file.includeFiles.add(path);
    report.diagnostics.push(...sheet.problems);
    const start = `vnrt.startSharedEvents(${textCode(sheet.name)}, scene, ${first})`;
    frame.add(`${script.share(frame, file.names.of(linked, 'run', `run${sheet.name}`), start)}();`);
    return true;
  });

  const onceTriggers = file.onceTriggers.map((hashEvent) => hashEvent());
  const hashes =
    onceTriggers.length + continuations.length > 0
      ? `, { onceTriggers: [${onceTriggers.join(', ')}], continuations: ${recordCode(continuations)} }`
      : '';
  const code = file.wrap(
    `vnrt.registerSceneCode(${textCode(layout.name)}, (scene) => {\n${indented(events)}\n}${hashes});`,
  );
  const { includeFiles, triggers } = file;
  return { code, hash: hashText(code), includeFiles, triggers, sheets: [...started.values()] };
}

/** The function that runs once a frame, nested in the one that runs when the scene starts. */
function* writeSheet(
  script: EventsScript,
  sheet: EventsList,
  place: { project: Project; layout: Layout },
  callLinked?: (name: string, linked: EventsList, frame: FunctionCode) => boolean,
): Generator<undefined, string> {
  const frame = new FunctionCode(script);
  script.openSheets.push(sheet);
  script.callLinked = (name, linked, code) => code === frame && !!callLinked?.(name, linked, frame);
  yield* writeEventsInSteps(sheet, { code: frame, scope: new EventsScope(place) }, []);

  const shared = [...script.getShared()].map(([name, value]) => `const ${name} = ${value};`);
  const parts = [
    shared.join('\n'),
    ...script.functions.map(String),
    `return () => {\n${indented(frame.getBody())}\n};`,
  ];
  return parts.filter((part) => part !== '').join('\n\n');
}

/** For the scenes of a game, which then have a script for each sheet that they link. */
export const makeSharedSheets = (
  project: Project,
  cache = new ExportCache(),
  namesInScope = new NamesInScope(project),
): SharedSheets =>
  new SharedSheets(project, cache, namesInScope, (name, title, sheet, layout): SharedSheet => {
    // Each scene keeps the state of its triggers, among that of its own.
    const file = new ScriptFile(0, 'firstTrigger + ');
    const surroundings = new SceneSurroundings();
    const problems: ProjectDiagnostic[] = [];
    const script = new EventsScript(file, surroundings, title, `${name}Event`, (problem) =>
      problems.push(problem),
    );
    const events = runAtOnce(writeSheet(script, sheet, { project, layout }));
    const code = file.wrap(
      `vnrt.registerSharedEvents(${textCode(name)}, (scene, firstTrigger) => {\n${indented(events)}\n});`,
    );
    return {
      name,
      code,
      hash: hashText(code),
      includeFiles: file.includeFiles,
      triggers: file.triggers,
      onceTriggers: file.onceTriggers.map((hashEvent) => hashEvent()),
      continuations: surroundings.continuations,
      problems,
    };
  });
