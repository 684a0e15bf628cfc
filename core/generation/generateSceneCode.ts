import { EventsScope } from '../events/EventsScope';
import type { DiagnosticReport } from '../project/DiagnosticReport';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { EventsScript } from './EventsScript';
import { writeEvents } from './events';
import { FunctionCode } from './FunctionCode';
import { indented, textCode } from './javaScript';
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
  const script = new EventsScript(file, new SceneSurroundings(), layout.name, 'event', (problem) =>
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
  const code = file.wrap(
    `vnrt.registerSceneCode(${textCode(layout.name)}, (scene) => {\n${indented(events)}\n});`,
  );
  return { code, includeFiles: file.includeFiles };
}
