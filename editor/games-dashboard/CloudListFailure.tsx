import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { i18n, msg } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { useContext } from 'react';

export const cloudListFailureText = msg(
  "We couldn't load your cloud projects. Verify your internet connection or try again later.",
);

/** In place of a list that would lack the projects of the cloud. */
export function CloudListFailure() {
  const { onCloudProjectsChanged } = useContext(AuthenticatedUserContext);
  return (
    <RetryPlaceholder onRetry={onCloudProjectsChanged}>
      <NoticeMessage kind="warning">{i18n._(cloudListFailureText)}</NoticeMessage>
    </RetryPlaceholder>
  );
}
