import type { Project } from '@core/library';

/** The scene that the game starts with. The project must have one. */
export const getFirstSceneName = (project: Project): string =>
  project.hasLayoutNamed(project.getFirstLayout())
    ? project.getFirstLayout()
    : project.getLayoutAt(0).getName();
