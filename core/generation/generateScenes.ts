import type { ExportCache } from '../analysis/ExportCache';
import { findIncludedSheets, getDeclarations, readSheet } from '../analysis/events/readSheet';
import { DiagnosticReport } from '../project/DiagnosticReport';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import type { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import {
  type GeneratedCode,
  generateSceneCodeInSteps,
  makeSharedSheets,
  type SceneCode,
} from './generateSceneCode';
import { NamesInScope } from './NamesInScope';
import { Triggers } from './Triggers';

export interface GeneratedScene extends SceneCode {
  readonly name: string;
  readonly problems: readonly ProjectDiagnostic[];
}

/** Turns the events of all scenes into scripts, in many steps. Those of scenes that can't have changed are reused. */
export function* generateScenes(
  project: Project,
  cache: ExportCache,
): Generator<undefined, GeneratedScene[]> {
  const names = new NamesInScope(project);
  const shared = makeSharedSheets(project, cache, names);
  const declarations = getDeclarations(cache);
  const triggers = new Triggers();
  const namesOfProject = cache.reuse(project, 'names', [names.describeAll(project)], () => ({}));
  const findSources = (layout: Layout): unknown[] => {
    const sheets = [...findIncludedSheets(project, layout.events, cache)];
    const contents = sheets.map((sheet) => readSheet(project, sheet, cache));
    const sources = [namesOfProject, names.describeAll(layout), ...contents];
    const seen = cache.reuse(layout, 'names', sources, () => {
      const words = contents.map((content) => content.words);
      return [names.describeScene(layout, words), names.describeProject(project, layout, words)];
    });
    return [
      declarations,
      layout.name,
      ...seen,
      ...sheets.flatMap((sheet) => [sheet, cache.versionOf(sheet)]),
    ];
  };
  const scenes: { layout: Layout; sources: unknown[]; known?: GeneratedScene }[] = [];
  for (const layout of project.layouts) {
    const sources = findSources(layout);
    const found = cache.find<GeneratedScene>(layout, 'code', sources);
    // Functions of extensions that it calls may have lost or got a trigger.
    const isSame = found && findScripts(found).every((script) => script.triggers.areLike(triggers, project));
    if (isSame) shared.offer(found.sheets);
    scenes.push({ layout, sources, known: isSame ? found : undefined });
    yield;
  }
  const generated: GeneratedScene[] = [];
  for (const { layout, sources, known } of scenes) {
    if (known && shared.adopt(known.sheets)) {
      generated.push(known);
      continue;
    }
    const report = new DiagnosticReport(layout.name);
    const code = yield* generateSceneCodeInSteps(project, layout, report, shared);
    const scene = { ...code, name: layout.name, problems: report.diagnostics };
    generated.push(cache.keep(layout, 'code', sources, scene));
  }
  return generated;
}

const findScripts = (scene: GeneratedScene): GeneratedCode[] => [
  scene,
  ...scene.sheets.map(({ sheet }) => sheet),
];
