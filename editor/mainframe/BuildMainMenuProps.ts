import type { Project } from '@core/library';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import type { i18n } from '@foundation/i18n';
import type { ShortcutMap } from '@foundation/preferences/shortcuts';

/** What the main menu depends on. */
export interface BuildMainMenuProps {
  i18n: typeof i18n;
  project: Project | null;
  canSaveProjectAs: boolean;
  recentProjectFiles: readonly FileMetadataAndStorageProviderName[];
  userShortcutMap: ShortcutMap;
  /** The menu is the native application menu. */
  isApplicationTopLevelMenu: boolean;
  hideAskAi?: boolean;
}
