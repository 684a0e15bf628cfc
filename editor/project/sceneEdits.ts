import type { Project } from '@core/library';

/** The scene keeps its place as the one that the game starts with. */
export function renameScene(project: Project, oldName: string, newName: string): void {
  const isFirst = project.getFirstLayout() === oldName;
  project.getLayout(oldName).setName(newName);
  vn.WholeProjectRefactorer.renameLayout(project, oldName, newName);
  if (isFirst) project.setFirstLayout(newName);
}

export function removeScene(project: Project, name: string): void {
  if (project.getFirstLayout() === name) project.setFirstLayout('');
  project.removeLayout(name);
}

export function renameExternalLayoutInProject(project: Project, oldName: string, newName: string): void {
  project.getExternalLayout(oldName).setName(newName);
  vn.WholeProjectRefactorer.renameExternalLayout(project, oldName, newName);
}
