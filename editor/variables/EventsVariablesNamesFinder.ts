import type { Layout, Platform, Project, SetString } from '@core/library';
import { runInSlices } from '@foundation/async/timeSlices';

/** An empty or invalid parameter names no variable that could be declared. */
const toNames = (names: SetString): string[] =>
  names
    .toNewVectorString()
    .toJSArray()
    .filter((name) => vn.Project.isNameSafe(name));

/** Lists the variables that events use, declared or not. */
export const EventsVariablesNamesFinder = {
  findAllGlobalVariables: async (project: Project, signal: AbortSignal): Promise<string[]> =>
    toNames(await runInSlices(vn.EventsVariablesFinder.findGlobalVariablesInSteps(project), signal)),
  findAllLayoutVariables: (platform: Platform, project: Project, layout: Layout): string[] =>
    toNames(vn.EventsVariablesFinder.findAllLayoutVariables(platform, project, layout)),
  findAllObjectVariables: (
    platform: Platform,
    project: Project,
    layout: Layout,
    objectName: string,
  ): string[] =>
    toNames(vn.EventsVariablesFinder.findAllObjectVariables(platform, project, layout, objectName)),
};
