// @vitest-environment happy-dom

import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { type Game, gameApi } from '@editor/services/game';
import { startTestServices } from '@editor/services/testing/startTestServices';
import type { UserAccount } from '@editor/services/user';
import { type ProjectFileState, ProjectFileStateContext } from '@editor/workbench/useProjectFiles';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { screen, waitFor, within } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { GameDashboard } from './GameDashboard';

const services = await startTestServices();

const doNothing = async () => {};
function Dashboard({ listedGame }: { listedGame: Game }) {
  const [game, setGame] = useState(listedGame);
  return (
    <GameDashboard
      game={game}
      project={null}
      currentView="details"
      setCurrentView={doNothing}
      initialWidgetToScrollTo={null}
      onBack={doNothing}
      onGameUpdated={setGame}
      onUnregisterGame={doNothing}
      onDeleteCloudProject={doNothing}
      disabled={false}
    />
  );
}

it('keeps what was changed elsewhere after the dashboard was loaded', async () => {
  const session = await signIn(services, people.ada);
  const profile = { id: people.ada.id, username: people.ada.username } as UserAccount;
  const authenticatedUser = makeUser({ session, profile });
  const stored = services.state.games.get('ada-game-1')!;
  stored.publicWebBuildId = null;
  const listedGame = await gameApi('GET /game/:id', { path: { id: stored.id }, session });
  const { user } = renderWidget(
    <AuthenticatedUserContext value={authenticatedUser}>
      <WorkbenchContext value={{ projectFiles: {} } as Workbench}>
        <ProjectFileStateContext value={{ storageProviders: [] } as unknown as ProjectFileState}>
          <Dashboard listedGame={listedGame} />
        </ProjectFileStateContext>
      </WorkbenchContext>
    </AuthenticatedUserContext>,
  );
  await screen.findByText('5 new feedbacks');
  const changes = { ownerIds: [people.ada.id, people.ben.id], publicWebBuildId: 'ada-build-1' };
  Object.assign(stored, changes);
  await user.click(screen.getByRole('button', { name: 'Edit details' }));
  const dialog = await screen.findByRole('dialog');
  await user.click(within(dialog).getByRole('button', { name: 'Save' }));
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(stored).toMatchObject(changes);
});
