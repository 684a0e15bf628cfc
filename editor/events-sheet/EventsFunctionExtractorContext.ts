import type { EventsFunction } from '@core/library';
import type { Json } from '@core/serialization/json';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { type ComponentType, createContext } from 'react';

export interface EventsFunctionExtractorDialogProps {
  /** The scope that the events are taken from. */
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  serializedEvents: Json;
  /** Those that the events are in, without their sub-events. */
  outerEvents: Json;
  /** Stores a copy of the function, replaces the events by a call to it, then closes the dialog. */
  onCreate(extensionName: string, eventsFunction: EventsFunction): void;
  onClose(): void;
}

/** The dialog behind "Extract Events to a Function". It belongs to the extension editor, and may be lazily loaded. */
export const EventsFunctionExtractorContext =
  createContext<ComponentType<EventsFunctionExtractorDialogProps> | null>(null);
