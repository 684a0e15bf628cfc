import type {
  EventsFunctionsExtension,
  ExternalEvents,
  ExternalLayout,
  Layout,
  Project,
} from '@core/library';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import type { ChangeNotifications } from './ChangeNotifications';
import type { ExtensionItemToDelete } from './projectItemChanges';

/**
 * What the main frame can ask of the editor in a tab. An editor gives it through its `ref`, with `useImperativeHandle`,
 * and offers what has a meaning for it: everything but `getProject` can be left out.
 */
export interface EditorContainer extends Partial<ChangeNotifications> {
  /** Null for editors that don't belong to a project: their tabs stay when it closes. */
  getProject(): Project | null;

  // What is edited. The tab closes when it is deleted.

  getLayout?(): Layout | null;
  getExternalLayout?(): ExternalLayout | null;
  getExternalEvents?(): ExternalEvents | null;
  getEventsFunctionsExtension?(): EventsFunctionsExtension | null;
  getEventsFunctionsExtensionName?(): string | null;
  getEventsBasedObjectName?(): string | null;
  getVariantName?(): string | null;

  // The tab

  /** Puts the editor's tools into the pane's toolbar, with `setToolbar`. */
  updateToolbar?(): void;
  /** The tab became the current one: much may have changed meanwhile. */
  forceUpdateEditor?(): void;
  selectAllInsideEditor?(): void;
  /** The project is about to be saved, or the tab to be closed: what belongs to the view goes into the project. */
  saveUiSettings?(): void;
  /** Asked before the tab closes. */
  requestClose?(): Promise<boolean>;

  // Games

  previewOrExportWillStart?(): void;
  notifyChangesToInGameEditor?(request: HotReloadRequest): void;
  switchInGameEditorIfNoHotReloadIsNeeded?(): void;

  // Events

  setGlobalSearchResults?(...results: unknown[]): void;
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
  onWillDeleteExtensionItem?(item: ExtensionItemToDelete): void;

  // Others

  focusInitialField?(): void;
  togglePropertiesPanel?(): void;
  startOrOpenChat?(options: object | null): void;
}
