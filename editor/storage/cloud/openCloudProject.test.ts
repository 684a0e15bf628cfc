import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { Session } from '@editor/services/makeServiceClient';
import { projectApi } from '@editor/services/project';
import { WebApiError } from '@foundation/services/WebApiError';
import { expect, it, vi } from 'vitest';
import { getCloudProjectZip } from './cloudFiles';
import { isCloudProjectVersionSane, openCloudProject } from './openCloudProject';

vi.mock('@editor/services/project');
vi.mock('./cloudFiles');

it('tells a save that is missing, for which an older one is looked for, from a lost connection', async () => {
  const session = { userId: 'ada' } as Session;
  const user = { store: { waitFor: async () => {}, getState: () => ({ session }) } };
  vi.mocked(projectApi).mockResolvedValue({ id: 'moon', currentVersion: 'latest' } as never);
  const open = () => openCloudProject(user as unknown as AuthenticatedUser, { fileIdentifier: 'moon' });

  vi.mocked(getCloudProjectZip).mockRejectedValue(new WebApiError('The host', 404, null, null));
  await expect(open()).rejects.toMatchObject({ name: 'CloudProjectReadingError' });
  expect(await isCloudProjectVersionSane(session, 'moon', 'older')).toBe(false);

  vi.mocked(getCloudProjectZip).mockRejectedValue(new TypeError('Failed to fetch'));
  await expect(open()).rejects.toThrow('Failed to fetch');
  await expect(isCloudProjectVersionSane(session, 'moon', 'older')).rejects.toThrow('Failed to fetch');
});
