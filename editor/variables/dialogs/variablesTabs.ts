import type { Layout, Project } from '@core/library';
import { t } from '@foundation/i18n';
import { EventsVariablesNamesFinder } from '../EventsVariablesNamesFinder';
import type { VariablesEditorDialogTab } from './VariablesEditorDialog';

export const makeGlobalVariablesTab = (project: Project): VariablesEditorDialogTab => ({
  id: 'global-variables',
  label: t('Global variables'),
  variablesContainer: project.getVariables(),
  emptyPlaceholderTitle: t('Add your first global variable'),
  emptyPlaceholderDescription: t('These variables hold additional information on a project.'),
  onComputeAllVariableNames: () =>
    EventsVariablesNamesFinder.findAllGlobalVariables(project.getCurrentPlatform(), project),
});

export const makeSceneVariablesTab = (project: Project, layout: Layout): VariablesEditorDialogTab => ({
  id: 'scene-variables',
  label: t('Scene variables'),
  variablesContainer: layout.getVariables(),
  emptyPlaceholderTitle: t('Add your first scene variable'),
  emptyPlaceholderDescription: t('These variables hold additional information on a scene.'),
  onComputeAllVariableNames: () =>
    EventsVariablesNamesFinder.findAllLayoutVariables(project.getCurrentPlatform(), project, layout),
});
