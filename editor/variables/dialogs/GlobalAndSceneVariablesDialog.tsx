/*
 * Chooses the tabs and the title of the variables dialog from the scope of the events, and leaves
 * the editing itself to the general dialog.
 */
import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import { useMemo } from 'react';
import { type VariablesDialogProps, VariablesEditorDialog } from './VariablesEditorDialog';
import { makeExtensionVariablesTabs, makeGlobalVariablesTab, makeSceneVariablesTab } from './variablesTabs';

/**
 * The project is left out because it is taken from the scope, so the two cannot disagree.
 */
interface GlobalAndSceneVariablesDialogProps extends Omit<VariablesDialogProps, 'project'> {
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  isGlobalTabInitiallyOpen?: boolean;
}

/**
 * A scene is checked first and gets its own tab before the global one. Without a scene, an
 * extension shows only its own tabs, and what remains is the project with its global variables.
 * The title below follows the same order.
 */
function makeTabs({ project, layout, eventsFunctionsExtension }: EventsScope) {
  if (layout) return [makeSceneVariablesTab(project, layout), makeGlobalVariablesTab(project)];
  return eventsFunctionsExtension
    ? makeExtensionVariablesTabs(eventsFunctionsExtension)
    : [makeGlobalVariablesTab(project)];
}

function getTitle({ layout, eventsFunctionsExtension }: EventsScope): string {
  if (layout) return t('{0} variables', { 0: layout.getName() });
  return eventsFunctionsExtension ? t('Extension variables') : t('Global variables');
}

/** The scene and global variables that the events of a scope see: in an extension, the extension's own. */
export function GlobalAndSceneVariablesDialog(props: GlobalAndSceneVariablesDialogProps) {
  const scope = props.projectScopedContainersAccessor.getScope();
  // Renders with the same scope object reuse the tabs, along with the containers and callbacks in
  // them.
  const tabs = useMemo(() => makeTabs(scope), [scope]);
  return (
    <VariablesEditorDialog
      {...props}
      id="global-and-scene-variables-dialog"
      project={scope.project}
      title={getTitle(scope)}
      helpPagePath="/all-features/variables/scene-variables"
      tabs={tabs}
      initiallyOpenTabId={props.isGlobalTabInitiallyOpen ? 'global-variables' : 'scene-variables'}
    />
  );
}
