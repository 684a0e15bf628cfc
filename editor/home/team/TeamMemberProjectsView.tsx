/*
 * Loads the cloud projects of one team member and lists them in rows that open a project. The load
 * runs on mount, from the refresh button and from the retry of LoadedContent, and these share the
 * same three states: the list, the error and the loading flag. Each project is turned into a file
 * with the member as its owner before its row is drawn. Going back is left to the parent through
 * onClickBack.
 */
import { getGravatarUrl } from '@editor/account/collaborators/getGravatarUrl';
import { ProjectFileRow, ProjectFilesHeader } from '@editor/games-dashboard/files/ProjectFileRow';
import type { CloudProject } from '@editor/services/project';
import type { TeamMember } from '@editor/services/teams';
import { getCloudProjectFile } from '@editor/storage/cloud/getCloudProjectFile';
import { useProjectFiles } from '@editor/workbench/useProjectFiles';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { ReloadIcon } from '@ui/icons/icons';
import { LongList } from '@ui/layout/LongList';
import { SectionContainer, SectionRow } from '@ui/layout/SectionContainer';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { LoadedContent } from '@ui/status/LoadedContent';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useEffect, useState } from 'react';
import { useManagedTeam } from './ManagedTeam';
import { getMemberName } from './teamMembers';

/** The projects that a student keeps in the cloud, which the teacher can open. */
export function TeamMemberProjectsView({
  member,
  onClickBack,
}: {
  member: TeamMember;
  onClickBack: () => void;
}) {
  const { isMobile } = useWindowSize();
  const { listOtherUserCloudProjects } = useManagedTeam();
  // Null means that no load has succeeded yet, while an empty array is the result of one that
  // found nothing to show. A failed reload doesn't touch it, so the earlier list stays here beside
  // the error.
  const [projects, setProjects] = useState<CloudProject[] | null>(null);
  const [error, setError] = useState<unknown>(null);
  const [isLoading, setIsLoading] = useState(false);

  const load = useStableCallback(async () => {
    setIsLoading(true);
    // Drops the previous failure first, so an old error isn't passed on together with a new
    // result.
    setError(null);
    try {
      const all = await listOtherUserCloudProjects(member);
      // Projects with a deletion time are left out. With three projects of which one has deletedAt
      // set, two are kept.
      setProjects(all.filter(({ deletedAt }) => !deletedAt));
    } catch (failure) {
      console.error("An error occurred while loading a student's projects:", failure);
      setError(failure);
    }
    // Runs after success and failure alike, because the catch above doesn't rethrow. Without it
    // the refresh button would stay disabled.
    setIsLoading(false);
  });
  // Here load has to keep its identity between renders: it sets state on each run, so a new
  // function per render would start this effect again and again.
  useEffect(() => void load(), [load]);

  return (
    <SectionContainer
      title={t("{0}'s projects", { 0: getMemberName(member) })}
      titleAdornment={
        <FlatButton
          primary
          leftIcon={<ReloadIcon fontSize="small" />}
          label={isMobile ? t('Refresh') : t('Refresh dashboard')}
          disabled={isLoading}
          onClick={() => load()}
        />
      }
      backAction={onClickBack}
    >
      <SectionRow>
        <LoadedContent
          value={projects}
          error={error}
          errorText={t("Can't load the projects. Verify your internet connection or try again later.")}
          onRetry={() => void load()}
          empty={
            <>
              <EmptyMessage>{t('This user does not have projects yet.')}</EmptyMessage>
              <NoticeMessage kind="info">
                {t(
                  'Only cloud projects can be displayed here. If the user has created local projects, they need to be saved as cloud projects to be visible.',
                )}
              </NoticeMessage>
            </>
          }
        >
          {(list) => (
            <>
              <ProjectFilesHeader />
              <LongList
                items={list}
                rowHeight={50}
                renderRow={(project) => <ProjectRow key={project.id} project={project} owner={member} />}
              />
            </>
          )}
        </LoadedContent>
      </SectionRow>
    </SectionContainer>
  );
}

function ProjectRow({ project, owner }: { project: CloudProject; owner: TeamMember }) {
  const { onOpenRecentFile } = useProjectFiles();
  const { fileMetadata, storageProviderName } = getCloudProjectFile(project);
  // A copy that adds the member's id as ownerId, since the project belongs to the student and not
  // to the teacher who is looking at it. The row and its Open menu entry get this same object, so
  // both ways of opening carry the owner.
  const file = { storageProviderName, fileMetadata: { ...fileMetadata, ownerId: owner.id } };
  return (
    <ProjectFileRow
      file={file}
      lastModifiedInfo={{
        lastModifiedByUsername: getMemberName(owner),
        lastModifiedByIconUrl: getGravatarUrl(owner.email),
        lastModifiedAt: Date.parse(project.lastModifiedAt),
        lastKnownVersionId: project.currentVersion,
      }}
      onOpenProject={onOpenRecentFile}
      buildMenuTemplate={() => [{ label: t('Open'), click: () => onOpenRecentFile(file) }]}
    />
  );
}
