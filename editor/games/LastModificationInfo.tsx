/*
 * Draws one line about a project's file: avatars for who has it open or saved it last, and a date,
 * or "Modifying" for the open project. It combines the file's metadata with the optional info on
 * the last save, which takes precedence where both have an answer. The signed-in user's profile
 * fills in when there is no such info.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getGravatarUrl } from '@editor/account/collaborators/getGravatarUrl';
import { UserAvatar } from '@editor/account/UserAvatar';
import type { FileMetadata, FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n, t } from '@foundation/i18n';
import { getRelativeOrAbsoluteDisplayDate } from '@foundation/text/getRelativeOrAbsoluteDisplayDate';
import Tooltip from '@mui/material/Tooltip';
import { DotBadge } from '@ui/status/DotBadge';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import type { LastModifiedInfo } from './projectFiles';

/** A day, for things that change often. The tooltip has the time. */
export const ShortDate = ({ dateAsNumber }: { dateAsNumber: number }) => (
  <Tooltip
    placement="right"
    title={new Date(dateAsNumber).toLocaleString(i18n.locale, { dateStyle: 'short', timeStyle: 'short' })}
  >
    <span>
      {getRelativeOrAbsoluteDisplayDate({
        i18n,
        dateAsNumber,
        sameDayFormat: 'todayAndHour',
        dayBeforeFormat: 'yesterdayAndHour',
        relativeLimit: 'currentWeek',
        sameWeekFormat: 'thisWeek',
      })}
    </span>
  </Tooltip>
);

interface AvatarWithStatusProps {
  name: string;
  iconUrl?: string;
  /**
   * Null hides the dot.
   */
  status: 'success' | 'error' | null;
}

/**
 * An empty name gives no tooltip and so no label. The span then doesn't claim to be an image
 * either.
 */
const AvatarWithStatus = ({ name, iconUrl, status }: AvatarWithStatusProps) => (
  <Tooltip title={name}>
    <span role={name ? 'img' : undefined} style={{ display: 'inline-flex' }}>
      <DotBadge overlap="circle" invisible={!status} color={status ?? 'neutral'}>
        <UserAvatar iconUrl={iconUrl} />
      </DotBadge>
    </span>
  </Tooltip>
);

interface LastModificationInfoProps {
  file: FileMetadataAndStorageProviderName;
  lastModifiedInfo?: LastModifiedInfo;
  /** The file of the open project. */
  currentFileMetadata: FileMetadata | null;
  prefix?: ReactNode;
}

/** Who last changed a project's file, and when. */
export function LastModificationInfo(props: LastModificationInfoProps) {
  const { file, lastModifiedInfo: info, currentFileMetadata, prefix } = props;
  const profile = useAuthenticatedUser((user) => user.profile);
  const isCloudFile = file.storageProviderName === cloudStorageProviderName;
  // With no project open the left side is undefined, which doesn't match the identifier of a file.
  const isOpen = currentFileMetadata?.fileIdentifier === file.fileMetadata.fileIdentifier;
  const date = info?.lastModifiedAt ?? file.fileMetadata.lastModifiedDate;
  // Applies to the open project too: without a date, the whole line is left out.
  if (!date) return null;
  const username = profile?.username ?? '';
  // The user's own picture needs an e-mail address to be looked up, and is used for cloud files
  // alone.
  const ownIconUrl = isCloudFile && profile?.email ? getGravatarUrl(profile.email, { size: 40 }) : undefined;
  // Without info there is nothing to compare with, so no newer version is reported. Any difference
  // counts, as the versions are ids without an order. With "a" open and "b" known last, the user's
  // avatar has the success dot and a second one, for whoever saved "b", the error dot.
  const hasNewerVersion = isOpen && !!info && currentFileMetadata.version !== info.lastKnownVersionId;
  // A cloud file that isn't open has one avatar without a dot, and a closed file from elsewhere
  // just the date. Where info lacks a username, the name stays empty, so that a save by somebody
  // else isn't put down to the user.
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 4, minWidth: 0 }}>
      {prefix && (
        <Text noMargin size="body-small" color="secondary">
          {prefix}
        </Text>
      )}
      {isOpen && <AvatarWithStatus name={username} iconUrl={ownIconUrl} status="success" />}
      {isCloudFile && (!isOpen || hasNewerVersion) && (
        <AvatarWithStatus
          name={info ? (info.lastModifiedByUsername ?? '') : username}
          iconUrl={info ? info.lastModifiedByIconUrl : ownIconUrl}
          status={hasNewerVersion ? 'error' : null}
        />
      )}
      <Text noMargin size="body-small" color="secondary">
        {isOpen ? t('Modifying') : <ShortDate dateAsNumber={date} />}
      </Text>
    </div>
  );
}
