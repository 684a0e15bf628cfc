import type {
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunction,
  EventsFunctionsExtension,
  Project,
  Resource,
  Test,
  vnObject,
} from '@core/library';
import type { PreviewDebuggerServer } from '@editor/preview/PreviewDebuggerServer';
import type { ChangeNotifications } from '@editor/project/ChangeNotifications';
import type {
  ExtensionItemToDelete,
  GameplayTestScope,
  GameplayTestToDelete,
  RenamedProjectItem,
  SceneToDelete,
} from '@editor/project/projectItemChanges';
import type { UnsavedChanges } from '@editor/project/UnsavedChangesContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import type {
  FileMetadata,
  FileMetadataAndStorageProviderName,
  StorageProvider,
} from '@editor/storage/StorageProvider';
import type { ExampleShortHeader } from '@foundation/bundledTemplates';
import type { ReactNode, Ref } from 'react';
import type { EditorContainer } from './EditorContainer';
import type { PaneIdentifier } from './EditorKind';

/** Where scenes are edited: on a canvas, or in the running game. */
export type GameEditorMode = 'instances-editor' | 'embedded-game';

/** What only the editors of some kinds get. */
export interface ExtraEditorProps {
  continueProcessingFunctionCallsOnMount?: boolean;
  initiallyFocusedFunctionName?: string | null;
  initiallyFocusedBehaviorName?: string | null;
  initiallyFocusedObjectName?: string | null;
}

/** What the next preview starts with. */
export interface PreviewedLayout {
  layoutName: string | null;
  externalLayoutName: string | null;
  eventsBasedObjectType?: string | null;
  eventsBasedObjectVariantName?: string | null;
}

/** For the preview button that some editors and dialogs have. Each takes over what changed when a game runs. */
export interface HotReloadPreviewButtonProps {
  hasPreviewsRunning: boolean;
  launchProjectDataOnlyPreview(): void;
  /** Makes the code of the events anew, too. */
  launchProjectCodeAndDataPreview(): void;
  launchProjectWithLoadingScreenPreview(): void;
}

export interface OpenLayoutOptions {
  openEventsEditor?: boolean;
  openSceneEditor?: boolean;
  focusWhenOpened?: 'scene' | 'events' | 'none';
}

export interface GameplayTestsCallbacks {
  onOpenGameplayTest(scope: GameplayTestScope, testName: string): void;
  onRenameGameplayTest(scope: GameplayTestScope, oldName: string, newName: string): void;
  onDeleteGameplayTest(scope: GameplayTestScope, test: Test): Promise<boolean>;
  onRunGameplayTest(scope: GameplayTestScope, testName: string): void;
}

/** An item of an extension went to another one: the names of the extensions, then those of the item. */
type ItemMoved = (
  oldExtensionName: string,
  newExtensionName: string,
  oldName: string,
  newName: string,
) => void;

/** Of the tab that shows the editor. */
export interface EditorTabProps {
  ref: Ref<EditorContainer>;
  editorId: string;
  paneIdentifier: PaneIdentifier;
  /** Its tab is the current one of its pane. Editors of other tabs stay mounted, hidden, and don't render. */
  isActive: boolean;
  /** The name of what is edited; empty for kinds that exist once. */
  projectItemName: string;
  extraEditorProps?: ExtraEditorProps;
  /** Fills the toolbar of the pane; null empties it. Only heard while the editor is active. */
  setToolbar(toolbar: ReactNode): void;
}

/** What the main frame knows. */
export interface EditorStateProps {
  project: Project | null;
  fileMetadata: FileMetadata | null;
  storageProvider: StorageProvider;
  storageProviders: StorageProvider[];
  canOpen: boolean;
  canSave: boolean;
  unsavedChanges: UnsavedChanges;
  gameEditorMode: GameEditorMode;
  previewDebuggerServer: PreviewDebuggerServer | null;
  hotReloadPreviewButtonProps: HotReloadPreviewButtonProps;
  showRestartInGameEditorAfterErrorButton: boolean;
  resourceManagementProps: ResourceManagementProps;
}

/** What an editor can ask of the main frame. The functions stay the same for as long as the window lives. */
export interface EditorOperations extends ChangeNotifications {
  // Projects

  onChooseProject(): void;
  onOpenRecentFile(file: FileMetadataAndStorageProviderName): void;
  onOpenNewProjectSetupDialog(): void;
  onSelectExampleShortHeader(example: ExampleShortHeader): void;
  onSave(): Promise<FileMetadata | undefined>;
  /** False when the person wants to keep it open. */
  askToCloseProject(): Promise<boolean>;
  closeProject(): Promise<void>;

  // Screens

  onOpenProjectManager(): void;
  onOpenPreferences(): void;
  onOpenAbout(): void;
  onOpenAskAi(): void;
  onCloseAskAi(): void;

  // Tabs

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
  openObjectEvents(extensionName: string, objectName: string): void;
  openBehaviorEvents(extensionName: string, behaviorName: string): void;
  gameplayTestsCallbacks: GameplayTestsCallbacks;

  // Previews

  setGameEditorMode(mode: GameEditorMode): void;
  setPreviewedLayout(layout: PreviewedLayout): void;
  onRestartInGameEditor(reason: string): void;
  triggerHotReloadInGameEditorIfNeeded(): void;

  // What was done in an editor, for the main frame to follow up

  onEffectAdded(): void;
  onLayerRenamedOrRemoved(): void;
  onObjectListsModified(changes: { isNewObjectTypeUsed: boolean }): void;
  onExternalLayoutAssociationChanged(): void;
  onExtractAsExternalLayout(name: string): void;
  onExtractAsEventBasedObject(extensionName: string, objectName: string): void;
  onEventBasedObjectTypeChanged(): void;
  onDeleteResource(resource: Resource, done: (isDeleted: boolean) => void): void;
  onRenameResource(resource: Resource, newName: string, done: (isRenamed: boolean) => void): void;

  // Extensions

  onLoadEventsFunctionsExtensions(options: { shouldHotReloadEditor: boolean }): Promise<void>;
  onReloadEventsFunctionsExtensionMetadata(extension: EventsFunctionsExtension): void;
  /** Before extensions come into the project, or get new content. */
  onWillInstallExtension(extensionNames: string[]): void;
  onExtensionInstalled(extensionNames: string[]): void;
  /** Gives the object a new behavior, and shows its events. */
  onCreateNewExtensionWithBehavior(project: Project, object: vnObject): void;
  onCreateEventsFunction(
    extensionName: string,
    eventsFunction: EventsFunction,
    editorName: 'scene-events-editor' | 'external-events-editor' | 'extension-events-editor',
  ): Promise<void>;
  onRenamedEventsBasedObject(extension: EventsFunctionsExtension, oldName: string, newName: string): void;
  onDeletedEventsBasedObject(extension: EventsFunctionsExtension, objectName: string): void;
  onDeleteEventsBasedObjectVariant(
    extension: EventsFunctionsExtension,
    eventsBasedObject: EventsBasedObject,
    variant: EventsBasedObjectVariant,
  ): void;
  onEventsBasedObjectMoved: ItemMoved;
  onEventsBasedBehaviorMoved: ItemMoved;
  onEventsFunctionMoved: ItemMoved;

  // Items that a tool changes. A deletion waits until the tabs are closed.

  onProjectItemRenamedOutsideEditor(item: RenamedProjectItem): void;
  onWillDeleteScene(deletion: SceneToDelete): Promise<void>;
  onWillDeleteGameplayTest(deletion: GameplayTestToDelete): Promise<void>;
  onWillDeleteExtensionItem(item: ExtensionItemToDelete): Promise<void>;
}

/** What the editor in a tab gets. Each takes what it needs. */
export interface EditorContainerProps extends EditorTabProps, EditorStateProps, EditorOperations {}
