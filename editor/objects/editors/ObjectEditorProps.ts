import type {
  EventsBasedObject,
  EventsFunctionsExtension,
  Layout,
  ObjectConfiguration,
  Project,
  vnObject,
} from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { ReactNode } from 'react';

/**
 * What the editor of a type of object receives. It keeps no copy of the configuration: it writes into it, and the dialog
 * around it restores the object on Cancel.
 */
export interface ObjectEditorProps<Configuration extends ObjectConfiguration = ObjectConfiguration> {
  objectConfiguration: Configuration;
  project: Project;
  layout: Layout | null;
  /** With `eventsBasedObject`, for the children of a custom object. */
  eventsFunctionsExtension: EventsFunctionsExtension | null;
  eventsBasedObject: EventsBasedObject | null;
  /** Missing for the configuration of a child inside a custom object's configuration. */
  object?: vnObject;
  /** The default name of new resources. */
  objectName: string;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** Renders the host again. */
  onSizeUpdated(): void;
  /** Call it after every change: the host reports the edit, and renders again. */
  onObjectUpdated?(): void;
  /** Goes first in the editor. */
  renderObjectNameField?(): ReactNode;
  /** The list of animations of a child can't be changed. */
  isChildObject?: boolean;
  /**
   * For changes that also rewrite events, such as renamed animations. They run on Apply, in order, while the object still
   * has its old name: Cancel must leave the events as they were.
   */
  refactorOnApply?(refactor: () => void): void;
  /** Instances keep the index of their animation: they follow on Apply. */
  onAnimationRemoved?(index: number): void;
  onAnimationMoved?(from: number, to: number): void;
  /** These close the dialog, then open the custom object's own tab. */
  onOpenEventBasedObjectEditor?(extensionName: string, eventsBasedObjectName: string): void;
  onOpenEventBasedObjectVariantEditor?(
    extensionName: string,
    eventsBasedObjectName: string,
    variantName: string,
  ): void;
}
