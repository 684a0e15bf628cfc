/*
 * Draws one version of the history, with its status, name, time, origin and author, and a menu to
 * rename or open it. Renaming swaps the title for LabelField and sends the text to the
 * VersionHistory, whose store holds the new label. Opening goes through the main frame, and its
 * openedVersion in turn decides which row is marked and what the menu offers.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { UserAvatar } from '@editor/account/UserAvatar';
import type { CloudProjectVersion } from '@editor/services/project';
import { afterFrame } from '@foundation/afterFrame';
import { i18n, msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { IconButton } from '@ui/buttons/IconButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { TextField, type TextFieldHandle } from '@ui/fields/TextField';
import { CheckIcon, CloseIcon, HistoryIcon, MoreIcon } from '@ui/icons/icons';
import { isCancelKey, isValidateKey } from '@ui/keyboard/keys';
import { ElementWithContextMenu, type ElementWithContextMenuHandle } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type KeyboardEvent, useContext, useEffect, useRef, useState } from 'react';
import { openLatestVersion, openVersion } from '../project/earlierVersions';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { projectVersionLabelMaxLength, type VersionHistory } from './VersionHistory';
import {
  formatVersionDate,
  getVersionStatusColor,
  type VersionStatus,
  versionStatusLabels,
} from './versionStatus';

function VersionStatusChip({ status }: { status: VersionStatus | null }) {
  const theme = useContext(UiThemeContext);
  // An opened but unchanged version gets no chip. The check also narrows the type, as
  // versionStatusLabels has no entry for that status.
  if (!status || status === 'opened') return null;
  const style = {
    alignSelf: 'flex-start',
    padding: '1px 8px',
    borderRadius: 8,
    color: '#111111',
    backgroundColor: getVersionStatusColor(theme, status),
    fontSize: 12,
  };
  return <span style={style}>{i18n._(versionStatusLabels[status])}</span>;
}

interface LabelFieldProps {
  initialLabel: string;
  /**
   * Gets the text as it was typed; VersionHistory.rename trims and cuts it.
   */
  onValidate: (label: string) => void;
  onCancel: () => void;
}

function LabelField({ initialLabel, onValidate, onCancel }: LabelFieldProps) {
  // The initial label is read on mount only, so a reload of the history during the editing doesn't
  // overwrite what was typed.
  const [label, setLabel] = useState(initialLabel);
  const field = useRef<TextFieldHandle>(null);
  // By then, the menu that closed has given the focus back.
  useEffect(() => afterFrame(() => field.current?.focus({ selectAll: true })), []);
  // MUI's drawer closes on an Escape that bubbles up to it. Stopping the event here lets the user
  // leave the field without losing the whole history.
  const onKeyDown = (event: KeyboardEvent) => {
    // The drawer has keys of its own.
    event.stopPropagation();
    if (isValidateKey(event)) onValidate(label);
    if (isCancelKey(event)) onCancel();
  };
  return (
    <div style={{ display: 'flex', alignItems: 'center' }}>
      <TextField
        ref={field}
        margin="none"
        fullWidth
        hintText={t('End of jam')}
        aria-label={t('Name')}
        value={label}
        maxLength={projectVersionLabelMaxLength}
        onChange={(_event, text) => setLabel(text)}
        onKeyDown={onKeyDown}
      />
      <IconButton size="small" tooltip={msg('Save')} onClick={() => onValidate(label)}>
        <CheckIcon fontSize="small" />
      </IconButton>
      <IconButton size="small" tooltip={msg('Cancel')} onClick={onCancel}>
        <CloseIcon fontSize="small" />
      </IconButton>
    </div>
  );
}

/**
 * The order and the length of this list decide who gets which picture: changing either one gives
 * existing projects another avatar.
 */
const anonymousAvatars = ['green-hero', 'red-hero', 'ghost', 'pink-cloud'];

/** The same for all that is anonymous in a project. */
function getAnonymousAvatar(projectId: string): string {
  // Adds up the character codes and takes the remainder by the number of avatars. The id "ab"
  // gives 97 + 98 = 195, and 195 % 4 = 3, hence pink-cloud.
  const sum = Array.from(projectId, (character) => character.charCodeAt(0)).reduce((a, b) => a + b, 0);
  return `res/avatar/${anonymousAvatars[sum % anonymousAvatars.length]}.svg`;
}

function Author({ version: { userId }, history }: { version: CloudProjectVersion; history: VersionHistory }) {
  // Undefined for a version without a user, and also while the profile is not loaded or could not
  // be found. The row says Anonymous in all these cases.
  const profile = useStoreValue(history.store, ({ authors }) => (userId ? authors[userId] : undefined));
  // Matters only for a profile with an empty username: the user's own versions then say Me, and
  // those of others show no name.
  const ownId = useAuthenticatedUser(({ session }) => session?.userId);
  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 6 }}>
      <UserAvatar iconUrl={profile ? profile.iconUrl : getAnonymousAvatar(history.projectId)} />
      <Text noMargin size="body-small" color="secondary">
        {profile ? profile.username || (userId === ownId ? t('Me') : '') : t('Anonymous')}
      </Text>
    </div>
  );
}

interface VersionRowProps {
  version: CloudProjectVersion;
  status: VersionStatus | null;
  isLatest: boolean;
  history: VersionHistory;
}

export function VersionRow({ version, status, isLatest, history }: VersionRowProps) {
  const { frame } = useMainFrame();
  const theme = useContext(UiThemeContext);
  // Set only while an older version is open. With the latest one open it is undefined, and no row
  // is marked as current.
  const openedId = useMainFrameState(({ openedVersion }) => openedVersion?.version.id);
  /** Somebody else may have saved since. */
  const latestSeenId = useMainFrameState(({ currentFileMetadata }) => currentFileMetadata?.version);
  const [isRenaming, setIsRenaming] = useState(false);
  const [isBusy, setIsBusy] = useState(false);
  const { showAlert } = useAlertDialogs();
  // Lets the button open the same menu as a secondary click on the row.
  const menu = useRef<ElementWithContextMenuHandle>(null);
  const { label, createdAt, restoredFromVersion } = version;
  const isOpened = version.id === openedId;

  // The field closes before the request is sent, so the old name is shown with a spinner until the
  // store has the new one. After a failure the store is unchanged and the old name simply stays.
  // The error is handled here, so the spinner goes away either way.
  const rename = async (newLabel: string) => {
    setIsRenaming(false);
    setIsBusy(true);
    try {
      await history.rename(version, newLabel);
    } catch (error) {
      console.error('An error occurred while rename project version:', error);
      void showAlert(failureAlert(msg('Renaming failed'), error, msg('The version keeps its name.')));
    }
    setIsBusy(false);
  };
  // Closes the drawer before the loading starts, so that the user is back at the editors while it
  // goes on.
  const comeBack = async () => {
    frame.store.update({ isVersionHistoryOpen: false });
    await openLatestVersion(frame);
  };
  const time = i18n.date(new Date(createdAt), { hour: 'numeric', minute: 'numeric' });

  // The entry for the version that is already open is disabled: the older one if there is one,
  // else the one the project was loaded or saved as. Say v3 is open as the latest and somebody
  // else saves v4: openedId is undefined and latestSeenId is v3, so v3 is disabled, while v4 can
  // be opened.
  const buildMenu = (): MenuItemTemplate[] => [
    { label: label ? t('Edit name') : t('Name version'), click: () => setIsRenaming(true) },
    isLatest && openedId
      ? { label: t('Come back to latest version'), click: () => void comeBack() }
      : {
          label: t('Open version'),
          enabled: version.id !== (openedId ?? latestSeenId),
          // The latest row gets here only when no older version is open, since the other entry
          // covers that case.
          click: () => void (isLatest ? openLatestVersion(frame) : openVersion(frame, version)),
        },
  ];

  return (
    <ElementWithContextMenu
      ref={menu}
      openMenuWithSecondaryClick
      buildMenuTemplate={buildMenu}
      element={
        <div
          data-version={version.id}
          aria-current={isOpened || undefined}
          style={{
            display: 'flex',
            alignItems: 'flex-start',
            margin: '2px 0',
            padding: '6px 4px 6px 12px',
            borderRadius: 6,
            border: `1px solid ${status === 'unsavedChanges' ? getVersionStatusColor(theme, status) : 'transparent'}`,
            backgroundColor: isOpened ? 'var(--theme-list-item-hover-background-color)' : undefined,
          }}
        >
          <div style={{ display: 'flex', flexDirection: 'column', gap: 4, flex: 1, minWidth: 0 }}>
            <VersionStatusChip status={status} />
            {isRenaming ? (
              <LabelField
                initialLabel={label ?? ''}
                onValidate={(newLabel) => void rename(newLabel)}
                onCancel={() => setIsRenaming(false)}
              />
            ) : (
              <Text noMargin>
                {label ? `${label} · ${time}` : time} {isBusy && <CircularProgress size={12} />}
              </Text>
            )}
            {restoredFromVersion && (
              <div style={{ display: 'flex', alignItems: 'center', gap: 6 }}>
                <HistoryIcon fontSize="small" />
                <Text noMargin size="body-small" color="secondary">
                  {restoredFromVersion.label || formatVersionDate(restoredFromVersion.createdAt)}
                </Text>
              </div>
            )}
            <Author version={version} history={history} />
          </div>
          <IconButton
            size="small"
            tooltip={msg('More options')}
            onClick={(event) => menu.current?.open(event)}
          >
            <MoreIcon fontSize="small" />
          </IconButton>
        </div>
      }
    />
  );
}
