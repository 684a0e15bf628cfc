/*
 * Puts the project manager in a drawer on the left, under a bar with the project's name. Whether
 * it is open is a flag in the frame's store, so other parts of the editor can open or close it.
 * The content is loaded separately and appears once it has arrived; until then, only the bar
 * shows.
 */
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import Drawer from '@mui/material/Drawer';
import { getAvoidSoftKeyboardStyle, useSoftKeyboardOffset } from '@ui/keyboard/softKeyboard';
import { DrawerTopBar } from '@ui/layout/DrawerTopBar';
import { Suspense } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { ProjectManagerIcon } from '../tabStrip/TabsTitlebar';

const ProjectManager = loadLater(async () => (await import('./ProjectManager')).ProjectManager, {
  isNeededSoon: true,
});

/**
 * In pixels, and an upper limit: on a window 280 wide, the maxWidth of 100% makes the drawer 280
 * wide.
 */
const width = 320;

/** The project manager comes in from the left, over the editors. */
export function ProjectManagerDrawer() {
  const { frame } = useMainFrame();
  const isOpen = useMainFrameState(({ isProjectManagerOpen }) => isProjectManagerOpen);
  // Read again after every change: a new name comes with one.
  const title = useMainFrameState(({ currentProject }) => currentProject?.getName() ?? null);
  // Feeds the paper's style, so that an on-screen keyboard doesn't cover what is being typed in.
  const softKeyboardOffset = useSoftKeyboardOffset();
  // Shared by the drawer and its top bar. It only clears the flag: the drawer closes when the
  // store reports the change.
  const close = () => frame.store.update({ isProjectManagerOpen: false });
  return (
    <Drawer
      open={isOpen}
      onClose={close}
      data-open={isOpen ? 'true' : undefined}
      // With a project, it offers commands and remembers which folders are open.
      ModalProps={{ keepMounted: title !== null }}
      slotProps={{
        paper: {
          'aria-label': t('Project manager'),
          className: 'safe-area-aware-left-container',
          style: {
            width,
            maxWidth: '100%',
            overflowX: 'hidden',
            ...getAvoidSoftKeyboardStyle(softKeyboardOffset),
          },
        },
      }}
    >
      <DrawerTopBar
        id="project-manager-drawer"
        title={title ?? t('Menu')}
        icon={<ProjectManagerIcon />}
        onClose={close}
        drawerAnchor="left"
      />
      <Suspense>
        <ProjectManager />
      </Suspense>
    </Drawer>
  );
}
