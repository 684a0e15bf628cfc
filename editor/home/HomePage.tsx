import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { EndsWithUser } from '@editor/account/EndsWithUser';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Suspense, useContext, useEffect, useState } from 'react';
import { HomePageMenu } from './HomePageMenu';
import { getHomeTabsToDisplay, getRequestedHomeTab, type HomeTab } from './homeTabs';
import { homePreferences } from './preferences';
import { HomeToolbar } from './toolbar/HomeToolbar';

/** The first tab of the editor, which is always there. */
export function HomePage({ project, isActive }: EditorContainerProps) {
  const { onOpenNewProjectSetupDialog } = useProjectFiles();
  const { onOpenPreferences, onOpenAbout } = useNavigation();
  const { routeArguments, removeRouteArguments } = useContext(RouterContext);
  const tabs = getHomeTabsToDisplay(useAuthenticatedUser(({ limits }) => limits));
  const isCreateFirst = usePreference(homePreferences.showCreateSectionByDefault);
  const [chosenTab, setChosenTab] = useState<HomeTab>(
    getRequestedHomeTab(routeArguments, tabs) ?? (isCreateFirst ? 'create' : 'learn'),
  );
  const { isMobile } = useWindowSize();

  // What leads to something inside of a section is left to the section.
  const followRoute = useStableCallback(() => {
    const requestedTab = getRequestedHomeTab(routeArguments, tabs);
    if (!requestedTab) return;
    setChosenTab(requestedTab);
    const asksForNewProject = requestedTab === 'create' && 'new-project' in routeArguments;
    if (asksForNewProject) onOpenNewProjectSetupDialog();
    removeRouteArguments(['initial-dialog', ...(asksForNewProject ? ['new-project'] : [])]);
  });
  useEffect(() => followRoute(), [routeArguments]);

  const shown = tabs.find(({ tab }) => tab === chosenTab) ?? tabs.find(({ tab }) => tab === 'create');
  if (!shown?.Section) return null;
  return (
    <EndsWithUser>
      <div
        style={{
          display: 'flex',
          flexDirection: isMobile ? 'column-reverse' : 'row',
          flex: 1,
          minWidth: 0,
          minHeight: 0,
        }}
      >
        <HomeToolbar hasProject={project !== null} />
        <HomePageMenu
          tabs={tabs}
          activeTab={shown.tab}
          onSelectTab={setChosenTab}
          onOpenPreferences={onOpenPreferences}
          onOpenAbout={onOpenAbout}
        />
        <div style={{ position: 'relative', display: 'flex', flex: 1, minWidth: 0, minHeight: 0 }}>
          <ErrorBoundary
            key={shown.tab}
            componentTitle={i18n._(shown.sectionTitle)}
            scope={`start-page-${shown.tab.replace('-view', '')}`}
          >
            <Suspense fallback={<LoadingPlaceholder />}>
              <shown.Section project={project} isActive={isActive} />
            </Suspense>
          </ErrorBoundary>
        </div>
      </div>
    </EndsWithUser>
  );
}
