import type { BaseEvent, Instruction } from '@core/library';
import type { Json } from '@core/serialization/json';
import type { EventsSearchFilters } from '@editor/workbench/EditorContainer';
import type { InstructionContext, InstructionsListContext } from './eventContexts';
import { type EventsSelection, emptyEventsSelection } from './selection';

export interface EventsAnalysisResult {
  objectsNames: string[];
  objectOrGroupNames: string[];
  objectOrGroupBehaviorNames: Map<string, string[]>;
}

export interface EditedInstruction extends InstructionsListContext {
  /** Absent for a new one. */
  instruction?: Instruction;
  /** Shows the quick menu on this element instead of the dialog. */
  anchorEl?: HTMLElement;
}

export type SheetDialog =
  | ({ kind: 'instruction' } & EditedInstruction)
  | { kind: 'localVariables'; event: BaseEvent; variableName: string; shouldCreate: boolean }
  | { kind: 'sceneVariables' }
  | { kind: 'eventText'; event: BaseEvent }
  | { kind: 'analysis'; result: EventsAnalysisResult }
  | { kind: 'extraction'; events: BaseEvent[]; serializedEvents: Json; outerEvents: Json };

/** A part of an event's own sentence: the count of a loop, the target of a link... */
export interface EventField {
  type: 'object' | 'number' | 'variable' | 'externalEvents';
  expressionTypeExtraInfo?: string;
  /** The type of a variable that is added from the field; a number by default. */
  newVariableType?: 'string';
  /** Escape keeps what was typed. */
  keepsOnEscape?: boolean;
  get(): string;
  set(value: string): void;
}

export type InlineTarget =
  | ({ kind: 'parameter'; parameterIndex: number } & InstructionContext)
  | { kind: 'eventField'; event: BaseEvent; field: EventField };

export type InlineEditing = InlineTarget & {
  anchorEl: HTMLElement;
  /** Makes the present value the one that a cancel restores. */
  remember(): void;
  hasChanged(): boolean;
  restore(): void;
};

export interface SearchForm extends EventsSearchFilters {
  tab: 'search-and-replace' | 'search-in-event-sentences';
  searchText: string;
}

export interface SearchHighlight {
  results: readonly BaseEvent[];
  /** Null until the user steps through the results. */
  focusOffset: number | null;
  text: string;
  matchCase: boolean;
  isProjectWide: boolean;
}

/** Asks the tree to scroll to an event, or to one of its instructions. */
export interface RevealRequest {
  event: BaseEvent;
  instruction?: Instruction;
  shouldFocus?: boolean;
}

export interface SheetState {
  /** Changes whenever the rows may have. */
  revision: number;
  selection: EventsSelection;
  dialog: SheetDialog | null;
  /** A dialog was closed because what it edited is gone. */
  wasDialogInterrupted: boolean;
  inlineEditing: InlineEditing | null;
  /** The comment or group whose text is being typed in place. */
  typedEvent: BaseEvent | null;
  revealRequest: RevealRequest | null;
  showSearchPanel: boolean;
  searchForm: SearchForm;
  areSearchResultsDirty: boolean;
  searchHighlight: SearchHighlight | null;
  navigationHighlightEvent: BaseEvent | null;
  highlightedAiGeneratedEventIds: ReadonlySet<string>;
  draggedEvent: BaseEvent | null;
  /** A finger has rested on it long enough to drag it. */
  heldInstruction: Instruction | null;
}

export const initialSheetState: SheetState = {
  revision: 0,
  selection: emptyEventsSelection,
  dialog: null,
  wasDialogInterrupted: false,
  inlineEditing: null,
  typedEvent: null,
  revealRequest: null,
  showSearchPanel: false,
  searchForm: {
    tab: 'search-and-replace',
    searchText: '',
    matchCase: false,
    searchInConditions: true,
    searchInActions: true,
    searchInEventStrings: true,
    searchInInstructionNames: false,
  },
  areSearchResultsDirty: true,
  searchHighlight: null,
  navigationHighlightEvent: null,
  highlightedAiGeneratedEventIds: new Set(),
  draggedEvent: null,
  heldInstruction: null,
};
