import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { RouterContext } from '@editor/workbench/RouterContext';
import { SaveButton } from '@editor/workbench/SaveButton';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { ToolbarGroup } from '@ui/layout/Toolbar';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useContext, useEffect, useState } from 'react';
import { getRequestedHomeTab, type HomeTab } from './homeTabs';
import { CreateGameSection } from './internal/CreateGameSection';
import { HomePageMenu } from './internal/HomePageMenu';

/** The first tab of the editor, which is always there. */
export function HomePage({ project }: EditorContainerProps) {
  const { canOpen, canSave } = useProjectFileState();
  const {
    onSave,
    onChooseProject,
    onOpenRecentFile,
    onOpenNewProjectSetupDialog,
    onSelectExampleShortHeader,
  } = useProjectFiles();
  const { onOpenPreferences, onOpenAbout } = useNavigation();
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  const { isMobile } = useWindowSize();
  const [activeTab, setActiveTab] = useState<HomeTab>('create');

  const followRoute = useStableCallback(() => {
    const requestedTab = getRequestedHomeTab(routeArguments);
    if (!requestedTab) return;
    setActiveTab(requestedTab);
    if ('new-project' in routeArguments) onOpenNewProjectSetupDialog();
    removeRouteArguments(['initial-dialog', 'new-project']);
  });
  useEffect(() => followRoute(), [routeArguments]);

  return (
    <div
      style={{
        display: 'flex',
        flexDirection: isMobile ? 'column-reverse' : 'row',
        flex: 1,
        minWidth: 0,
        minHeight: 0,
      }}
    >
      <EditorToolbar>
        <ToolbarGroup firstChild>
          {project && (
            <SaveButton id="main-toolbar-save-button" onSave={() => void onSave()} canSave={canSave} />
          )}
        </ToolbarGroup>
      </EditorToolbar>
      <HomePageMenu
        activeTab={activeTab}
        onSelectTab={setActiveTab}
        onOpenPreferences={onOpenPreferences}
        onOpenAbout={onOpenAbout}
      />
      <CreateGameSection
        canOpen={canOpen}
        onChooseProject={onChooseProject}
        onOpenProject={onOpenRecentFile}
        onOpenNewProjectSetupDialog={onOpenNewProjectSetupDialog}
        onSelectExampleShortHeader={onSelectExampleShortHeader}
      />
    </div>
  );
}
