import type { Project } from '@core/library';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import { type ExportPipelineContext, runExportSteps } from '../ExportPipeline';
import { makeFolderExportSteps } from './localExportSteps';

/** The next export offers this folder. It is no edit: nobody should be asked to save because of an export. */
export const rememberExportFolder = (project: Project, folder: string): void =>
  project.setLastCompilationDirectory(folder);

function getDefaultFolder(project: Project): string {
  if (project.getLastCompilationDirectory()) return project.getLastCompilationDirectory();
  if (project.getProjectFile()) return `${getProjectFolder(project)}/build`;
  throw new Error(
    'Cannot derive a default build folder: project has no file path on disk. Save the project first or pass an explicit outputDir.',
  );
}

/**
 * Exports a web game without the Share dialog: by default into the folder of the last export, else into `build` beside
 * the project. The caller waits for the project's extensions to load first.
 */
export async function exportHtml5ToFolder({
  outputDir,
  ...context
}: Pick<ExportPipelineContext, 'project' | 'i18n' | 'showConfirmation'> & {
  outputDir?: string;
}): Promise<{ outputDir: string }> {
  const exportState = { outputDir: outputDir || getDefaultFolder(context.project) };
  rememberExportFolder(context.project, exportState.outputDir);
  return {
    outputDir: await runExportSteps(makeFolderExportSteps(), {
      ...context,
      exportState,
      updateStepProgress() {},
    }),
  };
}
