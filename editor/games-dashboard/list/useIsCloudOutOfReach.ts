import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { hasService } from '@foundation/services/serviceUrls';

/** Whether the user may have projects in the cloud that the editor doesn't know, because they couldn't be listed. */
export const useIsCloudOutOfReach = (): boolean =>
  useAuthenticatedUser(({ session, cloudProjects }) => !!session && !cloudProjects && hasService('project'));
