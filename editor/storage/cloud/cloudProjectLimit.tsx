/*
 * Tells whether a user has reached the maximum of cloud projects, and shows a warning about it.
 * Both read the limits of the signed-in user, but the message doesn't count projects: whoever
 * renders it has to check first.
 */
import { type AuthenticatedUserState, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';

/** False until it is known. A maximum of 0 is none. */
export function checkIfHasTooManyCloudProjects({ limits, cloudProjects }: AuthenticatedUserState): boolean {
  const maximumCount = limits?.capabilities.cloudProjects.maximumCount ?? 0;
  const count = cloudProjects?.filter(({ deletedAt }) => !deletedAt).length ?? 0;
  // Deleted projects don't count: with a maximum of 10, ten projects of which one is deleted give
  // 9, so another is allowed.
  return maximumCount > 0 && count >= maximumCount;
}

export function CloudProjectLimitMessage() {
  // Nothing is shown while the limits are unknown.
  const maximumCount = useAuthenticatedUser(({ limits }) => limits?.capabilities.cloudProjects.maximumCount);
  return (
    maximumCount !== undefined && (
      <NoticeMessage kind="warning">
        <Text noMargin>{t('Maximum of {maximumCount} cloud projects reached', { maximumCount })}</Text>
        <Text noMargin color="secondary">
          {t('To keep using Varnoth cloud, consider deleting old, unused projects.')}
        </Text>
      </NoticeMessage>
    )
  );
}
