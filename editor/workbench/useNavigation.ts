import type { EventsBasedObject, EventsFunctionsExtension, Layout } from '@core/library';
import type { EventsSearchFilters } from './EditorContainer';
import type { ExtraEditorProps } from './EditorContainerProps';
import type { PaneIdentifier } from './EditorKind';
import { useWorkbench } from './Workbench';

export interface OpenLayoutOptions {
  openEventsEditor?: boolean;
  openSceneEditor?: boolean;
  focusWhenOpened?: 'scene' | 'events' | 'none';
}

/** A sheet of events. */
export type EventsLocation =
  | { locationType: 'layout' | 'external-events'; name: string }
  | {
      locationType: 'extension';
      name: string;
      functionName: string;
      behaviorName: string | null;
      objectName: string | null;
    };

/** What the search in all events found in one sheet. */
export interface EventsHighlights {
  highlightedEventPaths: number[][];
  searchText: string;
  searchFilterParams: EventsSearchFilters;
}

/** Opens tabs and the frame's dialogs. */
export interface Navigation {
  onOpenProjectManager(): void;
  onOpenPreferences(): void;
  onOpenAbout(): void;
  /** The user's account. Whoever isn't signed in is asked to log in first. */
  onOpenProfile(): void;
  /** With `onOpenMoreSettings`, the dialog has a button for it. */
  onOpenSceneProperties(scene: Layout, onOpenMoreSettings?: () => void): void;
  onOpenSceneVariables(scene: Layout): void;
  onOpenAskAi(options?: ExtraEditorProps<'ask-ai'>, pane?: PaneIdentifier): void;
  onCloseAskAi(): void;

  onOpenLayout(name: string, options?: OpenLayoutOptions): void;
  onOpenEvents(sceneName: string): void;
  onOpenExternalLayout(name: string): void;
  onOpenExternalEvents(name: string): void;
  onOpenEventsFunctionsExtension(
    name: string,
    functionName?: string | null,
    behaviorName?: string | null,
    objectName?: string | null,
  ): void;
  onOpenCustomObjectEditor(
    extension: EventsFunctionsExtension,
    eventsBasedObject: EventsBasedObject,
    variantName: string,
  ): void;
  onOpenEventBasedObjectEditor(extensionName: string, objectName: string): void;
  onOpenEventBasedObjectVariantEditor(extensionName: string, objectName: string, variantName: string): void;
  /** Shows what an instruction does, when it is made of events. */
  openInstructionOrExpression(type: string): void;
  onNavigateToEvent(location: EventsLocation, eventPath: number[], highlights?: EventsHighlights): void;
  clearGlobalSearchHighlights(): void;
  openObjectEvents(extensionName: string, objectName: string): void;
  openBehaviorEvents(extensionName: string, behaviorName: string): void;
}

export const useNavigation = (): Navigation => useWorkbench().navigation;
