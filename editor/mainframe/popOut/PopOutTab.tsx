/*
 * Shows one editor tab in a window of its own while it keeps using the state of the main frame.
 * The outer component opens the window and sets up size, theme, dialogs and drag and drop anew for
 * it; the inner one adds the command palette, shortcuts, toolbar and the editor itself. While
 * mounted, the inner one is listed under the tab's id in a map shared with the navigation code.
 * Closing the window removes the tab, whereas the button in the title bar pops it back in.
 */
import { msg } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { AlertDialogProvider } from '@ui/dialogs/AlertDialogProvider';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { DragAndDropProvider } from '@ui/dragAndDrop/DragAndDropProvider';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { UiThemeProvider } from '@ui/themes/UiThemeProvider';
import { FixedWindowSizeProvider } from '@ui/window/WindowSizeProviders';
import { memo, useContext, useEffect, useRef } from 'react';
import { CommandPalette, type CommandPaletteHandle } from '../commands/CommandPalette';
import { useKeyboardShortcuts } from '../commands/useKeyboardShortcuts';
import { FrameDialogsHost } from '../dialogs/FrameDialogsHost';
import { FrameSnackbar } from '../dialogs/FrameNotices';
import type { EditorTab } from '../EditorTabsState';
import { getEditorTabLabel } from '../editorKindRegistry';
import type { MainFrameProps } from '../MainFrameProps';
import { removeTabs } from '../navigation/closeTabsAfterAsking';
import { popInTab, popOuts } from '../navigation/popOuts';
import { TabContent } from '../panes/TabContent';
import { ResourceManagementProvider } from '../providers/ResourceManagementProvider';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { PaneToolbarProvider } from '../toolbar/editorToolbarSlot';
import { MainFrameToolbar } from '../toolbar/MainFrameToolbar';
import { ExternalWindowTitleBar } from './ExternalWindowTitleBar';
import { WindowPortal } from './WindowPortal';

interface PopOutTabProps {
  editorTab: EditorTab;
  variant: MainFrameProps;
}

/** A tab in a window of its own. Closing the window closes the tab. */
export function PopOutTab({ editorTab, variant }: PopOutTabProps) {
  const { frame } = useMainFrame();
  const { originalPaneIdentifier: pane } = editorTab;
  // These are the sizes of the main window. At 1500 by 1000, a tab from a side pane opens at 500
  // by 800, and one from the centre at 1350 by 800.
  const { outerWidth, outerHeight } = window;
  return (
    <WindowPortal
      title={getEditorTabLabel(editorTab) || ProductConfig.productName}
      initialWidth={
        pane === 'left' || pane === 'right' ? Math.round(outerWidth / 3) : Math.ceil(outerWidth * 0.9)
      }
      initialHeight={Math.ceil(outerHeight * 0.8)}
      onClose={() => removeTabs(frame, [editorTab])}
      onCloseRefused={() =>
        frame.store.update({ snackMessage: { message: msg('Close the dialog before closing its window.') } })
      }
      renderContent={({ popOut, windowSize }) => (
        <FixedWindowSizeProvider innerWidth={windowSize.width} innerHeight={windowSize.height}>
          <UiThemeProvider>
            <AlertDialogProvider>
              <DragAndDropProvider window={popOut}>
                <ResourceManagementProvider frame={frame} variant={variant}>
                  <WindowContent tab={editorTab} popOut={popOut} />
                </ResourceManagementProvider>
              </DragAndDropProvider>
            </AlertDialogProvider>
          </UiThemeProvider>
        </FixedWindowSizeProvider>
      )}
    />
  );
}

/**
 * When just the size of the window changes, the props stay the same and memo stops the render
 * here. What depends on the size gets it through the context.
 */
const WindowContent = memo(function WindowContent({ tab, popOut }: { tab: EditorTab; popOut: Window }) {
  const { frame } = useMainFrame();
  const project = useMainFrameState((state) => state.currentProject);
  const palette = useRef<CommandPaletteHandle>(null);

  // Called below the AlertDialogProvider of this window, so these dialogs appear here and not in
  // the main window.
  const dialogs = useAlertDialogs();
  // The cleanup also runs before a changed window or dialogs object is registered, so the map
  // holds the current entry, and none after unmounting.
  useEffect(() => {
    popOuts.set(tab.id, { window: popOut, dialogs });
    return () => void popOuts.delete(tab.id);
  }, [tab.id, popOut, dialogs]);

  // Comes from the theme provider inside this window. The effect below runs again when the colour
  // changes, so the window's background follows the theme.
  const { backgroundColor } = useContext(UiThemeContext).toolbar;
  useEffect(
    () => EditorWindow.setWindowBackgroundColor(backgroundColor, popOut.document),
    [backgroundColor, popOut],
  );

  // Key events in this window don't reach the main document, so the shortcuts listen on the
  // document of the pop-out. The commands they run go to this window's own palette.
  useKeyboardShortcuts({
    onRunCommand: (name) => palette.current?.launchCommand(name),
    previewDebuggerServer: null,
    targetDocument: popOut.document,
    ignoreHandledByDesktopMenu: true,
  });

  // The tab is the sole one in its window, so it is active throughout and its editor mounts at
  // once. It counts as a centre tab here, whichever pane it came from. Dialogs and the snackbar
  // have hosts here too, so that they can show in this window.
  return (
    <>
      <CommandPalette ref={palette} />
      <PaneToolbarProvider>
        <ExternalWindowTitleBar
          renderToolbar={() => <MainFrameToolbar editorKind={tab.kind} isPoppedOut />}
          onPopIn={() => popInTab(frame, tab)}
        />
        <TabContent tab={tab} paneIdentifier="center" isActive project={project} />
      </PaneToolbarProvider>
      <FrameDialogsHost />
      <FrameSnackbar />
    </>
  );
});
