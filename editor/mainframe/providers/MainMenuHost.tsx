/*
 * Gathers what the main menu is built from, and hands it to the menu renderer of the variant.
 * Project, recent files, shortcuts and the state of the assistant are read from their stores into
 * one memoized object. The host requests it for the top-level menu and adds the way back, by which
 * menu events run on the frame.
 */
import { isAssistantOffered, useAiChatsState } from '@editor/ai/AiChats';
import { storagePreferences } from '@editor/storage/preferences';
import { i18n } from '@foundation/i18n';
import { shortcutPreferences } from '@foundation/preferences/shortcuts';
import { usePreference } from '@foundation/preferences/usePreference';
import { useCallback, useMemo } from 'react';
import type { BuildMainMenuProps } from '../BuildMainMenuProps';
import type { MainFrameProps } from '../MainFrameProps';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { runMainMenuEvent } from './mainMenuEvents';

/** What the main menu depends on, wherever it is shown. */
export function useMainMenuProps(isApplicationTopLevelMenu: boolean): BuildMainMenuProps {
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const recentProjectFiles = usePreference(storagePreferences.recentProjectFiles);
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  const isAskAiOffered = useAiChatsState(isAssistantOffered);
  // The object keeps its identity until a listed dependency changes. A value that is added to it
  // has to be added to that list too, or the menu would keep showing the old one.
  return useMemo(
    () => ({
      i18n,
      project,
      canSaveProjectAs: !!project,
      recentProjectFiles,
      userShortcutMap,
      isApplicationTopLevelMenu,
      hideAskAi: !isAskAiOffered,
    }),
    [project, userShortcutMap, recentProjectFiles, isApplicationTopLevelMenu, isAskAiOffered],
  );
}

/** Passes the menu to the app, where it has a native one. */
export function MainMenuHost({ variant }: { variant: MainFrameProps }) {
  const { frame } = useMainFrame();
  const previewLauncher = useMainFrameState((state) => state.previewLauncher);
  const menuProps = useMainMenuProps(true);
  // Bound, because the menu calls it detached from the launcher. Null if there is no launcher, or
  // one that can't close previews.
  const onClosePreview = useMemo(
    () => previewLauncher?.closePreview?.bind(previewLauncher) ?? null,
    [previewLauncher],
  );
  const runEvent = useCallback(
    (event: string, eventArgs: unknown) => runMainMenuEvent(frame, event, eventArgs),
    [frame],
  );
  // A variant without renderMainMenu yields undefined here, for which React renders nothing.
  return variant.renderMainMenu?.(menuProps, runEvent, { onClosePreview });
}
