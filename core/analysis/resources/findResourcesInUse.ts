import { JsCodeEvent } from '../../events/kinds/JsCodeEvent';
import { walkProject } from '../../events/walkEvents';
import type { Project } from '../../project/Project';
import { ResourceExposer } from './ResourceExposer';
import { ResourcesInUseHelper } from './ResourcesInUseHelper';

/** The names of the resources that a project may need. Code written by hand can name any: then it is all of them. */
export function findResourcesInUse(project: Project): ReadonlySet<string> {
  let hasCode = false;
  walkProject(project, {
    event: (event) => {
      hasCode ||= event instanceof JsCodeEvent && !event.disabled;
    },
  });
  if (hasCode) return new Set(project.resources.resources.map(({ name }) => name));
  const used = new ResourcesInUseHelper(project.resources);
  ResourceExposer.exposeWholeProjectResources(project, used);
  return used.getAllResources().items;
}
