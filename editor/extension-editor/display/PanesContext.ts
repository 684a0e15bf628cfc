/*
 * Shares the refs of the pane editors through a React context, so that one pane can call methods
 * of another without passing props through the layout.
 */
import type { EventsSheetHandle } from '@editor/events-sheet/EventsSheetProps';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { createContext, type RefObject } from 'react';
import type { EventsBasedEntityEditorHandle } from '../configuration/EventsBasedEntityEditor';
import type { EventsFunctionConfigurationEditorHandle } from '../configuration/EventsFunctionConfigurationEditor';
import type { PropertyListEditorHandle } from '../configuration/PropertyListEditor';

/** The editors that the panes show now, through which they keep each other in step. */
export interface PaneHandles {
  /**
   * Each ref can be null, as its editor is mounted only for some selections. Read current at the
   * moment of the call and allow for null.
   */
  eventsSheet: RefObject<EventsSheetHandle | null>;
  functionConfiguration: RefObject<EventsFunctionConfigurationEditorHandle | null>;
  entityEditor: RefObject<EventsBasedEntityEditorHandle | null>;
  propertyList: RefObject<PropertyListEditorHandle | null>;
}

export interface Panes extends PaneHandles {
  isActive: boolean;
}

/**
 * Null stands for a missing provider.
 */
export const PanesContext = createContext<Panes | null>(null);

export const usePanes = (): Panes => useRequiredContext(PanesContext);
