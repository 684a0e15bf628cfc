/*
 * Decides between the class management and the offer of samples. Signed-out visitors get the
 * samples at once; for the others, LoadedContent deals with loading and errors of the account's
 * limits, whose classrooms capability then makes the choice.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { LoadedContent } from '@ui/status/LoadedContent';
import { useContext } from 'react';
import { TeachingResourcesSection } from './TeachingResourcesSection';
import { TeamSection } from './TeamSection';

/** Teachers have their classes here; everybody else can ask for samples of the teaching resources. */
export function TeachSection() {
  const user = useContext(AuthenticatedUserContext);
  const isLoggedIn = useAuthenticatedUser(({ session }) => session !== null);
  const limits = useAuthenticatedUser((state) => state.limits);
  const error = useAuthenticatedUser(({ loadErrors }) => loadErrors.limits);
  if (!isLoggedIn) return <TeachingResourcesSection />;
  // An account whose capabilities have no classrooms entry gets the samples, too. A retry
  // refreshes the limits alone.
  return (
    <LoadedContent
      value={limits}
      error={error}
      errorText={t("Can't load your account. Verify your internet connection or try again later.")}
      onRetry={() => void user.refresh('limits')}
    >
      {({ capabilities: { classrooms } }) =>
        classrooms?.showClassroomTab ? <TeamSection /> : <TeachingResourcesSection />
      }
    </LoadedContent>
  );
}
