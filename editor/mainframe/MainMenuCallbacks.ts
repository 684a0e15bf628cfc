/*
 * Ties the events of the main menu to the functions that handle them. The sender only needs an
 * event name; the table gives the name of the callback, which is then looked up on an object with
 * this interface. The compiler rejects a table entry that names no existing callback, but doesn't
 * notice a callback that has no event.
 */
import type { UpdateStatus } from '@app/channels';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';

/** What the items of the main menu do, wherever the menu is shown. */
export interface MainMenuCallbacks {
  onChooseProject(): void;
  /**
   * Needs the file as the event's argument, unlike the items that take none.
   */
  onOpenRecentFile(file: FileMetadataAndStorageProviderName): void;
  onSaveProject(): void;
  onSaveProjectAs(): void;
  onCloseProject(): void;
  onCloseApp(): void;
  onExportProject(): void;
  onInviteCollaborators(): void;
  onCreateProject(): void;
  onOpenProjectManager(): void;
  onOpenHomePage(): void;
  onOpenDebugger(): void;
  onOpenGlobalSearch(): void;
  onOpenAbout(): void;
  onOpenPreferences(): void;
  onOpenLanguage(): void;
  onOpenProfile(): void;
  onOpenAskAi(): void;
  onSelectAll(): void;
  /**
   * Not a click: the status of an update arrives as an event through the same table.
   */
  setDesktopUpdateStatus(status: UpdateStatus): void;
}

/** By the event that a click on an item sends. */
export const mainMenuCallbackNames = {
  'main-menu-open': 'onChooseProject',
  'main-menu-open-recent': 'onOpenRecentFile',
  'main-menu-save': 'onSaveProject',
  'main-menu-save-as': 'onSaveProjectAs',
  'main-menu-close': 'onCloseProject',
  'main-menu-close-app': 'onCloseApp',
  'main-menu-export': 'onExportProject',
  'main-menu-invite-collaborators': 'onInviteCollaborators',
  'main-menu-create-project': 'onCreateProject',
  'main-menu-open-project-manager': 'onOpenProjectManager',
  'main-menu-open-home-page': 'onOpenHomePage',
  'main-menu-open-debugger': 'onOpenDebugger',
  'main-menu-open-global-search': 'onOpenGlobalSearch',
  'main-menu-open-about': 'onOpenAbout',
  'main-menu-open-preferences': 'onOpenPreferences',
  'main-menu-open-language': 'onOpenLanguage',
  'main-menu-open-profile': 'onOpenProfile',
  'main-menu-open-ask-ai': 'onOpenAskAi',
  'main-menu-select-all': 'onSelectAll',
  'update-status': 'setDesktopUpdateStatus',
} as const satisfies Record<string, keyof MainMenuCallbacks>;

/**
 * A union of the literal event names, which `as const satisfies` keeps. With a plain
 * `Record<string, …>` annotation it would widen to any string.
 */
export type MainMenuEvent = keyof typeof mainMenuCallbackNames;
