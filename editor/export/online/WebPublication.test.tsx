// @vitest-environment happy-dom
import type { GameAvailabilityError } from '@editor/games/useGameRegistration';
import type { Game } from '@editor/services/game';
import { fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import type { OnlineExportProps } from './useOnlineBuild';
import { WebPublication } from './WebPublication';

const order = vi.hoisted(() => vi.fn());
vi.mock('./useOnlineBuild', () => ({
  useOnlineBuild: () => ({ run: {}, build: null, order, isExporting: false, isBusy: false }),
}));

const hidden = { id: 'moon', publicWebBuildId: null } as Game;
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
  const choices = order.mock.calls.map(([, options]) => 'onBuilt' in options);
  expect(choices).toEqual(isPublished === null ? [] : [isPublished]);
});
