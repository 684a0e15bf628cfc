/*
 * Lists the saves of one day under a header that opens and closes the group. Each version gets a
 * status from two sources: the version that is open in the main frame, and the id of the latest
 * one. When the group is closed, named versions remain as plain lines with their own dots, while
 * the header speaks for the unnamed ones by its dot and its highlight.
 */
import type { CloudProjectVersion } from '@editor/services/project';
import { i18n } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { CollapsedIcon, ExpandedIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useState } from 'react';
import type { VersionHistory } from './VersionHistory';
import { VersionRow } from './VersionRow';
import { getVersionStatusColor, useOpenedVersionStatus, type VersionStatus } from './versionStatus';

/**
 * The selector matches `aria-current` with any value. React would write `false` out as an
 * attribute too, so the header passes `undefined` when it isn't current.
 */
const Header = styled(ButtonBase)({
  display: 'flex',
  width: '100%',
  justifyContent: 'flex-start',
  gap: 8,
  padding: '6px 8px',
  borderRadius: 6,
  '&:hover, &:focus-visible, &[aria-current]': {
    backgroundColor: 'var(--theme-list-item-hover-background-color)',
  },
});

function VersionStatusDot({ status }: { status: VersionStatus | null }) {
  const theme = useContext(UiThemeContext);
  // A version that is open with nothing more to report gets no dot; in a closed group, the
  // background marks it.
  if (!status || status === 'opened') return null;
  const backgroundColor = getVersionStatusColor(theme, status);
  return <span style={{ width: 6, height: 6, borderRadius: 3, marginLeft: 'auto', backgroundColor }} />;
}

/**
 * The year is added only when it isn't the current one. In 2025, a day in 2024 shows its year and
 * a day in March 2025 doesn't. Spreading `false` adds no option.
 */
const formatDay = (day: number): string =>
  i18n.date(new Date(day), {
    month: 'short',
    day: 'numeric',
    ...(new Date(day).getFullYear() !== new Date().getFullYear() && { year: 'numeric' }),
  });

interface DayVersionsGroupProps {
  day: number;
  versions: CloudProjectVersion[];
  history: VersionHistory;
  /**
   * While this is undefined, no version counts as the latest.
   */
  latestId: string | undefined;
  /**
   * Read for the first render alone; later changes don't open or close the group.
   */
  isInitiallyOpen: boolean;
}

/** The saves of one day. While it is closed, those with a name are still listed. */
export function DayVersionsGroup({
  day,
  versions,
  history,
  latestId,
  isInitiallyOpen,
}: DayVersionsGroupProps) {
  const [isOpen, setIsOpen] = useState(isInitiallyOpen);
  const opened = useOpenedVersionStatus();
  const isOpened = ({ id }: CloudProjectVersion): boolean => id === opened?.version.id;
  // The open version comes first: if it is also the latest, its own status is given and not
  // `latest`.
  const getStatus = ({ id }: CloudProjectVersion): VersionStatus | null => {
    if (id === opened?.version.id) return opened.status;
    return id === latestId ? 'latest' : null;
  };
  const unnamed = versions.filter(({ label }) => !label);
  // Named versions are left out because they show their own dots even when the group is closed.
  // The header takes the first status other than `latest`, and falls back to `latest`: from null,
  // `latest` and `unsavedChanges` it shows `unsavedChanges`. An open group gives an empty list, so
  // its header has no dot.
  const hiddenStatuses = isOpen ? [] : unnamed.map(getStatus);
  const Chevron = isOpen ? ExpandedIcon : CollapsedIcon;
  return (
    <div>
      <Header
        aria-expanded={isOpen}
        aria-current={(!isOpen && unnamed.some(isOpened)) || undefined}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Chevron fontSize="small" />
        <Text noMargin>{formatDay(day)}</Text>
        <VersionStatusDot
          status={
            hiddenStatuses.find((status) => status && status !== 'latest') ??
            hiddenStatuses.find(Boolean) ??
            null
          }
        />
      </Header>
      {isOpen
        ? versions.map((version) => (
            <VersionRow
              key={version.id}
              version={version}
              status={getStatus(version)}
              isLatest={version.id === latestId}
              history={history}
            />
          ))
        : versions
            .filter(({ label }) => label)
            .map((version) => (
              <div
                key={version.id}
                aria-current={isOpened(version) || undefined}
                style={{
                  display: 'flex',
                  alignItems: 'center',
                  padding: '2px 8px 2px 36px',
                  borderRadius: 6,
                  backgroundColor: isOpened(version)
                    ? 'var(--theme-list-item-hover-background-color)'
                    : undefined,
                }}
              >
                <Text noMargin size="body-small" color="secondary">
                  {version.label}
                </Text>
                <VersionStatusDot status={getStatus(version)} />
              </div>
            ))}
    </div>
  );
}
