/*
 * Binds the actions of a main menu to one frame and returns them as a callback object. The
 * callbacks keep the frame and read its store only when they run, so they act on the tabs of that
 * moment and not on those present when the object was made. Some change the store directly, others
 * hand the frame to the functions for projects, dialogs and tabs. Where a call is marked with
 * `void`, the menu neither waits for it nor learns how it ended. Quitting depends on its order:
 * saving comes first, then sealing the changes, then closing the app.
 */
import { isTextInputFocused } from '@foundation/preferences/shortcuts';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { openProfile } from '../dialogs/openProfile';
import { getCurrentTab, getEditorTabOpenedWithKey } from '../EditorTabsState';
import type { MainMenuCallbacks } from '../MainMenuCallbacks';
import { openTab } from '../navigation/openProjectItems';
import { focusWindowOf } from '../navigation/popOuts';
import { openShareDialog } from '../previews/prepareToRunGame';
import { askToCloseProject, saveBeforeLeaving } from '../project/closeProject';
import { chooseProject, openFromFileMetadataWithStorageProvider } from '../project/openProject';
import { saveProject } from '../project/saveProject';
import { saveProjectAs } from '../project/saveProjectAs';
import type { Frame } from '../state/Frame';
import type { OpenedDialog } from '../state/MainFrameState';
import { showUpdateNotice } from './showUpdateNotice';

async function quit(frame: Frame): Promise<void> {
  // A falsy answer ends the quitting here: the changes stay unsealed and the app stays open.
  if (!(await saveBeforeLeaving(frame))) return;
  // Nothing asks again, and the project opens with the next start.
  frame.getServices().unsavedChanges.sealUnsavedChanges();
  // Comes last, because the steps above need a running app.
  EditorWindow.quit();
}

function selectAll({ store }: Frame): void {
  // Typing has priority: with the cursor in a search field, this selects the field's text and
  // leaves the selection in the editor alone.
  if (isTextInputFocused()) document.execCommand('selectAll');
  else getCurrentTab(store.getState().editorTabs, 'center')?.editorRef.current?.selectAllInsideEditor?.();
}

function openGlobalSearch(frame: Frame): void {
  openTab(frame, { kind: 'global-search' });
  // Read after `openTab`, since a state taken before it wouldn't contain a tab that was only just
  // added.
  const { editorTabs } = frame.store.getState();
  // Focuses the field of a search tab whose editor is already mounted. For one that isn't mounted
  // yet, the ref is still null and the call is skipped.
  getEditorTabOpenedWithKey(editorTabs, 'global-search')?.editorTab.editorRef.current?.focusInitialField?.();
}

export function makeMainMenuCallbacks(frame: Frame): MainMenuCallbacks {
  // The state has one `openedDialog`, so opening a dialog this way replaces the one that was
  // there.
  const open = (openedDialog: OpenedDialog) => () => frame.store.update({ openedDialog });
  return {
    onChooseProject: () => void chooseProject(frame),
    onOpenRecentFile: (file) => void openFromFileMetadataWithStorageProvider(frame, file),
    onSaveProject: () => void saveProject(frame),
    onSaveProjectAs: () => void saveProjectAs(frame),
    onCloseProject: () => void askToCloseProject(frame),
    onCloseApp: () => void quit(frame),
    onExportProject: () => openShareDialog(frame, 'publish'),
    onInviteCollaborators: () => openShareDialog(frame, 'invite'),
    onCreateProject: open({ name: 'new project' }),
    onOpenProjectManager: () => {
      focusWindowOf();
      frame.store.update({ isProjectManagerOpen: true });
    },
    onOpenHomePage: () => openTab(frame, { kind: 'start page' }),
    onOpenDebugger: () => openTab(frame, { kind: 'debugger' }),
    onOpenGlobalSearch: () => openGlobalSearch(frame),
    onOpenAbout: open({ name: 'about' }),
    onOpenPreferences: open({ name: 'preferences' }),
    onOpenLanguage: open({ name: 'language' }),
    onOpenProfile: () => openProfile(frame),
    onOpenAskAi: () => openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' }),
    onSelectAll: () => selectAll(frame),
    // Keeps the status in the store for the interface and also passes it on to the system
    // notification, which appears for some statuses only.
    setDesktopUpdateStatus: (updateStatus) => {
      frame.store.update({ updateStatus });
      showUpdateNotice(frame, updateStatus);
    },
  };
}
