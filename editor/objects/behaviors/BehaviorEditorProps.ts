import type { Behavior, LayersContainer, Project, vnObject } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';

/** What the editor of a type of behavior receives. */
export interface BehaviorEditorProps {
  /** One of each edited object, all with the same name and type. */
  behaviors: readonly Behavior[];
  project: Project;
  /** Null when several are edited. */
  object: vnObject | null;
  layersContainer: LayersContainer;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** Call it after every change: the host reports the edit, and renders again. */
  onBehaviorUpdated(): void;
}
