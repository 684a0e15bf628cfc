import type { AbstractFileSystemJS } from '../../export/AbstractFileSystemJS';
import type { Project } from '../../project/Project';
import { freeFileName, isAddress, type TakenPaths } from './freeFileName';

export class ProjectResourcesCopier {
  /**
   * Copies the files of all resources to a folder. False when one of them couldn't be copied.
   *
   * @param updateProject whether the project's resources name the copies from then on
   * @param keepAbsoluteFiles whether files that are given by an absolute path stay where they are
   * @param keepFolders whether the copies are in the same folders as in the project; otherwise, all in one
   */
  static copyAllResourcesTo(
    project: Project,
    fileSystem: AbstractFileSystemJS,
    destinationFolder: string,
    updateProject: boolean,
    keepAbsoluteFiles: boolean,
    keepFolders: boolean,
  ): boolean {
    fileSystem.assertComplete();
    const projectFolder = fileSystem.dirNameFrom(project.getProjectFile());
    /** By the absolute path of the original: several resources can have one file. */
    const copies = new Map<string, string>();
    const taken: TakenPaths = new Map();
    let isComplete = true;

    for (const resource of project.resources.resources) {
      const { file } = resource;
      if (file === '' || isAddress(file) || (keepAbsoluteFiles && fileSystem.isAbsolute(file))) continue;
      const source = fileSystem.makeAbsolute(file, projectFolder);
      let copy = copies.get(source);
      if (copy === undefined) {
        const relative = fileSystem.makeRelative(source, projectFolder);
        const isInProject = !fileSystem.isAbsolute(relative) && !relative.startsWith('..');
        copy = freeFileName(keepFolders && isInProject ? relative : fileSystem.fileNameFrom(source), taken);
        copies.set(source, copy);
        const destination = fileSystem.makeAbsolute(copy, destinationFolder);
        if (destination !== source) {
          fileSystem.mkDir(fileSystem.dirNameFrom(destination));
          isComplete = fileSystem.copyFile(source, destination) && isComplete;
        }
      }
      if (updateProject) resource.setFile(copy);
    }
    return isComplete;
  }
}
