/*
 * Hosts the hooks that need React but have nothing to show: window title, close guard, saved tabs,
 * resource watching, preview reports, shortcuts and deep links. They work on the frame from the
 * context, so this must be rendered inside the main frame. The debugger server is selected from
 * the state once and shared by the preview reports and the shortcuts.
 */
import type { CommandName } from '@foundation/preferences/CommandName';
import { useContext } from 'react';
import { CommandManagerContext } from '../CommandManager';
import { useKeyboardShortcuts } from '../commands/useKeyboardShortcuts';
import { usePreviewReports } from '../previews/usePreviewReports';
import { openTemplate } from '../project/openTemplate';
import { useWindowCloseGuard } from '../project/useWindowCloseGuard';
import { useWindowTitle } from '../project/useWindowTitle';
import { useDeepLinks } from '../providers/useDeepLinks';
import { useResourcesWatcher } from '../providers/useResourcesWatcher';
import { usePersistedEditorTabs } from '../tabs/persistedEditorTabs';
import { useMainFrame, useMainFrameState } from './MainFrameContext';

/** What runs beside the window's content. It shows nothing, so that it doesn't make anything else render. */
export function FrameServicesRunner() {
  const { frame } = useMainFrame();
  const previewDebuggerServer = useMainFrameState(
    ({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer() ?? null,
  );
  const commandManager = useContext(CommandManagerContext);
  // The command is looked up at each key press. One that isn't registered, or has no handler, does
  // nothing.
  const onRunCommand = (name: CommandName) => commandManager.getNamedCommand(name)?.handler?.();

  useWindowTitle(frame);
  useWindowCloseGuard(frame);
  usePersistedEditorTabs(frame);
  useResourcesWatcher(frame);
  usePreviewReports(frame, previewDebuggerServer);
  useKeyboardShortcuts({ onRunCommand, previewDebuggerServer });
  useDeepLinks({ onOpenTemplate: (slug) => openTemplate(frame, slug) });
  return null;
}
