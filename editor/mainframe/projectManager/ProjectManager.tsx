/*
 * Shows the main menu above the tree of the open project, or a hint when there is none. The path
 * of the open submenu is kept here because it also decides whether the tree is hidden.
 */
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useState } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { ProjectManagerMainMenu } from './ProjectManagerMainMenu';
import { ProjectManagerTree } from './ProjectManagerTree';

/** The main menu, and everything that the open project has. */
export function ProjectManager() {
  const { frame } = useMainFrame();
  // Its ptr is the key of the tree, so another project starts with a fresh tree.
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const isOpen = useMainFrameState(({ isProjectManagerOpen }) => isProjectManagerOpen);
  const [menuPath, setMenuPath] = useState<number[]>([]);
  // Closing the drawer returns the menu to its top level. The length check is needed: setting a
  // new array on every render would never settle.
  if (!isOpen && menuPath.length > 0) setMenuPath([]);
  const isMenuOpen = menuPath.length > 0;
  return (
    <>
      <ProjectManagerMainMenu
        path={menuPath}
        onChangePath={setMenuPath}
        closeDrawer={() => frame.store.update({ isProjectManagerOpen: false })}
      />
      {project && <ProjectManagerTree key={project.ptr} project={project} isHidden={isMenuOpen} />}
      {!project && !isMenuOpen && (
        <CenteredEmptyMessage>{t('To begin, open or create a new project.')}</CenteredEmptyMessage>
      )}
    </>
  );
}
