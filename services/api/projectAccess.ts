/*
 * Decides who may read a stored project. A user's own level comes from being the owner or a listed
 * collaborator; somebody without one may still read the project as the owner's teacher, which
 * gives no access level.
 */
import type { CloudProject, CloudProjectVersion, ProjectUserAcl } from '@editor/services/project';
import type { State } from '../state';
import { isTeacherOf } from './teams';

export interface StoredProject extends CloudProject {
  ownerId: string;
  /** Newest first. */
  versions: CloudProjectVersion[];
  collaborators: ProjectUserAcl[];
}

export function getAccessLevel(project: StoredProject, userId: string): ProjectUserAcl['level'] | null {
  // An owner who is also listed as a collaborator stays the owner, since this is tested first.
  if (project.ownerId === userId) return 'owner';
  return project.collaborators.find((collaborator) => collaborator.userId === userId)?.level ?? null;
}

export const mayReadProjectsOf = (state: State, ownerId: string, userId: string): boolean =>
  userId === ownerId || isTeacherOf(state, userId, ownerId);

export const mayReadProject = (state: State, project: StoredProject, userId: string): boolean =>
  getAccessLevel(project, userId) !== null || mayReadProjectsOf(state, project.ownerId, userId);
