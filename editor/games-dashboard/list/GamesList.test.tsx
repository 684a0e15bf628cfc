// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import type { Game } from '@editor/services/game';
import { type ProjectFileState, ProjectFileStateContext } from '@editor/workbench/useProjectFiles';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { ProductConfig } from '@foundation/ProductConfig';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import type { GameOperations } from '../useGameOperations';
import { GamesList } from './GamesList';

it('does not take deleted projects that could not be listed for none, and always leads back to the others', async () => {
  ProductConfig.servicesUrl = 'http://localhost';
  const session = { userId: 'ada' } as SignedInIdentity;
  // A null list together with an error is what a failed load leaves behind, as opposed to an empty
  // list, which means that there are no cloud projects.
  const loadErrors = { cloudProjects: new Error('Offline') };
  const onCloudProjectsChanged = vi.fn();
  const authenticatedUser = {
    ...makeUser({ session, cloudProjects: null, loadErrors }),
    onCloudProjectsChanged,
  };
  const game = { id: 'comet', gameName: 'Comet', savedStatus: 'saved' } as Game;
  // Takes the games as a parameter so that a second render can change them while the user and the
  // list's navigation state stay the same.
  const renderList = (games: Game[]) => (
    <AuthenticatedUserContext value={authenticatedUser}>
      <WorkbenchContext value={{ projectFiles: {} } as Workbench}>
        <ProjectFileStateContext value={{ storageProviders: [] } as unknown as ProjectFileState}>
          <GamesList
            project={null}
            games={games}
            isCutOff={false}
            onRefreshGames={async () => {}}
            operations={{} as GameOperations}
            disabled={false}
            onOpenGameManager={() => {}}
          />
        </ProjectFileStateContext>
      </WorkbenchContext>
    </AuthenticatedUserContext>
  );
  const { user, rerender } = renderWidget(renderList([game]));
  // The menu button is labelled with the current filter, so finding it by this name also shows
  // that the list starts with active projects.
  await user.click(screen.getByRole('button', { name: 'Active projects' }));
  await user.click(await screen.findByRole('menuitemradio', { name: 'Deleted' }));
  // The retry button belongs to the failure notice; if the list claimed to be empty instead, this
  // search would time out.
  await user.click(await screen.findByRole('button', { name: 'Retry' }));
  expect(onCloudProjectsChanged).toHaveBeenCalled();

  // The load now succeeds with nothing in it, so the notice has to switch to the plain empty text.
  // getByText throws when nothing matches and thus serves as the assertion.
  act(() => authenticatedUser.store.update({ cloudProjects: [], loadErrors: {} }));
  screen.getByText("You don't have any deleted projects.");
  // The only game was deleted in another window.
  rerender(renderList([]));
  // With no item of either kind left, the filter button must remain, or the user would be stuck in
  // the deleted view.
  screen.getByRole('button', { name: 'Deleted projects' });
});
