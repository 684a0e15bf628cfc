/*
 * Lets a leaderboard be picked from the game's list or typed by hand. `useLeaderboardChoice` gets
 * the list from the context and keeps two local states, the mode and whether the dialog is open;
 * its result is passed whole to the select and the button below. A chosen value goes to the
 * caller's `onChange`, and the hook sees it again as `value`. The dialog element is part of the
 * result and appears only where it is rendered.
 */
import type { Project } from '@core/library';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { msg, t } from '@foundation/i18n';
import { shortenUuidForDisplay } from '@foundation/text/shortenUuidForDisplay';
import { FlatButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { NestedDialogs } from '@ui/dialogs/NestedDialogs';
import { SelectField, type SelectFieldProps } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { type CSSProperties, type ReactNode, useState } from 'react';
import { LeaderboardIcon } from '../internal/icons';
import { useLeaderboards } from './LeaderboardsContext';

interface LeaderboardChoiceOptions {
  project: Project;
  /**
   * In the form that `toValue` gives, which need not be the bare id.
   */
  value: string;
  /** How the value names a leaderboard. */
  toValue?(leaderboardId: string): string;
  typingModeLabel: string;
}

interface LeaderboardChoice {
  /** False without online services: there is nothing to choose from then, and no dialog. */
  canManage: boolean;
  isTyping: boolean;
  /**
   * False both before the list is loaded and when it is empty.
   */
  hasLeaderboards: boolean;
  /** Why there is nothing to choose from. */
  errorText: string | undefined;
  options: ReactNode;
  openAdminDialog(): void;
  switchModeItem: MenuItemTemplate;
  /** Render it beside the field. */
  adminDialog: ReactNode;
}

const keepId = (id: string): string => id;

/** What the fields for a leaderboard share: it is chosen from the game's leaderboards, or typed. */
export function useLeaderboardChoice({
  project,
  value,
  toValue = keepId,
  typingModeLabel,
}: LeaderboardChoiceOptions): LeaderboardChoice {
  const { leaderboards, AdminDialog } = useLeaderboards(true);
  const isOnline = useOnlineStatus();
  // Ids are converted before comparing: if `toValue` adds quotes, `value` must have them too.
  const known = leaderboards?.find(({ id }) => toValue(id) === value);
  // Only the first render decides this. Typing is the start when the list isn't loaded or doesn't
  // contain the value, so that an unknown id stays visible; with a loaded list, an empty value
  // starts in the list. A list that arrives later doesn't change the mode.
  const [isTyping, setIsTyping] = useState(!leaderboards || (value !== '' && !known));
  const [isAdminDialogOpen, setIsAdminDialogOpen] = useState(false);
  // An empty list that was loaded is no error here; `LeaderboardSelect` explains that case in its
  // helper text.
  const getErrorText = () => {
    if (!AdminDialog || leaderboards) return undefined;
    return isOnline
      ? t('Your game may not be registered, create one in the leaderboard manager.')
      : t('Unable to fetch leaderboards as you are offline.');
  };
  return {
    canManage: !!AdminDialog,
    isTyping,
    hasLeaderboards: !!leaderboards?.length,
    errorText: getErrorText(),
    options: leaderboards?.map(({ id, name }) => (
      <SelectOption
        key={id}
        value={toValue(id)}
        label={id ? `${name} (${shortenUuidForDisplay(id)})` : name}
        shouldNotTranslate
      />
    )),
    openAdminDialog: () => setIsAdminDialogOpen(true),
    switchModeItem: {
      label: isTyping ? t('Select the leaderboard from a list') : typingModeLabel,
      enabled: !!leaderboards,
      click: () => setIsTyping(!isTyping),
    },
    adminDialog: isAdminDialogOpen && AdminDialog && (
      <NestedDialogs>
        <AdminDialog
          project={project}
          leaderboardId={known?.id}
          onClose={() => setIsAdminDialogOpen(false)}
        />
      </NestedDialogs>
    ),
  };
}

/**
 * The options come from `choice`, and `onChange` gets the value alone instead of the event, index
 * and value of `SelectField`.
 */
interface LeaderboardSelectProps extends Omit<SelectFieldProps, 'children' | 'onChange'> {
  choice: LeaderboardChoice;
  isOptional?: boolean;
  onChange(value: string): void;
}

export function LeaderboardSelect({ choice, isOptional, onChange, ...field }: LeaderboardSelectProps) {
  const chooseHint = isOptional ? msg('Choose a leaderboard (optional)') : msg('Choose a leaderboard');
  return (
    <SelectField
      {...field}
      fullWidth
      translatableHintText={choice.hasLeaderboards ? chooseHint : msg('No leaderboards')}
      helperMarkdownText={
        choice.hasLeaderboards
          ? field.helperMarkdownText
          : t(
              'There are currently no leaderboards created for this game. Open the leaderboards manager to create one.',
            )
      }
      onChange={(_event, _index, value) => onChange(value)}
    >
      {choice.options}
    </SelectField>
  );
}

/**
 * Brings the dialog along, so a caller that uses this button must not render `choice.adminDialog`
 * as well, or it would appear twice.
 */
export const LeaderboardAdminButton = ({
  choice,
  style,
}: {
  choice: LeaderboardChoice;
  style: CSSProperties;
}) => (
  <>
    <FlatButtonWithSplitMenu
      id="open-leaderboard-admin-button"
      primary
      style={style}
      icon={<LeaderboardIcon titleAccess={t('Manage leaderboards')} />}
      onClick={choice.openAdminDialog}
      buildMenuTemplate={() => [choice.switchModeItem]}
    />
    {choice.adminDialog}
  </>
);
