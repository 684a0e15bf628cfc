// @vitest-environment happy-dom
import { type AuthenticatedUser, AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import { GamesList } from '@editor/games-dashboard/list/GamesList';
import type { GameOperations } from '@editor/games-dashboard/useGameOperations';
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

/**
 * Renders the section inside the three contexts it needs, with no open project and as the chosen
 * tab. The contexts hold only the fields that a test needs, hence the casts, and `preferences`
 * defaults to an empty set so that a test passes recent files only when it wants them.
 */
const show = (authenticatedUser: AuthenticatedUser, workbench: Workbench, preferences = {}) =>
  renderWidget(
    <AuthenticatedUserContext value={authenticatedUser}>
      <WorkbenchContext value={workbench}>
        <ProjectFileStateContext value={{ storageProviders: [] } as unknown as ProjectFileState}>
          <CreateSection project={null} isActive />
        </ProjectFileStateContext>
      </WorkbenchContext>
    </AuthenticatedUserContext>,
    { preferences },
  );

it('loads what others have shared since, each time that it is chosen', () => {
  const refresh = vi.fn(async () => {});
  show({ ...makeUser({ loginState: 'loggingIn' }), refresh }, {
    projectFiles: {},
    navigation: {},
  } as Workbench);
  // Comparing the whole list of calls proves both the argument and that the first render asks
  // exactly once, even though the login hasn't finished.
  expect(refresh.mock.calls).toEqual([['cloudProjects']]);
});

it('lets a user who has no game yet look for one that was shared', async () => {
  // An empty array stands for games that were loaded and turned out to be none, unlike null, so
  // the button must be there without any game in the list.
  const onRefreshGames = vi.fn(async () => {});
  const { user } = renderWidget(
    <WorkbenchContext value={{ projectFiles: {} } as Workbench}>
      <ProjectFileStateContext
        value={{ storageProviders: [], storageProvider: {} } as unknown as ProjectFileState}
      >
        <GamesList
          project={null}
          games={[]}
          isCutOff={false}
          onRefreshGames={onRefreshGames}
          operations={{} as GameOperations}
          disabled={false}
          onOpenGameManager={() => {}}
        />
      </ProjectFileStateContext>
    </WorkbenchContext>,
  );
  await user.click(screen.getByRole('button', { name: 'Refresh games' }));
  expect(onRefreshGames).toHaveBeenCalledOnce();
});

it('opens projects of this computer while the account cannot be reached', async () => {
  const session = { userId: 'ada' } as SignedInIdentity;
  const loadErrors = { profile: new Error('Offline') };
  // There is a session, but the login is unfinished and the profile failed. With no games loaded,
  // that error is what makes the section show its notice.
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
  const { user } = show(authenticatedUser, workbench, { recentProjectFiles: [file] });
  await screen.findByText(/Can't load the games/);
  // It isn't known whether the game is registered already.
  expect(screen.getByRole('button', { name: 'Manage' })).toHaveProperty('disabled', true);
  // The recent file is held in the preferences, so opening it must work without the games of the
  // account. The callback has to get the very entry that was stored.
  await user.click(screen.getByRole('button', { name: 'Open' }));
  expect(onOpenRecentFile).toHaveBeenCalledWith(file);
});
