/*
 * Builds the tabs that the variables dialogs show for projects, scenes and extensions. Labels and
 * placeholders come from two shared descriptions, to which each builder adds its container and,
 * for projects and scenes, a search for the names that events use. The similar search for objects
 * needs a layout and gives an empty list without one.
 */
import type { EventsFunctionsExtension, Layout, Project } from '@core/library';
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { t } from '@foundation/i18n';
import { EventsVariablesNamesFinder } from '../EventsVariablesNamesFinder';
import type { VariablesEditorDialogTab } from './VariablesEditorDialog';

/**
 * A function and not a constant, so that the texts are translated each time a tab is made and not
 * once when the module loads.
 */
const describeGlobalTab = () => ({
  id: 'global-variables',
  label: t('Global variables'),
  emptyPlaceholderTitle: t('Add your first global variable'),
  emptyPlaceholderDescription: t('These variables hold additional information on a project.'),
});

const describeSceneTab = () => ({
  id: 'scene-variables',
  label: t('Scene variables'),
  emptyPlaceholderTitle: t('Add your first scene variable'),
  emptyPlaceholderDescription: t('These variables hold additional information on a scene.'),
});

export const makeGlobalVariablesTab = (project: Project): VariablesEditorDialogTab => ({
  ...describeGlobalTab(),
  variablesContainer: project.getVariables(),
  // The signal is passed on to the search, which lets the caller abort it.
  onComputeAllVariableNames: (signal) => EventsVariablesNamesFinder.findAllGlobalVariables(project, signal),
});

/**
 * The container is that of the layout; the project is needed for the search for names.
 */
export const makeSceneVariablesTab = (project: Project, layout: Layout): VariablesEditorDialogTab => ({
  ...describeSceneTab(),
  variablesContainer: layout.getVariables(),
  onComputeAllVariableNames: () =>
    EventsVariablesNamesFinder.findAllLayoutVariables(project.getCurrentPlatform(), project, layout),
});

/**
 * The scene tab comes first and is therefore the one that opens by default. Neither tab offers a
 * search for used names.
 */
export const makeExtensionVariablesTabs = (
  extension: EventsFunctionsExtension,
): VariablesEditorDialogTab[] => [
  { ...describeSceneTab(), variablesContainer: extension.getSceneVariables() },
  { ...describeGlobalTab(), variablesContainer: extension.getGlobalVariables() },
];

/** The variables of an object or group that the events of a scene use. */
export const findUsedObjectVariables = ({ project, layout }: EventsScope, objectName: string): string[] =>
  layout
    ? EventsVariablesNamesFinder.findAllObjectVariables(
        project.getCurrentPlatform(),
        project,
        layout,
        objectName,
      )
    : [];
