/*
 * Lays out the toolbar of the home page: history and saving for an open project, then the ways to
 * sign in. The parts for signing in are loaded as separate modules, and each appears only if the
 * platform or the user service it needs is there. Until they are loaded, the `Suspense` shows
 * nothing in their place.
 */
import { platformApi } from '@editor/platform/PlatformAuthContext';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { SaveButton } from '@editor/workbench/SaveButton';
import { useProjectFileState, useProjectFiles } from '@editor/workbench/useProjectFiles';
import { VersionHistoryButton } from '@editor/workbench/VersionHistoryButton';
import { loadLater } from '@foundation/loadLater';
import { hasService } from '@foundation/services/serviceUrls';
import { Records } from '@ui/errors/RecordBoundary';
import { ToolbarGroup } from '@ui/layout/Toolbar';
import { Suspense } from 'react';

/**
 * `loadLater` gets a function that picks the named export, as `import()` resolves to the whole
 * module.
 */
const WalletSignInButton = loadLater(
  async () => (await import('@editor/platform/signIn/WalletSignInButton')).WalletSignInButton,
);
const AccountTools = loadLater(async () => (await import('./AccountTools')).AccountTools);

/** The open project at the left, the user's account at the right. */
export function HomeToolbar({ hasProject }: { hasProject: boolean }) {
  const { canSave } = useProjectFileState();
  const { onSave } = useProjectFiles();
  // The left group stays even without a project, just empty. The right one is left out altogether
  // if there is neither a platform API nor a user service.
  return (
    <EditorToolbar>
      <ToolbarGroup firstChild>
        {hasProject && <VersionHistoryButton id="main-toolbar-history-button" />}
        {hasProject && (
          <SaveButton id="main-toolbar-save-button" onSave={() => void onSave()} canSave={canSave} />
        )}
      </ToolbarGroup>
      {(platformApi || hasService('user')) && (
        <ToolbarGroup lastChild>
          <Suspense>
            <Records>
              {platformApi && <WalletSignInButton compact />}
              {hasService('user') && <AccountTools />}
            </Records>
          </Suspense>
        </ToolbarGroup>
      )}
    </EditorToolbar>
  );
}
