import type { Project } from '@core/library';

/** The scene keeps its place as the one that the game starts with. */
export function renameScene(project: Project, oldName: string, newName: string): void {
  const isFirst = project.getFirstLayout() === oldName;
  project.getLayout(oldName).setName(newName);
  vn.WholeProjectRefactorer.renameLayout(project, oldName, newName);
  if (isFirst) project.setFirstLayout(newName);
}
