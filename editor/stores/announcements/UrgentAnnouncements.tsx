import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { loadLater } from '@foundation/loadLater';
import { hasService } from '@foundation/services/serviceUrls';
import { Suspense } from 'react';

const AnnouncementsFeed = loadLater(async () => (await import('./AnnouncementsFeed')).AnnouncementsFeed);

/** What every section of the home page starts with, when there is something that all users must know. */
export function UrgentAnnouncements() {
  const areHidden = useAuthenticatedUser(
    ({ limits }) => limits?.capabilities.classrooms?.hideAnnouncements ?? false,
  );
  if (areHidden || !hasService('release')) return null;
  return (
    <Suspense>
      <AnnouncementsFeed level="urgent" canClose hideLoader />
    </Suspense>
  );
}
