import type { Project } from '@core/library';
import type { ProjectItemNode } from '../ProjectItemNode';

/**
 * A project with scenes in folders, from a text such as "A Caves(B Deep(C)) D": what has brackets is a folder. Names
 * are letters and digits.
 */
export function makeProjectWithScenes(outline: string): Project {
  const project = new vn.Project();
  const folders: ProjectItemNode[] = [project.getLayoutsRootFolder()];
  for (const [token] of outline.matchAll(/\w+\(?|\)/g)) {
    const folder = folders.at(-1)!;
    if (token === ')') folders.pop();
    else if (token.endsWith('(')) folders.push(folder.insertNewFolder(token.slice(0, -1), 1000));
    else {
      project.insertNewLayout(token, project.getLayoutsCount());
      const root = project.getLayoutsRootFolder();
      folder.moveFolderOrItemToAnotherFolder(root.getItemNamed(token), folder, 1000);
    }
  }
  return project;
}

/** The same text for what a folder holds now. */
export const writeOutline = (folder: ProjectItemNode): string =>
  folder.children
    .map((node) =>
      node.isFolder() ? `${node.getFolderName()}(${writeOutline(node)})` : node.getItem().getName(),
    )
    .join(' ');

export const writeSceneList = (project: Project): string =>
  Array.from({ length: project.getLayoutsCount() }, (_, index) => project.getLayoutAt(index).getName()).join(
    ' ',
  );

/** The nodes of these names, folders and items alike. */
export function findNodes(project: Project, names: string): ProjectItemNode[] {
  const all = [...project.getLayoutsRootFolder().descendants()] as ProjectItemNode[];
  const nameOf = (node: ProjectItemNode) =>
    node.isFolder() ? node.getFolderName() : node.getItem().getName();
  return names.split(' ').map((name) => all.find((node) => nameOf(node) === name)!);
}
