import type { EventsFunction, EventsList } from '@core/library';
import type { ExtensionEditorCallbacks } from '@editor/instructions/parameters/ParameterFieldProps';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { EditorContainer } from '@editor/workbench/EditorContainer';
import type { ReactNode, Ref } from 'react';

/** What a container may ask of its sheet. */
export type EventsSheetHandle = Required<
  Pick<EditorContainer, 'scrollToEventPath' | 'setGlobalSearchResults' | 'clearGlobalSearchResults'>
> & { selectAllEvents(): void };

export interface EventsSheetProps extends ExtensionEditorCallbacks {
  ref?: Ref<EventsSheetHandle>;
  /** Edited in place. Another list starts a new sheet, with its own history. */
  events: EventsList;
  /** Tells the project and the scope, too. Memoize it: a new one renders every visible event again. */
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  isActive: boolean;
  /** Adds a settings button to the toolbar. */
  onOpenSettings?(): void;
  settingsIcon?: ReactNode;
  /** Stores the function that events were extracted to. By default, the main frame does. */
  onCreateEventsFunction?(extensionName: string, eventsFunction: EventsFunction): void;
}
