import type { Project } from '@core/library';
import { useOnlineStatus } from '@foundation/hooks/useOnlineStatus';
import { msg, t } from '@foundation/i18n';
import { FlatButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { Row } from '@ui/layout/Row';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import { type CSSProperties, type ReactNode, useContext, useState } from 'react';
import { EditIcon, LeaderboardIcon } from '../internal/icons';
import { LeaderboardsContext } from './LeaderboardsContext';

interface CommonProps {
  project: Project;
  /** The bare id, without quotes. */
  value: string;
  onChange(leaderboardId: string): void;
  id?: string;
  disabled?: boolean;
}

/** The id is chosen from the game's leaderboards, or typed when they aren't known. */
function useLeaderboardChoice({ project, value }: CommonProps) {
  const { leaderboards, openAdminDialog } = useContext(LeaderboardsContext);
  const isOnline = useOnlineStatus();
  const isKnown = !!leaderboards?.some(({ id }) => id === value);
  const [isTyping, setIsTyping] = useState(!leaderboards || (value !== '' && !isKnown));
  const loadingProblem = isOnline
    ? t('Your game may not be registered, create one in the leaderboard manager.')
    : t('Unable to fetch leaderboards as you are offline.');
  return {
    isTyping,
    hasLeaderboards: !!leaderboards?.length,
    errorText: leaderboards ? undefined : loadingProblem,
    options: leaderboards?.map(({ id, name }) => (
      <SelectOption
        key={id}
        value={id}
        label={id ? `${name} (${id.slice(0, 8)}...)` : name}
        shouldNotTranslate
      />
    )),
    openAdmin: openAdminDialog && (() => openAdminDialog(project, isKnown ? value : undefined)),
    switchModeItem: {
      label: isTyping ? t('Select the leaderboard from a list') : t('Enter the leaderboard id'),
      enabled: !!leaderboards,
      click: () => setIsTyping(!isTyping),
    },
  };
}

interface LeaderboardFieldProps extends CommonProps {
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  fieldStyle?: CSSProperties;
}

export function LeaderboardField(props: LeaderboardFieldProps) {
  const { project: _project, fieldStyle, onChange, ...field } = props;
  const { isTyping, hasLeaderboards, errorText, options, openAdmin, switchModeItem } =
    useLeaderboardChoice(props);
  const renderField = () =>
    isTyping ? (
      <SemiControlledTextField
        {...field}
        multiline
        floatingLabelFixed
        style={fieldStyle}
        errorText={errorText}
        onChange={onChange}
      />
    ) : (
      <SelectField
        {...field}
        margin="dense"
        fullWidth
        translatableHintText={hasLeaderboards ? msg('Choose a leaderboard') : msg('No leaderboards')}
        helperMarkdownText={
          hasLeaderboards
            ? field.helperMarkdownText
            : t(
                'There are currently no leaderboards created for this game. Open the leaderboards manager to create one.',
              )
        }
        onChange={(_event, _index, id) => onChange(id)}
      >
        {options}
      </SelectField>
    );
  return (
    <TextFieldWithButtonRow
      renderTextField={renderField}
      renderButton={(style) => (
        <FlatButtonWithSplitMenu
          id="open-leaderboard-admin-button"
          primary
          style={style}
          icon={<LeaderboardIcon titleAccess={t('Manage leaderboards')} />}
          disabled={!openAdmin}
          onClick={() => openAdmin?.()}
          buildMenuTemplate={() => [switchModeItem]}
        />
      )}
    />
  );
}

export function CompactLeaderboardField(props: CommonProps) {
  const { value, onChange, disabled } = props;
  const { isTyping, hasLeaderboards, errorText, options, openAdmin, switchModeItem } =
    useLeaderboardChoice(props);
  return (
    <Row id={props.id} noMargin expand alignItems="flex-start">
      {isTyping ? (
        <CompactSemiControlledTextField
          value={value}
          onChange={onChange}
          disabled={disabled}
          errorText={errorText}
        />
      ) : (
        <CompactSelectField value={hasLeaderboards ? value : 'empty'} onChange={onChange} disabled={disabled}>
          {hasLeaderboards ? options : <SelectOption value="empty" label={msg('No leaderboards')} disabled />}
        </CompactSelectField>
      )}
      <ElementWithContextMenu
        element={
          <IconButton size="small" disabled={disabled} tooltip={msg('Edit')}>
            <EditIcon fontSize="small" />
          </IconButton>
        }
        buildMenuTemplate={() => [
          { label: t('Manage leaderboards'), enabled: !!openAdmin, click: openAdmin },
          switchModeItem,
        ]}
      />
    </Row>
  );
}
