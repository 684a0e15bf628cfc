/** What the items of the main menu do, wherever it is shown. */
import type { ChannelsOfKind, UpdateStatus } from '@app/channels';
import { isEnabled } from '@editor/commands/Command';
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { isTextInputFocused } from '@foundation/preferences/shortcuts';
import { commitTyping } from '@ui/keyboard/commitTyping';
import { frameCommands } from '../commands/frameCommands';
import { getCurrentTab } from '../EditorTabsState';
import { openTab } from '../navigation/openProjectItems';
import { openFromFileMetadataWithStorageProvider } from '../project/openProject';
import type { Frame } from '../state/Frame';
import type { OpenedDialog } from '../state/MainFrameState';
import { openDialog } from '../state/openDialog';
import { showUpdateNotice } from './showUpdateNotice';

/**
 * Takes the dialog first and the frame later, so the table below can hold ready handlers for fixed
 * dialogs.
 */
const open = (dialog: OpenedDialog) => (frame: Frame) => openDialog(frame, dialog);

/**
 * A focused text field wins: the browser's command selects its text. Otherwise the current tab of
 * the center pane is asked, and nothing happens when there is no tab, its editor isn't mounted, or
 * the editor has no such method.
 */
function selectAll({ store }: Frame): void {
  if (isTextInputFocused()) document.execCommand('selectAll');
  else getCurrentTab(store.getState().editorTabs, 'center')?.editorRef.current?.selectAllInsideEditor?.();
}

/**
 * The store gets the status before the notice is shown, so whatever a click on the notice opens
 * finds it there.
 */
function setUpdateStatus(frame: Frame, updateStatus: UpdateStatus): void {
  frame.store.update({ updateStatus });
  showUpdateNotice(frame, updateStatus);
}

/** The events of items that are no commands. */
const otherEvents = {
  'main-menu-open-recent': (frame: Frame, file: FileMetadataAndStorageProviderName) =>
    openFromFileMetadataWithStorageProvider(frame, file),
  'main-menu-open-debugger': (frame: Frame) => openTab(frame, { kind: 'debugger' }),
  'main-menu-open-about': open({ name: 'about' }),
  'main-menu-open-preferences': open({ name: 'preferences' }),
  'main-menu-open-language': open({ name: 'language' }),
  'main-menu-show-version-history': ({ store }: Frame) => store.update({ isVersionHistoryOpen: true }),
  'main-menu-open-ask-ai': (frame: Frame) => openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' }),
  'main-menu-select-all': selectAll,
  'update-status': setUpdateStatus,
};

type MainMenuEvent = ChannelsOfKind<'event'>;

/**
 * The `never` lets handlers with different second arguments share one map. A later entry replaces
 * an earlier one with the same key, so a command whose `menuEvent` equals a key of `otherEvents`
 * would take its place.
 */
const handlers = new Map<string, (frame: Frame, eventArgs: never) => unknown>([
  ...Object.entries(otherEvents),
  ...Object.values(frameCommands).flatMap((command) => {
    // A command without a menu event or a handler yields an empty list, which `flatMap` drops.
    const { menuEvent, handler } = command;
    // The menu of the desktop can be older than what is on the screen.
    const run = (frame: Frame) => isEnabled(command, frame) && handler?.(frame);
    return menuEvent && handler ? [[menuEvent, run] as const] : [];
  }),
]);

/**
 * Taken from the map's keys, so an event is listed here exactly when it has a handler.
 */
export const mainMenuEvents = [...handlers.keys()] as MainMenuEvent[];

/** During these, the user goes on typing. */
const passingEvents = ['main-menu-select-all', 'update-status'];

/** Unknown events are ignored. */
export function runMainMenuEvent(frame: Frame, event: string, eventArgs?: unknown): void {
  // The keys of the menu work in text fields, too.
  if (!passingEvents.includes(event)) commitTyping();
  // The arguments go through unchecked, so the sender must pass what the handler of this event
  // expects. A returned promise isn't awaited.
  void handlers.get(event)?.(frame, eventArgs as never);
}
