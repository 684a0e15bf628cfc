/*
 * Shows which version is open, colored by its status, with a button that goes back to the latest
 * one. Everything comes from the opened version's status, and without one nothing is rendered.
 * While that version is being saved, the text changes and the button is disabled, so that leaving
 * can't be started from here during the save.
 */
import { msg, t } from '@foundation/i18n';
import { truncateText } from '@foundation/text/truncateText';
import { IconButton } from '@ui/buttons/IconButton';
import { CloseIcon } from '@ui/icons/icons';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import { openLatestVersion } from '../project/earlierVersions';
import { useMainFrame } from '../state/MainFrameContext';
import {
  formatVersionDate,
  getVersionStatusColor,
  type OpenedVersionStatus,
  useOpenedVersionStatus,
} from './versionStatus';

const longestLabel = 20;

function getText({ version: { label, createdAt }, status }: OpenedVersionStatus): string {
  if (status === 'saving') return t('Saving...');
  // An empty or missing label passes through as falsy, and the date takes its place. A label "Boss
  // fight" with unsaved changes becomes "Boss fight*"; the star is added after shortening, so it
  // is never cut off.
  const shortLabel = label && truncateText(label, longestLabel);
  return `${shortLabel || formatVersionDate(createdAt)}${status === 'unsavedChanges' ? '*' : ''}`;
}

/** Names the older version that is open, and leads back to the latest one. */
export function OpenedVersionStatusChip() {
  const { frame } = useMainFrame();
  const theme = useContext(UiThemeContext);
  const opened = useOpenedVersionStatus();
  if (!opened) return null;
  return (
    <div
      id="opened-version-chip"
      style={{
        display: 'flex',
        alignItems: 'center',
        marginLeft: 8,
        paddingLeft: 10,
        borderRadius: 8,
        color: '#111111',
        backgroundColor: getVersionStatusColor(theme, opened.status),
        whiteSpace: 'nowrap',
      }}
    >
      {getText(opened)}
      <IconButton
        size="small"
        color="inherit"
        tooltip={msg('Come back to latest version')}
        disabled={opened.status === 'saving'}
        onClick={() => openLatestVersion(frame)}
      >
        <CloseIcon fontSize="small" />
      </IconButton>
    </div>
  );
}
