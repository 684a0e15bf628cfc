/*
 * Decides who may read a stored project. The level that the project itself gives, to its owner or
 * a collaborator, is tried first; then comes the relation between the user and the owner.
 */
import type { CloudProject, CloudProjectVersion, ProjectUserAcl } from '@editor/services/project';
import { people } from './people';

export interface StoredProject extends CloudProject {
  ownerId: string;
  /** Newest first. */
  versions: CloudProjectVersion[];
  collaborators: ProjectUserAcl[];
}

export function getAccessLevel(project: StoredProject, userId: string): ProjectUserAcl['level'] | null {
  // Checked first, so an owner who is also listed as a collaborator still counts as owner.
  if (project.ownerId === userId) return 'owner';
  return project.collaborators.find((collaborator) => collaborator.userId === userId)?.level ?? null;
}

/** Cleo is Dan's teacher. */
export const mayReadProjectsOf = (ownerId: string, userId: string): boolean =>
  userId === ownerId || (userId === people.cleo.id && ownerId === people.dan.id);

export const mayReadProject = (project: StoredProject, userId: string): boolean =>
  getAccessLevel(project, userId) !== null || mayReadProjectsOf(project.ownerId, userId);
