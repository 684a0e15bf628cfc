import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { UnsavedChanges } from '@editor/project/UnsavedChangesContext';
import type {
  FetchAllProjectResourcesOptions,
  MoveAllProjectResourcesOptions,
} from '@editor/storage/ResourceTransfers';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import type { Store } from '@foundation/Store';
import type { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { MainFrameProps } from '../MainFrameProps';
import type { MainFrameState } from './MainFrameState';

/** The main frame's dependencies, from the app variant and from the contexts above it. */
export interface FrameServices {
  variant: MainFrameProps;
  preferences: Preferences;
  unsavedChanges: UnsavedChanges;
  authenticatedUser: AuthenticatedUser;
  extensions: EventsFunctionsExtensionsState;
  dialogs: ReturnType<typeof useAlertDialogs>;
  /** Move or fetch the resources of a project, and let the user decide about those that fail. Never reject. */
  ensureResourcesAreMoved(options: Omit<MoveAllProjectResourcesOptions, 'onProgress'>): Promise<void>;
  ensureResourcesAreFetched(options: Omit<FetchAllProjectResourcesOptions, 'onProgress'>): Promise<void>;
}

/**
 * The main frame of a window, as its operations see it. An operation is a function that takes it first, so that it can
 * be tested without any component.
 */
export interface Frame {
  readonly store: Store<MainFrameState>;
  /** Don't cache these: they change with the user who is signed in, and with the storage provider. */
  getServices(): FrameServices;
}
