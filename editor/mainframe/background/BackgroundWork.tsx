/*
 * Runs the window's background jobs from one component, whose only output is the command palette.
 * The hooks work on the frame that the context provides. A shared ref links the keyboard shortcuts
 * and the command line to the palette rendered at the end, and the preview debugger server is
 * handed to both the preview reports and the shortcuts.
 */
import { useRef } from 'react';
import { useUpdateChecks } from '../about/updateChecks';
import { useCliCommandRunner } from '../agents/useCliCommandRunner';
import { CommandPalette, type CommandPaletteHandle } from '../commands/CommandPalette';
import { useKeyboardShortcuts } from '../commands/useKeyboardShortcuts';
import { usePersistedEditorTabs } from '../navigation/persistedEditorTabs';
import { usePreviewReports } from '../previews/usePreviewReports';
import { openTemplate } from '../project/openTemplate';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { useAccountRoutes } from './useAccountRoutes';
import { useAutoSaveWhenHidden } from './useAutoSaveWhenHidden';
import { useChatPresence } from './useChatPresence';
import { useCreatorPanel } from './useCreatorPanel';
import { useDeepLinks } from './useDeepLinks';
import { useHomePageRoutes } from './useHomePageRoutes';
import { useLogoutGuard } from './useLogoutGuard';
import { useResourceAccess } from './useResourceAccess';
import { useResourcesWatcher } from './useResourcesWatcher';
import { useSavingBehindGates } from './useSavingBehindGates';
import { useWindowCloseGuard } from './useWindowCloseGuard';
import { useWindowTitle } from './useWindowTitle';

/**
 * Background hooks, kept apart so that they don't re-render the window's content. Only renders the palette, when open.
 */
export function BackgroundWork() {
  const { frame } = useMainFrame();
  // Null as long as there is no preview launcher, or while the launcher has no server.
  const previewDebuggerServer = useMainFrameState(
    ({ previewLauncher }) => previewLauncher?.getPreviewDebuggerServer() ?? null,
  );
  // React fills this in only after the first render, so the hooks below must read `current` when a
  // command arrives, not keep the handle.
  const palette = useRef<CommandPaletteHandle>(null);

  useWindowTitle(frame);
  useUpdateChecks(frame);
  useWindowCloseGuard(frame);
  useSavingBehindGates(frame);
  useAutoSaveWhenHidden(frame);
  useChatPresence(frame);
  useCreatorPanel(frame);
  usePersistedEditorTabs(frame);
  useResourcesWatcher(frame);
  useResourceAccess(frame);
  usePreviewReports(frame, previewDebuggerServer);
  useKeyboardShortcuts({
    // Without a mounted palette, the shortcut does nothing.
    onRunCommand: (name) => palette.current?.launchCommand(name),
    previewDebuggerServer,
  });
  useCliCommandRunner(frame, palette);
  useHomePageRoutes(frame);
  useAccountRoutes(frame);
  useLogoutGuard(frame);
  // The hook knows only the slug, so the frame is bound here.
  useDeepLinks({ onOpenTemplate: (slug) => void openTemplate(frame, slug) });
  return <CommandPalette ref={palette} />;
}
