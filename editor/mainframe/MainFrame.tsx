/*
 * Builds the window in two layers. The outer one creates the frame, starts it up and wraps
 * everything in the providers; the inner one lays out the menus, drawers, panes, dialogs and hosts
 * that work with this frame. The variant's props pass through both, and reach the preview
 * launcher, the main menu and the popped out tabs directly. Parts that depend on a service or on
 * the user are mounted under a condition or inside a wrapper.
 */
import { EndsWithUser } from '@editor/account/EndsWithUser';
import { WindowCommandManagerProvider } from '@editor/commands/commandManagerProviders';
import { PurchaseClaimHost } from '@editor/profile/PurchaseClaimHost';
import { BundleLinkHost } from '@editor/stores/bundles/BundleLinkHost';
import { CreditsDialogs } from '@editor/stores/credits/CreditsDialogs';
import { hasService } from '@foundation/services/serviceUrls';
import { styled } from '@mui/material/styles';
import { memo } from 'react';
import { WhatsNewAutoDisplay } from './about/WhatsNewAutoDisplay';
import { AiChatsProvider } from './agents/AiChatsProvider';
import { BackgroundWork } from './background/BackgroundWork';
import { MainFrameCommands } from './commands/MainFrameCommands';
import { FrameDialogsHost } from './dialogs/FrameDialogsHost';
import { FrameNotices } from './dialogs/FrameNotices';
import { EditorGuideHost } from './EditorGuideHost';
import { InAppTutorialHost } from './InAppTutorialHost';
import type { MainFrameProps } from './MainFrameProps';
import { EditorTabsPane } from './panes/EditorTabsPane';
import { InstanceDragLayer } from './panes/InstanceDragLayer';
import { PanesContainer } from './panes/PanesContainer';
import { PopOutTabs } from './popOut/PopOutTabs';
import { EmbeddedGameFrameHost } from './previews/EmbeddedGameFrameHost';
import { GameplayTestsHost } from './previews/GameplayTestsHost';
import { PreviewLauncherHost } from './previews/PreviewLauncherHost';
import { useStartUp } from './project/useStartUp';
import { ProjectManagerDrawer } from './projectManager/ProjectManagerDrawer';
import { FrameProvider } from './providers/FrameProvider';
import { GamesWebsiteProvider } from './providers/GamesWebsiteProvider';
import { MainMenuHost } from './providers/MainMenuHost';
import { OpenGameLeaderboards } from './providers/OpenGameLeaderboards';
import { useFrame } from './providers/useFrame';
import { NpmScriptsHost } from './settingsFile/NpmScriptsHost';
import { VersionHistoryDrawer } from './versionHistory/VersionHistoryDrawer';

/**
 * In a desktop window without a native title bar, the draggable part moves the window and takes
 * the mouse events for that. Buttons inside it need the second class to receive clicks.
 */
const Root = styled('div')({
  position: 'relative',
  display: 'flex',
  flexDirection: 'column',
  height: '100%',
  overflow: 'hidden',
  '& .title-bar-draggable-part': { WebkitAppRegion: 'drag' },
  '& .title-bar-non-draggable-part': { WebkitAppRegion: 'no-drag' },
});

/** The editor window: the open project, and everything around its editors. */
export function MainFrame(variant: MainFrameProps) {
  // The frame is made here, above its provider, so this component has to hand it on and can't read
  // it from the context. The resource dialogs are rendered inside the frame's provider, but
  // outside the chat, leaderboard and website providers.
  const { frame, renderResourcesDialogs } = useFrame(variant);
  // Needs the frame from the line above, and runs as a hook of the outer component, so the
  // memoized content doesn't render again because of it.
  useStartUp(frame);
  return (
    <FrameProvider frame={frame} variant={variant}>
      <AiChatsProvider frame={frame}>
        <OpenGameLeaderboards>
          <GamesWebsiteProvider>
            <WindowContent {...variant} />
          </GamesWebsiteProvider>
        </OpenGameLeaderboards>
      </AiChatsProvider>
      {renderResourcesDialogs()}
    </FrameProvider>
  );
}

/** Memoized: doesn't re-render when only the services around the frame change, such as the extensions. */
const WindowContent = memo(function WindowContent(variant: MainFrameProps) {
  // The props are spread into this component, so the memo compares them one by one. A caller that
  // passes a new function or array at each render defeats it. Changes of a context still reach the
  // components below that read it.
  return (
    // Keyboard shortcuts, tutorials and tooltips look for this class.
    <Root className="main-frame">
      <MainFrameCommands />
      <PreviewLauncherHost variant={variant} />
      <MainMenuHost variant={variant} />
      <ProjectManagerDrawer />
      {hasService('project') && <VersionHistoryDrawer />}
      <EmbeddedGameFrameHost />
      <WindowCommandManagerProvider>
        <BackgroundWork />
        <PanesContainer renderPane={(place) => <EditorTabsPane {...place} />} />
      </WindowCommandManagerProvider>
      <PopOutTabs variant={variant} />
      <GameplayTestsHost />
      <FrameDialogsHost />
      <EndsWithUser>
        <PurchaseClaimHost />
        <CreditsDialogs />
        <BundleLinkHost />
      </EndsWithUser>
      <NpmScriptsHost />
      <FrameNotices />
      <WhatsNewAutoDisplay />
      <EditorGuideHost />
      <InAppTutorialHost />
      <InstanceDragLayer />
    </Root>
  );
});
