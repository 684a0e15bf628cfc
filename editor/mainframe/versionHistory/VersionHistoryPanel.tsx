/*
 * Shows the history of the open project, or a notice when it has no cloud project id. The panel
 * makes the VersionHistory and decides when to load its newest page; VersionsList subscribes to
 * its store and shows a placeholder, a retry or the versions by day. Older pages are loaded on
 * demand with the button at the end.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { getCloudProjectIdFromFileMetadata } from '@editor/storage/cloud/getCloudProjectFile';
import { i18n, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Column } from '@ui/layout/Column';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useMemo, useState } from 'react';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { DayVersionsGroup } from './DayVersionsGroup';
import { groupByDay, VersionHistory } from './VersionHistory';

/** What the drawer shows. */
export function VersionHistoryPanel() {
  const { frame } = useMainFrame();
  const user = useContext(AuthenticatedUserContext);
  const fileMetadata = useMainFrameState(({ currentFileMetadata }) => currentFileMetadata);
  const { internalName } = frame.getServices().variant.getStorageProvider();
  const projectId = getCloudProjectIdFromFileMetadata(internalName, fileMetadata);
  // The memo keeps the loaded pages from one render to the next. Another user or project gets a
  // new, empty history, so versions of two projects can't mix in one list.
  const history = useMemo(() => projectId && new VersionHistory(user, projectId), [user, projectId]);
  // Each save has a new one.
  const version = fileMetadata?.version;
  // The effect doesn't read version, but needs it as a dependency: a save changes it, and the
  // first page is loaded again to bring the new entry in.
  useEffect(() => {
    if (history) void history.loadLatest();
  }, [history, version]);

  return history ? (
    <VersionsList history={history} />
  ) : (
    <Column>
      <NoticeMessage kind="info">
        {t('The version history is available for cloud projects only.')}
      </NoticeMessage>
    </Column>
  );
}

function VersionsList({ history }: { history: VersionHistory }) {
  const { versions, nextPage, error } = useStoreValue(history.store, (state) => state);
  const [isLoadingOlder, setIsLoadingOlder] = useState(false);
  // A failed request is turned into a message in the store and doesn't reject, so the button is
  // enabled again in that case too.
  const showOlder = async () => {
    setIsLoadingOlder(true);
    await history.loadOlder();
    setIsLoadingOlder(false);
  };
  // Must come before the placeholder, which would otherwise stay after a failed first load. Once
  // versions are listed, an error no longer replaces them and is shown below them instead.
  if (!versions && error)
    return <RetryPlaceholder onRetry={() => void history.loadLatest()}>{i18n._(error)}</RetryPlaceholder>;
  if (!versions) return <LoadingPlaceholder />;
  // The list is sorted newest first. For an empty one, this is undefined.
  const latestId = versions[0]?.id;
  return (
    <ColumnStack>
      {groupByDay(versions).map((group, index) => (
        <DayVersionsGroup
          key={group.day}
          {...group}
          history={history}
          latestId={latestId}
          isInitiallyOpen={index === 0}
        />
      ))}
      {error && <NoticeMessage kind="error">{i18n._(error)}</NoticeMessage>}
      {nextPage ? (
        <FlatButton
          primary
          fullWidth
          disabled={isLoadingOlder}
          label={isLoadingOlder ? t('Loading...') : t('Show older')}
          onClick={() => showOlder()}
        />
      ) : (
        <Text align="center" color="secondary">
          {t('This is the end of the version history.')}
        </Text>
      )}
    </ColumnStack>
  );
}
