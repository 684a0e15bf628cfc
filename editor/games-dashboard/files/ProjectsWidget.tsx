/*
 * Frames the project file list as a full-width widget named 'projects', with the error boundary
 * inside the frame so the title outlives a crash in the list.
 */
import { t } from '@foundation/i18n';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { DashboardWidget } from '../widgets/DashboardWidget';
import { ProjectFileList, type ProjectFileListProps } from './ProjectFileList';

export const ProjectsWidget = (props: ProjectFileListProps) => (
  <DashboardWidget widgetSize="full" widgetName="projects" title={t('Projects')}>
    <ErrorBoundary componentTitle={t('Project file list')} scope="project-file-list">
      <ProjectFileList {...props} />
    </ErrorBoundary>
  </DashboardWidget>
);
