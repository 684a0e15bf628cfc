import type { Project } from '@core/library';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import { type ExportPipelineContext, type RunOptions, runExportSteps } from '../ExportPipeline';
import { makeFolderExportSteps } from './localExportSteps';

/** Projects that aren't on disk have no file. */
const getStorageKey = (project: Project): string =>
  `vn-export-folder:${project.getProjectFile() || project.getProjectUuid()}`;

/**
 * The next export offers this folder. The project doesn't store it, as it once did: whoever gets the project would read the
 * names of people and clients there.
 */
export function rememberExportFolder(project: Project, folder: string): void {
  project.setLastCompilationDirectory('');
  try {
    localStorage.setItem(getStorageKey(project), folder);
  } catch (error) {
    console.error('Unable to store the folder of the export:', error);
  }
}

/** The folder that the user has chosen for this project, on this computer. */
export const getChosenExportFolder = (project: Project): string =>
  localStorage.getItem(getStorageKey(project)) ?? '';

function getDefaultFolder(project: Project): string {
  const chosenFolder = getChosenExportFolder(project);
  if (chosenFolder) return chosenFolder;
  if (project.getProjectFile()) return `${getProjectFolder(project)}/build`;
  throw new Error(
    'Cannot derive a default build folder: project has no file path on disk. Save the project first or pass an explicit outputDir.',
  );
}

/**
 * Exports a web game without the Share dialog: by default into the folder of the last export, else into `build` beside
 * the project.
 */
export async function exportHtml5ToFolder({
  outputDir,
  ensureLoadSucceeded,
  ...context
}: Pick<ExportPipelineContext, 'project' | 'i18n' | 'showConfirmation'> &
  Pick<RunOptions, 'ensureLoadSucceeded'> & {
    outputDir?: string;
  }): Promise<{ outputDir: string }> {
  const exportState = { outputDir: outputDir || getDefaultFolder(context.project) };
  rememberExportFolder(context.project, exportState.outputDir);
  return {
    outputDir: await runExportSteps(
      makeFolderExportSteps(),
      { ...context, exportState, updateStepProgress() {} },
      { ensureLoadSucceeded },
    ),
  };
}
