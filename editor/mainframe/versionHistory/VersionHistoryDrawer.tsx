/*
 * Shows the version history in a drawer on the left. Whether it is open is a flag in the main
 * frame's state, so other code, such as the menu of a version, can close it by updating the flag.
 */
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import Drawer from '@mui/material/Drawer';
import { HistoryIcon } from '@ui/icons/icons';
import { DrawerTopBar } from '@ui/layout/DrawerTopBar';
import { Suspense } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';

/**
 * The dynamic import keeps the panel and what it needs out of the main bundle. Until it has
 * arrived, the Suspense without a fallback leaves the space below the top bar empty.
 */
const VersionHistoryPanel = loadLater(
  async () => (await import('./VersionHistoryPanel')).VersionHistoryPanel,
);

/** The saves of the open project come in from the left, over the editors. */
export function VersionHistoryDrawer() {
  const { frame } = useMainFrame();
  const isOpen = useMainFrameState(({ isVersionHistoryOpen }) => isVersionHistoryOpen);
  const close = () => frame.store.update({ isVersionHistoryOpen: false });
  return (
    <Drawer
      open={isOpen}
      onClose={close}
      slotProps={{
        paper: {
          'aria-label': t('File history'),
          className: 'safe-area-aware-left-container',
          style: { width: 320, maxWidth: '100%', overflowX: 'hidden' },
        },
      }}
    >
      <DrawerTopBar
        id="version-history-drawer"
        title={t('File history')}
        icon={<HistoryIcon />}
        onClose={close}
        drawerAnchor="left"
      />
      <Suspense>
        <VersionHistoryPanel />
      </Suspense>
    </Drawer>
  );
}
