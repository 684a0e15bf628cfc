import type { Layout } from '@core/library';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import type { ProjectItemReference } from '@editor/project/items/ProjectItemChange';

export interface EventsSearchFilters {
  matchCase: boolean;
  searchInConditions: boolean;
  searchInActions: boolean;
  searchInEventStrings: boolean;
  searchInInstructionNames: boolean;
}

/**
 * The imperative handle of the editor in a tab. An editor exposes it through its `ref`, with `useImperativeHandle`.
 * Every member is optional.
 */
export interface EditorContainer {
  /** The scene that the editor needs. Its tab closes when the scene is deleted. */
  getLayout?(): Layout | null;

  // The tab

  /** The tab became the current one: much may have changed meanwhile. */
  forceUpdateEditor?(): void;
  selectAllInsideEditor?(): void;
  /** The project is about to be saved, or the tab to be closed: saves the view state into the project. */
  saveUiSettings?(): void;
  /** Asked before the tab closes. */
  requestClose?(): Promise<boolean>;

  // Games

  previewOrExportWillStart?(): void;
  notifyChangesToInGameEditor?(request: HotReloadRequest): void;

  // Events

  /** Highlights what the search in all events found, and goes to one of them. */
  setGlobalSearchResults?(
    highlightedEventPaths: number[][],
    focusedEventPath: number[],
    searchText: string,
    filters: EventsSearchFilters,
  ): void;
  clearGlobalSearchResults?(): void;
  scrollToEventPath?(eventPath: number[]): void;

  // Extensions

  selectEventsFunctionByName?(
    functionName: string,
    behaviorName: string | null,
    objectName: string | null,
  ): void;
  selectEventsBasedBehaviorByName?(name: string): void;
  selectEventsBasedObjectByName?(name: string): void;
  onWillDeleteExtensionItem?(item: ProjectItemReference): void;

  // Gameplay tests

  togglePropertiesPanel?(): void;

  // The search in all events

  focusInitialField?(): void;
}
