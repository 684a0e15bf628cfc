/*
 * Keeps projects in a map in memory, empty at first, and lists for a caller those whose `ownerId`
 * is theirs.
 */
import type { CloudProject, projectApi } from '@editor/services/project';
import type { Handlers } from './handlers';

interface ProjectsState {
  projects: Map<string, CloudProject & { ownerId: string }>;
}

export const seedProjects = (): ProjectsState => ({ projects: new Map() });

export const projectHandlers: Handlers<typeof projectApi> = {
  'GET /project': ({ userId, state }) =>
    [...state.projects.values()].filter(({ ownerId }) => ownerId === userId),
};
