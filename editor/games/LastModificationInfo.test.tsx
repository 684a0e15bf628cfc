// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import type { UserAccount } from '@editor/services/user';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import { LastModificationInfo } from './LastModificationInfo';

// The last value is the number of pictures expected. Without info the save counts as the user's
// own, while Cleo's info has no icon, and the user's must not stand in for it.
it.each([
  ['the user', undefined, 1],
  ['somebody without a picture', { lastModifiedByUsername: 'Cleo', lastModifiedAt: 1 }, 0],
])("shows the user's own picture only where it was them who saved: %s", (_, lastModifiedInfo, pictures) => {
  const profile = { id: 'dan', email: 'dan@example.org', username: 'Dan' } as UserAccount;
  // No avatar appears for a file that isn't in the cloud, and nothing at all without a date, so
  // both are set here.
  const file = {
    storageProviderName: 'Cloud',
    fileMetadata: { fileIdentifier: 'maze', lastModifiedDate: 1 },
  };
  const { container } = renderWidget(
    <AuthenticatedUserContext value={makeUser({ profile })}>
      <LastModificationInfo file={file} lastModifiedInfo={lastModifiedInfo} currentFileMetadata={null} />
    </AuthenticatedUserContext>,
  );
  expect(container.querySelectorAll('img')).toHaveLength(pictures);
});
