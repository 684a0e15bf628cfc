// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import type { Limits } from '@editor/services/usage';
import { ProductConfig } from '@foundation/ProductConfig';
import { screen, waitFor, within } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';
import { signIn } from '../../../services/testing/signIn';
import { LeaderboardAdminForGame } from './LeaderboardAdmin';

let services: LocalServices;
beforeEach(async () => {
  services = await startServices();
  ProductConfig.servicesUrl = services.url;
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => services.close());

async function open() {
  const session = await signIn(services, people.ada);
  const limits = { capabilities: { leaderboards: { maximumCountPerGame: 3 } } } as Limits;
  const user = makeUser({ session, limits });
  const panel = renderWidget(
    <AuthenticatedUserContext value={user}>
      <LeaderboardAdminForGame gameId="ada-game-1" project={null} />
    </AuthenticatedUserContext>,
  );
  await screen.findByText('01:01');
  return panel.user;
}
const getBoards = () => [...services.state.leaderboards.values()].map(({ leaderboard }) => leaderboard);
const press = (name: string) => screen.getByRole('button', { name });

it('creates leaderboards up to the limit, and deletes one only after the word was typed', async () => {
  const user = await open();
  await user.click(press('Create a leaderboard'));
  await screen.findByText('No entries');
  expect(getBoards().at(-1)).toMatchObject({ name: 'New leaderboard', sort: 'ASC' });
  await user.click(press('Create a leaderboard'));
  await screen.findByText("You've reached your maximum of 3 leaderboards for your game");
  expect(getBoards()).toHaveLength(3);

  await user.click(press('Delete'));
  const question = within(await screen.findByRole('dialog'));
  const confirm = question.getByRole('button', { name: 'Delete Leaderboard' });
  expect(confirm).toHaveProperty('disabled', true);
  await user.type(question.getByRole('textbox'), 'delete');
  // Another screen goes to another leaderboard while the question is open.
  await user.selectOptions(screen.getByLabelText('Leaderboard name'), getBoards()[0]!.id);
  await user.click(confirm);
  await waitFor(() => expect(getBoards()).toHaveLength(2));
  expect(getBoards().map(({ name }) => name)).not.toContain('New leaderboard');
});

it('keeps typed settings when the service refuses them, and saves them afterwards', async () => {
  const user = await open();
  await user.click(screen.getAllByRole('button', { name: 'Edit' }).at(-1)!);
  const dialog = within(await screen.findByRole('dialog'));
  await user.selectOptions(dialog.getByLabelText('Score display'), 'custom');
  await user.type(dialog.getByLabelText('Suffix'), ' s');
  const count = dialog.getByLabelText('Number of entries to display');
  await user.clear(count);
  await user.click(dialog.getByRole('button', { name: 'Save' }));
  await dialog.findByText(/must be a whole value between 1 and 50/);
  await user.type(count, '70');
  services.failNext('play PATCH /game/:gameId/leaderboard/:id', new Refusal(500));
  await user.click(dialog.getByRole('button', { name: 'Save' }));
  await dialog.findByText('An error occurred when updating the leaderboard, please try again.');
  await user.click(dialog.getByRole('button', { name: 'Save' }));
  await screen.findByText('61 s');
  expect(getBoards()[0]!.customizationSettings).toMatchObject({
    defaultDisplayedEntriesNumber: 50,
    scoreFormatting: { type: 'custom', suffix: ' s' },
    theme: { backgroundColor: '#d0d1ff' },
  });
});

it('follows a reset until it has ended', async () => {
  const user = await open();
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  let isShown = false;
  Element.prototype.checkVisibility = () => isShown;
  await user.click(press('Reset leaderboard'));
  await user.click(
    within(await screen.findByRole('dialog')).getByRole('button', { name: 'Reset leaderboard' }),
  );
  await screen.findByText(/^Reset requested the/);
  await screen.findByText('No entries');
  services.calls.length = 0;
  vi.advanceTimersByTime(20_000);
  expect(services.calls).toEqual([]);
  isShown = true;
  await expect
    .poll(() => {
      vi.advanceTimersByTime(5000);
      return screen.queryByText(/^Reset requested the/);
    })
    .toBeNull();
  const { length } = services.calls;
  vi.advanceTimersByTime(20_000);
  expect(services.calls).toHaveLength(length);
  vi.useRealTimers();
});
