/** For tests of the event tools. */
import type { EventsList, Project } from '@core/library';
import { fillProject, stage } from '@core/testing/stage';
import { renderEventsListAsEventScript, unlimitedDepth } from '../eventScript/writeEventScript';
import type { EventBatch } from '../events/generateEventsArguments';
import { callTool, levelScope } from './callTool';

/** Its scene "Level" has the objects and variables of `stage`, and no events. */
export function makeStageProject(): Project {
  const project = new vn.Project();
  fillProject(project, [stage('Level', [])]);
  return project;
}

export const writeEvents = (project: Project, ...batches: EventBatch[]) =>
  callTool(project, 'generate_events', {
    scope: levelScope,
    extension_names_list: '',
    event_batches: batches,
  });

export const toEventScript = (eventsList: EventsList): string =>
  renderEventsListAsEventScript({
    eventsList,
    parentPath: '',
    indent: '',
    subEventsDepth: unlimitedDepth,
    renderingErrors: [],
  }).join('\n');

/** The events of "Level", without their ids. */
export const readLevel = (project: Project): string =>
  toEventScript(project.getLayout('Level').getEvents()).replace(/ {2}# event-[\d.]+$/gm, '');
