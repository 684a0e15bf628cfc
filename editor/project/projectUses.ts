import type { Project } from '@core/library';
import { dropHistories } from './edits/edit';

const works = new WeakMap<Project, Set<Promise<unknown>>>();

/** Keeps a project alive until the work has ended: a save or a preview may go on after the project was closed. */
export function whileUsingProject<Result>(project: Project, work: Promise<Result>): Promise<Result> {
  const ofProject = works.get(project) ?? new Set();
  works.set(project, ofProject.add(work));
  return work.finally(() => ofProject.delete(work));
}

/** Resolves when all work has ended that uses the project now. */
export async function waitForProjectUses(project: Project): Promise<void> {
  await Promise.allSettled(works.get(project) ?? []);
}

/** Frees a project that no component shows any more. */
export async function deleteUnusedProject(project: Project): Promise<void> {
  await waitForProjectUses(project);
  dropHistories(project);
  project.delete();
}
