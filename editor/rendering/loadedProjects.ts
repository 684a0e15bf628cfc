/** Apart from `CanvasResourcesLoader`, so that the frame can call this without loading PixiJS and three. */
import type { Project } from '@core/library';
import type { ProjectFiles } from './internal/loading/ProjectFiles';
import { ObjectsRenderingService } from './ObjectsRenderingService';

export const loadedProjects = new WeakMap<Project, ProjectFiles>();

/** Frees all that was loaded to draw a project, also on the graphics card. */
export function releaseCanvasResources(project: Project): void {
  loadedProjects.get(project)?.clear();
  loadedProjects.delete(project);
  for (const clear of ObjectsRenderingService.renderersCacheClearingMethods) clear(project);
}
