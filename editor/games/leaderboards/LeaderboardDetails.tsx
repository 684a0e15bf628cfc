/*
 * Renders the settings of one leaderboard as a column of lines, each with an icon and a value, and
 * often a button and an error. Changes go through requests.run under an action name, while the
 * object from useGameLeaderboards carries them out. The requests object holds one failure, and its
 * action name decides where the message appears. While a request is pending or the name is being
 * edited, the other controls that change the leaderboard are locked. Larger groups of settings
 * open in a dialog, which closes by itself once its save has succeeded.
 */
import type { Leaderboard, LeaderboardChanges } from '@editor/services/play';
import { copyTextToSystemClipboard } from '@foundation/Clipboard';
import { msg, t } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { shortenUuidForDisplay } from '@foundation/text/shortenUuidForDisplay';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import {
  CloseIcon,
  CopyIcon,
  EditIcon,
  ReloadIcon,
  VisibilityIcon,
  VisibilityOffIcon,
} from '@ui/icons/icons';
import { isCancelKey, isValidateKey } from '@ui/keyboard/keys';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { CircularProgress } from '@ui/status/CircularProgress';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { type ReactNode, useState } from 'react';
import { formatDate, formatTime } from './dates';
import { AppearanceIcon, DateIcon, IdIcon, NameIcon, OptionsIcon, PlayersIcon, SortIcon } from './icons';
import { LeaderboardAppearanceDialog } from './LeaderboardAppearanceDialog';
import { LeaderboardOptionsDialog } from './LeaderboardOptionsDialog';
import { useGameLeaderboards } from './LeaderboardProvider';
import { getLeaderboardSortDescription } from './scores';
import type { LeaderboardAction, LeaderboardRequests } from './useLeaderboardRequests';

/**
 * The icon keeps its size when a long text needs the room.
 */
const Line = styled('div')({
  display: 'flex',
  alignItems: 'center',
  gap: 10,
  minHeight: 48,
  padding: '4px 0',
  borderBottom: '1px solid var(--theme-toolbar-separator-color)',
  '& > svg': { flexShrink: 0 },
});

interface DetailProps {
  icon: ReactNode;
  /** Text, or a field. */
  children: ReactNode;
  /**
   * Used only when children is a string; an element has to bring its own.
   */
  tooltip?: string;
  errorText?: string | null;
  action?: ReactNode;
}

/**
 * A string is cut with an ellipsis, so its tooltip can give the full value; anything else is
 * rendered as passed. The minWidth of 0 matters: a flex item otherwise doesn't shrink below its
 * content, and a long name would push the action aside instead of being cut.
 */
const Detail = ({ icon, children, tooltip, errorText, action }: DetailProps) => (
  <Line>
    {icon}
    <div style={{ flex: 1, minWidth: 0 }}>
      {typeof children === 'string' ? (
        <Text noMargin style={textEllipsisStyle} tooltip={tooltip}>
          {children}
        </Text>
      ) : (
        children
      )}
      {errorText && (
        <Text noMargin size="body-small" color="error">
          {errorText}
        </Text>
      )}
    </div>
    {action}
  </Line>
);

/**
 * The keys are the values that the leaderboard holds and that are sent on a change, so they can't
 * be renamed freely. Their order is the order of the options.
 */
const playerChoices = {
  FREE: {
    label: msg('Let the user select'),
    explanation: msg("Users can choose to see only players' best entries or not."),
  },
  PREFER_UNIQUE: {
    label: msg('Only best entry'),
    explanation: msg("Only player's best entries are displayed."),
  },
  PREFER_NON_UNIQUE: { label: msg('All entries'), explanation: msg('All entries are displayed.') },
};
type PlayerChoice = keyof typeof playerChoices;

/**
 * Shows the name with a rename button, or a text field with Save and Cancel. The caller of
 * LeaderboardDetails owns newName, because the other lines are locked from it too.
 */
function NameDetail({
  leaderboard,
  requests,
  newName,
  onChangeNewName,
}: {
  leaderboard: Leaderboard;
  requests: LeaderboardRequests;
  /** Null while the leaderboard isn't being renamed. */
  newName: string | null;
  onChangeNewName(name: string | null): void;
}) {
  const { updateLeaderboard } = useGameLeaderboards();
  const { isPending, failure } = requests;
  // Failures of other actions belong to other lines. After a refused rename is cancelled, the
  // message stays under the plain name for as long as requests keeps that failure.
  const errorText = failure?.action === 'leaderboardNameUpdate' ? failure.message : null;
  // Compared with null rather than tested for truth: an emptied field is '' and must stay open to
  // be filled again.
  if (newName === null)
    return (
      <Detail
        icon={<NameIcon />}
        tooltip={leaderboard.name}
        errorText={errorText}
        action={
          <IconButton
            size="small"
            id="edit-name-button"
            tooltip={msg('Rename')}
            disabled={isPending}
            onClick={() => onChangeNewName(leaderboard.name)}
          >
            <EditIcon fontSize="small" />
          </IconButton>
        }
      >
        {leaderboard.name}
      </Detail>
    );

  // Used for the check and the save, while the field keeps the raw text so that spaces can be
  // typed. ' Top 10 ' is saved as 'Top 10', and a name of three spaces counts as empty.
  const name = newName.trim();
  const save = async () => {
    // The Save button is disabled in these cases, but the key handler of the field calls save
    // directly and needs the same guard.
    if (isPending || !name) return;
    // After a failure the field stays open with the typed name, so the user can try again.
    if (await requests.run('leaderboardNameUpdate', () => updateLeaderboard(leaderboard.id, { name })))
      onChangeNewName(null);
  };
  return (
    <Detail
      icon={<NameIcon />}
      action={
        <FlatButton
          id="save-name-button"
          label={isPending ? <CircularProgress size={20} /> : t('Save')}
          disabled={isPending || !name}
          onClick={() => save()}
        />
      }
    >
      <TextField
        id="edit-name-field"
        aria-label={t('Leaderboard name')}
        fullWidth
        margin="none"
        maxLength={50}
        autoFocus="desktopAndMobileDevices"
        disabled={isPending}
        value={newName}
        errorText={name ? errorText : t('The name cannot be empty.')}
        onChange={(_event, text) => onChangeNewName(text)}
        onKeyDown={(event) => {
          if (isValidateKey(event)) void save();
          // Ordinary typing leaves here and goes on to the field; what follows is for the cancel
          // key.
          if (!isCancelKey(event)) return;
          // The dialog around the panel stays open.
          event.stopPropagation();
          onChangeNewName(null);
        }}
        endAdornment={
          !isPending && (
            <IconButton size="small" tooltip={msg('Cancel')} onClick={() => onChangeNewName(null)}>
              <CloseIcon fontSize="small" />
            </IconButton>
          )
        }
      />
    </Detail>
  );
}

interface LeaderboardDetailsProps {
  leaderboard: Leaderboard;
  requests: LeaderboardRequests;
  newName: string | null;
  onChangeNewName(name: string | null): void;
}

/** The settings of the current leaderboard. */
export function LeaderboardDetails({ leaderboard, requests, ...renaming }: LeaderboardDetailsProps) {
  const { name, id, visibility, primary, resetLaunchedAt, startDatetime } = leaderboard;
  const leaderboards = useGameLeaderboards();
  const { showConfirmation, showDeleteConfirmation } = useAlertDialogs();
  // One value for both dialogs, so they can't be open together.
  const [openDialog, setOpenDialog] = useState<'appearance' | 'options' | null>(null);
  const { isPending, failure } = requests;
  // Renaming locks the other lines as well: the rename button sets newName to the current name,
  // which keeps this true until newName goes back to null. An emptied field still counts, as ''
  // isn't null.
  const isBusy = isPending || renaming.newName !== null;
  // There is a single failure, so its message goes to the places that ask for its action. If
  // leaderboardReset fails, the date line gets the text and the sort line gets null.
  const getError = (action: LeaderboardAction): string | null =>
    failure?.action === action ? failure.message : null;
  // Resolves to the result of requests.run, which saveFromDialog takes as success when it is
  // truthy.
  const update = (action: LeaderboardAction, changes: LeaderboardChanges) =>
    requests.run(action, () => leaderboards.updateLeaderboard(id, changes));
  // Closes on success only. After a failure the dialog stays mounted, keeps what was typed and
  // receives the message as errorText.
  const saveFromDialog = async (action: LeaderboardAction, changes: LeaderboardChanges) => {
    if (await update(action, changes)) setOpenDialog(null);
  };

  // Sends nothing until the user confirms. The button is also disabled while resetLaunchedAt is
  // set, so a second reset can't be requested from this line during that time.
  const reset = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Reset leaderboard {0}', { 0: name }),
      message: msg(
        "All current entries will be deleted, are you sure you want to reset this leaderboard? This can't be undone.",
      ),
      confirmButtonLabel: msg('Reset leaderboard'),
      level: 'warning',
    });
    if (isConfirmed) await requests.run('leaderboardReset', () => leaderboards.resetLeaderboard(id));
  };
  // The name is escaped for the message, so that characters such as the stars in *Cup* aren't read
  // as Markdown formatting.
  const askToDelete = async () => {
    // The same translated word goes into the instruction and into the expected text. Translating
    // them separately could ask for one word and accept another.
    const translatedConfirmText = t('delete');
    const isConfirmed = await showDeleteConfirmation({
      title: msg('Permanently delete the leaderboard?'),
      message: msg("All the entries of {0} will be deleted too. This can't be undone.", {
        0: escapeMarkdown(name),
      }),
      fieldMessage: msg('To confirm, type "{translatedConfirmText}"', { translatedConfirmText }),
      confirmText: translatedConfirmText,
      confirmButtonLabel: msg('Delete Leaderboard'),
    });
    if (isConfirmed) await requests.run('leaderboardDeletion', () => leaderboards.deleteLeaderboard(id));
  };

  // The sort line and the configuration line both open the options dialog with this.
  const renderEditButton = (dialog: 'appearance' | 'options') => (
    <FlatButton label={t('Edit')} disabled={isBusy} onClick={() => setOpenDialog(dialog)} />
  );
  const isHidden = visibility === 'HIDDEN';
  // A value that isn't in the table gets the explanation of FREE instead of failing on undefined.
  // The select itself still receives the value as it is.
  const playerChoice = playerChoices[leaderboard.playerUnicityDisplayChoice] ?? playerChoices.FREE;
  // The Delete and default buttons share a row, so their errors share one place under it. As there
  // is a single failure, at most one of the two is set and their order doesn't matter.
  const deletionError = getError('leaderboardDeletion') ?? getError('leaderboardPrimaryUpdate');
  // Common to both dialogs. isSaving follows any pending request, not just one that the dialog has
  // started.
  const dialogProps = { isSaving: isPending, onClose: () => setOpenDialog(null) };

  // Both dialogs are keyed by the leaderboard's id because they build their form at mounting:
  // without the key, moving to another leaderboard would keep the former values and save them to
  // the new one. The options dialog saves everything under leaderboardSortUpdate, so a failed
  // change of the player name prefix also shows on the sort line. Once a reset is launched, the
  // date line holds an element instead of a string and so loses its tooltip. The default button
  // can only turn primary on.
  return (
    <ColumnStack noMargin>
      <div>
        <NameDetail leaderboard={leaderboard} requests={requests} {...renaming} />
        <Detail
          icon={<IdIcon />}
          tooltip={id}
          action={
            <IconButton size="small" tooltip={msg('Copy')} onClick={() => copyTextToSystemClipboard(id)}>
              <CopyIcon fontSize="small" />
            </IconButton>
          }
        >
          {shortenUuidForDisplay(id)}
        </Detail>
        <Detail
          icon={<DateIcon />}
          tooltip={t('Date from which entries are taken into account: {0}', { 0: formatTime(startDatetime) })}
          errorText={getError('leaderboardReset')}
          action={
            <IconButton
              size="small"
              tooltip={msg('Reset leaderboard')}
              disabled={isBusy || !!resetLaunchedAt}
              onClick={() => reset()}
            >
              <ReloadIcon fontSize="small" />
            </IconButton>
          }
        >
          {resetLaunchedAt ? (
            <Text noMargin>
              {t('Reset requested the {0} . Please wait a few minutes...', {
                0: formatTime(resetLaunchedAt),
              })}
            </Text>
          ) : (
            formatDate(startDatetime)
          )}
        </Detail>
        <Detail
          icon={<SortIcon />}
          errorText={getError('leaderboardSortUpdate')}
          action={renderEditButton('options')}
        >
          {getLeaderboardSortDescription(leaderboard)}
        </Detail>
        <Detail
          icon={isHidden ? <VisibilityOffIcon /> : <VisibilityIcon />}
          tooltip={
            isHidden
              ? t("Anyone with the link can see it, but it is not listed in your game's leaderboards.")
              : t('Anyone can access it.')
          }
          errorText={getError('leaderboardVisibilityUpdate')}
          action={
            <IconButton
              size="small"
              tooltip={isHidden ? msg('Make the leaderboard public') : msg('Hide the leaderboard')}
              disabled={isBusy}
              onClick={() =>
                void update('leaderboardVisibilityUpdate', { visibility: isHidden ? 'PUBLIC' : 'HIDDEN' })
              }
            >
              {isHidden ? <VisibilityIcon fontSize="small" /> : <VisibilityOffIcon fontSize="small" />}
            </IconButton>
          }
        >
          {isHidden ? t('Not visible') : t('Public')}
        </Detail>
        <Detail icon={<OptionsIcon />} action={renderEditButton('options')}>
          {t('Configuration')}
        </Detail>
        <Detail
          icon={<AppearanceIcon />}
          errorText={getError('leaderboardAppearanceUpdate')}
          action={renderEditButton('appearance')}
        >
          {t('Appearance')}
        </Detail>
        <Detail icon={<PlayersIcon />} errorText={getError('leaderboardPlayerUnicityDisplayChoiceUpdate')}>
          <SelectField
            fullWidth
            margin="none"
            disabled={isBusy}
            value={leaderboard.playerUnicityDisplayChoice}
            translatableHintText={msg('Entries of a player')}
            helperMarkdownText={t(playerChoice.explanation.id)}
            onChange={(_event, _index, choice) =>
              void update('leaderboardPlayerUnicityDisplayChoiceUpdate', {
                playerUnicityDisplayChoice: choice as PlayerChoice,
              })
            }
          >
            {Object.entries(playerChoices).map(([value, { label }]) => (
              <SelectOption key={value} value={value} label={label} />
            ))}
          </SelectField>
        </Detail>
      </div>
      <RowStack noMargin justifyContent="space-between">
        <FlatButton label={t('Delete')} disabled={isBusy} onClick={() => askToDelete()} />
        <FlatButton
          label={primary ? t('Default') : t('Set as default')}
          disabled={isBusy || !!primary}
          onClick={() => update('leaderboardPrimaryUpdate', { primary: true })}
        />
      </RowStack>
      {deletionError && <Text color="error">{deletionError}</Text>}
      {openDialog === 'options' && (
        <LeaderboardOptionsDialog
          key={id}
          {...dialogProps}
          leaderboard={leaderboard}
          errorText={getError('leaderboardSortUpdate')}
          onSave={(options) => void saveFromDialog('leaderboardSortUpdate', options)}
        />
      )}
      {openDialog === 'appearance' && (
        <LeaderboardAppearanceDialog
          key={id}
          {...dialogProps}
          leaderboardCustomizationSettings={leaderboard.customizationSettings}
          errorText={getError('leaderboardAppearanceUpdate')}
          onSave={(customizationSettings) =>
            void saveFromDialog('leaderboardAppearanceUpdate', { customizationSettings })
          }
        />
      )}
    </ColumnStack>
  );
}
