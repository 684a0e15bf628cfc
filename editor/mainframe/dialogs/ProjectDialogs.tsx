/*
 * Chooses the dialog that matches the name in the frame's state and connects it to the project.
 * The scene dialogs hold on to a scene that can vanish while they are open, so its existence is
 * checked both after each project edit and at each render. Most of the work is left to the
 * dialogs; only renaming the project and going from a scene's properties to its variables are
 * arranged here.
 */
import type { Project } from '@core/library';
import { useProjectEdits } from '@editor/project/edits/useProjectEdits';
import { ProjectPropertiesDialog } from '@editor/project-settings/ProjectPropertiesDialog';
import { ScenePropertiesDialog } from '@editor/project-settings/ScenePropertiesDialog';
import { GlobalVariablesDialog } from '@editor/variables/dialogs/GlobalVariablesDialog';
import { SceneVariablesDialog } from '@editor/variables/dialogs/SceneVariablesDialog';
import { confirmProjectProperties, reportProjectName } from '../project/renameProject';
import { useMainFrame } from '../state/MainFrameContext';
import type { OpenedProjectDialog } from '../state/MainFrameState';
import { openDialog } from '../state/openDialog';

interface ProjectDialogsProps {
  project: Project;
  /**
   * A union told apart by name. Only some of its members have a scene, which is why the code
   * checks for that key before using it.
   */
  dialog: OpenedProjectDialog;
  onClose(): void;
}

/** The dialogs that edit the settings and variables of the project and of its scenes. */
export function ProjectDialogs({ project, dialog, onClose }: ProjectDialogsProps) {
  const { frame } = useMainFrame();
  // An agent or another window may delete it.
  const isSceneGone = () => 'scene' in dialog && !dialog.scene.isAlive;
  // Closing changes state elsewhere, so it is done in reaction to the edit and not while
  // rendering.
  useProjectEdits(() => {
    if (isSceneGone()) onClose();
  });
  // A render can come before the dialog has been closed. Without this check the dialogs below
  // would be given a scene that no longer exists. It must stay after the hooks, which have to run
  // at every render.
  if (isSceneGone()) return null;

  switch (dialog.name) {
    case 'project properties':
      return (
        <ProjectPropertiesDialog
          project={project}
          initialTab={dialog.initialTab}
          onClose={onClose}
          onApply={(options) => confirmProjectProperties(frame, options)}
          onPropertiesApplied={({ newName }) => {
            // The dialog is closed first and the new name reported afterwards, without waiting for
            // the result. If the name didn't change, newName is empty and there is nothing to
            // report.
            onClose();
            if (newName) void reportProjectName(frame, newName);
          }}
        />
      );
    case 'global variables':
      return <GlobalVariablesDialog project={project} onCancel={onClose} onApply={onClose} />;
    case 'scene variables':
      return (
        <SceneVariablesDialog project={project} layout={dialog.scene} onCancel={onClose} onApply={onClose} />
      );
    case 'scene properties':
      // The variables are opened as the frame's dialog for the same scene, so they are handled by
      // the case above and not nested in this dialog.
      return (
        <ScenePropertiesDialog
          project={project}
          layout={dialog.scene}
          onClose={onClose}
          onEditVariables={() => openDialog(frame, { name: 'scene variables', scene: dialog.scene })}
          onOpenMoreSettings={dialog.onOpenMoreSettings}
        />
      );
  }
}
