// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import {
  type ProjectFileState,
  ProjectFileStateContext,
  type ProjectFiles,
} from '@editor/workbench/useProjectFiles';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { CreateSection } from './CreateSection';

it('opens projects of this computer while the account cannot be reached', async () => {
  const session = { userId: 'ada' } as SignedInIdentity;
  const loadErrors = { profile: new Error('Offline') };
  const authenticatedUser = makeUser({ session, loginState: 'loggingIn', loadErrors });
  const onOpenRecentFile = vi.fn();
  const workbench = {
    projectFiles: { onOpenRecentFile } as Partial<ProjectFiles>,
    navigation: {},
  } as Workbench;
  const file = {
    storageProviderName: 'LocalFile',
    fileMetadata: { fileIdentifier: '/comet.json', name: 'Comet', gameId: 'comet' },
  };
  const { user } = renderWidget(
    <AuthenticatedUserContext value={authenticatedUser}>
      <WorkbenchContext value={workbench}>
        <ProjectFileStateContext value={{ storageProviders: [] } as unknown as ProjectFileState}>
          <CreateSection project={null} isActive />
        </ProjectFileStateContext>
      </WorkbenchContext>
    </AuthenticatedUserContext>,
    { preferences: { recentProjectFiles: [file] } },
  );
  await screen.findByText(/Can't load the games/);
  // It isn't known whether the game is registered already.
  expect(screen.getByRole('button', { name: 'Manage' })).toHaveProperty('disabled', true);
  await user.click(screen.getByRole('button', { name: 'Open' }));
  expect(onOpenRecentFile).toHaveBeenCalledWith(file);
});
