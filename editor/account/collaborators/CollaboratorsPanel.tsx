import type { Session } from '@editor/services/makeServiceClient';
import { type ProjectUserAcl, projectApi } from '@editor/services/project';
import type { UserPublicProfile } from '@editor/services/user';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { extractWebApiError } from '@foundation/services/WebApiError';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { AddIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Row } from '@ui/layout/Row';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { RetryPlaceholder } from '@ui/status/RetryPlaceholder';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { getUserPublicProfilesByIds } from '../users/publicProfiles';
import { AddCollaboratorDialog } from './AddCollaboratorDialog';
import { CollaboratorRow } from './CollaboratorRow';

type LoadingError = 'project-not-found' | 'project-not-owned' | 'unexpected';

const loadingErrors: Record<number, LoadingError> = { 404: 'project-not-found', 403: 'project-not-owned' };

interface Collaborators {
  /** Null until they have loaded. */
  acls: ProjectUserAcl[] | null;
  profiles: Record<string, UserPublicProfile>;
  error: LoadingError | null;
}

async function loadCollaborators(session: Session, projectId: string): Promise<Collaborators> {
  try {
    const all = await projectApi('GET /project-user-acl', { query: { projectId }, session });
    const acls = all.filter(({ feature }) => feature === 'collaboration');
    const profiles = await getUserPublicProfilesByIds(acls.map(({ userId }) => userId)).catch((error) => {
      console.error('Unable to fetch the collaborator profiles:', error);
      return {};
    });
    return { acls, profiles, error: null };
  } catch (error) {
    console.error('Unable to fetch the project user acls:', error);
    const { status = 0 } = extractWebApiError(error) ?? {};
    return { acls: null, profiles: {}, error: loadingErrors[status] ?? 'unexpected' };
  }
}

interface CollaboratorsPanelProps {
  /** Null for a project that isn't in the cloud. */
  cloudProjectId: string | null;
}

/** Who works on a cloud project. Its owner adds and removes them. */
export function CollaboratorsPanel({ cloudProjectId }: CollaboratorsPanelProps) {
  const { session, profile, limits } = useAuthenticatedUser((user) => user);
  const isOnline = useOnlineStatus();
  const { showAlert, showDeleteConfirmation } = useAlertDialogs();
  const [collaborators, setCollaborators] = useState<Collaborators | null>(null);
  const [isAdding, setIsAdding] = useState(false);
  const [isBusy, setIsBusy] = useState(false);

  const key = session && `${session.userId} ${cloudProjectId}`;
  const latestKey = useLatestRef(key);

  const load = useStableCallback(async () => {
    if (!session || !cloudProjectId) return;
    setIsBusy(true);
    const loaded = await loadCollaborators(session, cloudProjectId);
    // Nobody else may see them.
    if (latestKey.current !== key) return;
    setCollaborators(loaded);
    setIsBusy(false);
  });
  useEffect(() => {
    setCollaborators(null);
    if (session && cloudProjectId) void load();
  }, [session, cloudProjectId, load]);

  if (!session || !profile || !limits || !isOnline)
    return (
      <NoticeMessage kind="warning">{t('You must be logged in to invite collaborators.')}</NoticeMessage>
    );

  const { acls = null, profiles = {}, error = null } = collaborators ?? {};
  const loadingError = cloudProjectId ? error : 'project-not-found';

  const remove = async ({ projectId, feature, userId, email }: ProjectUserAcl) => {
    const username = profiles[userId]?.username;
    const isConfirmed = await showDeleteConfirmation({
      title: msg('Remove collaborator'),
      message: msg('You are about to remove {0}{1} from the list of collaborators. Are you sure?', {
        0: escapeMarkdown(email),
        1: username ? ` (${escapeMarkdown(username)})` : '',
      }),
      confirmButtonLabel: msg('Remove'),
    });
    if (!isConfirmed) return;
    setIsBusy(true);
    try {
      const query = { projectId, feature, targetUserId: userId };
      await projectApi('DELETE /project-user-acl', { query, session });
    } catch (error) {
      console.error('Unable to remove collaborator:', error);
      await showAlert(
        failureAlert(
          msg('Unable to remove collaborator'),
          error,
          msg('An error happened while removing the collaborator.'),
        ),
      );
    }
    await load();
  };

  const renderCollaborators = () => {
    if (loadingError === 'unexpected')
      return (
        <RetryPlaceholder onRetry={() => void load()}>
          {t('Error while loading the collaborators. Verify your internet connection or try again later.')}
        </RetryPlaceholder>
      );
    if (loadingError)
      return (
        <NoticeMessage kind="info">
          {loadingError === 'project-not-found'
            ? t('You need to first save your project to the cloud to invite collaborators.')
            : t('You are not owner of this project, so you cannot invite collaborators.')}
        </NoticeMessage>
      );
    if (!acls) return <LoadingPlaceholder />;
    return acls.map((acl) => (
      <CollaboratorRow
        key={acl.userId}
        username={profiles[acl.userId]?.username}
        email={acl.email}
        level={acl.level}
        disabled={isBusy}
        onDelete={() => void remove(acl)}
      />
    ));
  };

  const { maximumGuestCollaboratorsPerProject: most } = limits.capabilities.cloudProjects;
  return (
    <ColumnStack noMargin>
      <CollaboratorRow
        username={profile.username}
        fullName={profile.fullName}
        email={profile.email}
        level={acls ? 'owner' : undefined}
      />
      <Text noMargin size="sub-title">
        {t('Collaborators')}
      </Text>
      {renderCollaborators()}
      <Row noMargin justifyContent="flex-end">
        <RaisedButton
          primary
          id="add-collaborator-button"
          icon={<AddIcon />}
          label={t('Add collaborator')}
          disabled={most === 0 || !!loadingError || !acls || isBusy}
          onClick={() => setIsAdding(true)}
        />
      </Row>
      {isAdding && cloudProjectId && (
        <AddCollaboratorDialog
          session={session}
          cloudProjectId={cloudProjectId}
          onTried={() => void load()}
          onClose={() => setIsAdding(false)}
        />
      )}
    </ColumnStack>
  );
}
