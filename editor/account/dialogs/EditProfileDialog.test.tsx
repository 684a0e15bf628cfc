// @vitest-environment happy-dom
import type { Limits } from '@editor/services/usage';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test } from 'vitest';
import { AuthenticatedUserContext } from '../AuthenticatedUserContext';
import { makeUser } from '../testing/makeUser';
import { EditProfileDialog } from './EditProfileDialog';

test.each([
  { hideSocials: false, canSave: false },
  { hideSocials: true, canSave: true },
])(
  'a stored link that is not allowed prevents saving only where it is shown: %o',
  ({ hideSocials, canSave }) => {
    const limits = { capabilities: { classrooms: { hideSocials } } } as Limits;
    const profile = {
      id: 'dan',
      email: 'dan@example.org',
      username: 'Dan',
      createdAt: 0,
      isCreator: true,
      getGameStatsEmail: false,
      getNewsletterEmail: false,
      donateLink: 'http://dan.example',
    };
    renderWidget(
      <AuthenticatedUserContext value={makeUser({ limits })}>
        <EditProfileDialog
          profile={profile}
          onClose={() => {}}
          onEdit={async () => {}}
          onUpdateFollow={async () => ({ code: 'github-star/badge-given' })}
          onDelete={async () => {}}
          actionInProgress={false}
          error={null}
          onForgetError={() => {}}
        />
      </AuthenticatedUserContext>,
    );
    const save = screen.getByRole<HTMLButtonElement>('button', { name: 'Save' });
    expect(save.disabled).toBe(!canSave);
  },
);
