import { i18n } from '@foundation/i18n';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { useShortcutMap } from '@foundation/preferences/useShortcutMap';
import { hasService } from '@foundation/services/serviceUrls';
import { useContext, useMemo } from 'react';
import type { BuildMainMenuProps } from '../BuildMainMenuProps';
import type { MainFrameProps } from '../MainFrameProps';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

/** What the main menu depends on, wherever it is shown. */
export function useMainMenuProps(isApplicationTopLevelMenu: boolean): BuildMainMenuProps {
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const shortcutMap = useShortcutMap();
  const { recentProjectFiles } = useContext(PreferencesContext).values;
  return useMemo(
    () => ({
      i18n,
      project,
      canSaveProjectAs: !!project,
      recentProjectFiles,
      shortcutMap,
      isApplicationTopLevelMenu,
      hideAskAi: !hasService('generation'),
    }),
    [project, shortcutMap, recentProjectFiles, isApplicationTopLevelMenu],
  );
}

/** Passes the menu to the app, where it has a native one. */
export function MainMenuHost({ variant }: { variant: MainFrameProps }) {
  const { mainMenuCallbacks } = useMainFrame();
  const previewLauncher = useMainFrameState((state) => state.previewLauncher);
  const menuProps = useMainMenuProps(true);
  const onClosePreview = useMemo(
    () => previewLauncher?.closePreview?.bind(previewLauncher) ?? null,
    [previewLauncher],
  );
  return variant.renderMainMenu?.(menuProps, mainMenuCallbacks, { onClosePreview });
}
