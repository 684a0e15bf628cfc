// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import type { GameAvailabilityError } from '@editor/games/useGameRegistration';
import type { Build } from '@editor/services/build';
import type { Game } from '@editor/services/game';
import { fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import type { OnlineExportProps } from './useOnlineBuild';
import { WebPublication } from './WebPublication';

/**
 * Mock factories are lifted above the imports, so a function they refer to has to be created by
 * vi.hoisted to exist in time.
 */
const order = vi.hoisted(() => vi.fn());
vi.mock('./useOnlineBuild', () => ({
  useOnlineBuild: () => ({ run: {}, build: null, order, isExporting: false, isBusy: false }),
}));

const publishBuild = vi.hoisted(() => vi.fn());
vi.mock('./publishBuild', () => ({ publishBuild }));

/**
 * A known game without a public build.
 */
const hidden = { id: 'moon', publicWebBuildId: null } as Game;
// The last column is null if the click must order nothing. Otherwise it tells whether the order
// carries onBuilt, the callback through which a finished build gets published.
it.each<[string, Game | null, GameAvailabilityError | null, boolean | null]>([
  ['nothing is known yet', null, null, null],
  ['its state could not be loaded', null, 'unexpected', false],
  ['somebody else owns it', null, 'not-owned', false],
  ['it was taken off the website', hidden, null, false],
  ['it is new', null, 'not-found', true],
])('publishes a game only if that is certainly wanted: %s', (_, game, gameAvailabilityError, isPublished) => {
  order.mockReset();
  const registration = { game, gameAvailabilityError, isLoading: !game && !gameAvailabilityError };
  const props = { registration, gameBuilds: null } as unknown as OnlineExportProps;
  renderWidget(<WebPublication {...props} projectKey="moon.json" onOpenGameDashboard={() => {}} />);
  fireEvent.click(screen.getByRole('button'));
  // None of these cases waits for the publication question, as there is no game or the page isn't
  // updated, so the order has been made by the time the click returns.
  const choices = order.mock.calls.map(([, options]) => 'onBuilt' in options);
  expect(choices).toEqual(isPublished === null ? [] : [isPublished]);
});

it.each([
  ['in their order', ['first', 'second'], ['first', 'second'], false],
  ['the later one first', ['second', 'first'], ['second'], false],
  [
    'the later one first, which fails after the other has ended',
    ['second', 'first'],
    ['second', 'first'],
    true,
  ],
])('leaves the later of two builds on the page when they end %s', async (gameId, ended, published, fails) => {
  order.mockReset();
  publishBuild.mockReset();
  let fail = (_error: Error) => {};
  // Leaves the first publication pending, so that the other build ends while this one's outcome is
  // still open.
  if (fails) publishBuild.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  // The dates of published builds are kept per game in the module and outlive a test, so each row
  // needs a game id of its own.
  const game = { ...hidden, id: gameId };
  const registration = { game, setGame() {} };
  const props = { registration, gameBuilds: [] } as unknown as OnlineExportProps;
  const onBuilt: ((build: Partial<Build>) => void)[] = [];
  // Each build is ordered by a separate mount that is gone before any build ends. What keeps the
  // two in order therefore can't be component state.
  for (const ordersCount of [1, 2]) {
    const { unmount } = renderWidget(
      <AuthenticatedUserContext value={makeUser({ session: { userId: 'ben' } as SignedInIdentity })}>
        <WebPublication {...props} projectKey="moon.json" onOpenGameDashboard={() => {}} />
      </AuthenticatedUserContext>,
    );
    fireEvent.click(screen.getByRole('button'));
    // An existing game is asked about before its build is ordered, so the order comes some time
    // after the click.
    await expect.poll(() => order.mock.calls).toHaveLength(ordersCount);
    onBuilt.push(order.mock.lastCall![1].onBuilt);
    unmount();
  }
  for (const id of ended) {
    const index = ['first', 'second'].indexOf(id);
    // The dates follow the order of launching, 1 and 2, whichever build ends first.
    onBuilt[index]!({ id, gameId, status: 'complete', createdAt: index + 1 });
    // Lets the promises of this build run as far as they can before the next one ends.
    await new Promise((resolve) => setTimeout(resolve));
  }
  // In the rows without a pending publication this calls the empty function from above.
  fail(new Error('The service is down.'));
  await expect.poll(() => publishBuild.mock.calls.map(([, , id]) => id)).toEqual(published);
});
