import { EventsScope } from '../events/EventsScope';
import type { DiagnosticReport } from '../project/DiagnosticReport';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { EventsScript } from './EventsScript';
import { writeEvents } from './events';
import { FunctionCode } from './FunctionCode';
import { indented, recordCode, textCode } from './javaScript';
import { SceneSurroundings } from './SceneSurroundings';
import { ScriptFile } from './ScriptFile';

export interface GeneratedCode {
  readonly code: string;
  /** Scripts of the runtime without which this one can't run. */
  readonly includeFiles: ReadonlySet<string>;
}

/** Turns the events of a scene into a script, and adds their diagnostics to the report. */
export function generateSceneCode(project: Project, layout: Layout, report: DiagnosticReport): GeneratedCode {
  const file = new ScriptFile();
  const surroundings = new SceneSurroundings();
  const script = new EventsScript(file, surroundings, layout.name, 'event', (problem) =>
    report.diagnostics.push(problem),
  );
  const frame = new FunctionCode(script);
  script.openSheets.push(layout.events);
  writeEvents(layout.events, { code: frame, scope: new EventsScope({ project, layout }) }, []);

  const shared = [...script.getShared()].map(([name, value]) => `const ${name} = ${value};`);
  const parts = [
    shared.join('\n'),
    ...script.functions.map(String),
    `return () => {\n${indented(frame.getBody())}\n};`,
  ];
  const events = parts.filter((part) => part !== '').join('\n\n');
  const onceTriggers = file.onceTriggers.map((hashEvent) => hashEvent());
  const { continuations } = surroundings;
  const hashes =
    onceTriggers.length + continuations.length > 0
      ? `, { onceTriggers: [${onceTriggers.join(', ')}], continuations: ${recordCode(continuations)} }`
      : '';
  const code = file.wrap(
    `vnrt.registerSceneCode(${textCode(layout.name)}, (scene) => {\n${indented(events)}\n}${hashes});`,
  );
  return { code, includeFiles: file.includeFiles };
}
