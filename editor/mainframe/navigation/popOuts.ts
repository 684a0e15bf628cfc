import { getActiveWindow } from '@foundation/window/activeWindow';
import type { EditorTab, EditorTabsState } from '../EditorTabsState';
import type { Frame, FrameServices } from '../state/Frame';
import { moveEditorTabBackFromExternalPane, moveEditorTabToExternalPane } from '../tabs/moveEditorTabs';
import { saveUiSettingsOfEditorTabs } from './closeTabsAfterAsking';

type Dialogs = FrameServices['dialogs'];

/** The open pop-out windows, by the id of their tab. */
export const popOuts = new Map<string, { window: Window; dialogs: Dialogs }>();

function moveTab(frame: Frame, move: (state: EditorTabsState) => EditorTabsState): void {
  // The editor is mounted again in the other window.
  saveUiSettingsOfEditorTabs(frame);
  frame.store.update(({ editorTabs }) => ({ editorTabs: move(editorTabs) }));
}

export const popOutTab = (frame: Frame, { key }: EditorTab): void =>
  moveTab(frame, (state) => moveEditorTabToExternalPane(state, key));

export const popInTab = (frame: Frame, { key }: EditorTab): void =>
  moveTab(frame, (state) => moveEditorTabBackFromExternalPane(state, key));

/** Brings the window of a tab to the front. Without a tab, the main window. */
export function focusWindowOf(tab?: EditorTab): void {
  if (popOuts.size === 0) return;
  const target = (tab && popOuts.get(tab.id)?.window) ?? window;
  if (target !== getActiveWindow()) target.focus();
}

/** Asks each question in the window that the user works in at that moment. */
export function askInActiveWindow(mainDialogs: Dialogs): Dialogs {
  const getDialogs = (): Dialogs =>
    [...popOuts.values()].find(({ window }) => window === getActiveWindow())?.dialogs ?? mainDialogs;
  return {
    showAlert: (options) => getDialogs().showAlert(options),
    showConfirmation: (options) => getDialogs().showConfirmation(options),
    showDeleteConfirmation: (options) => getDialogs().showDeleteConfirmation(options),
    showYesNoCancel: (options) => getDialogs().showYesNoCancel(options),
  };
}
