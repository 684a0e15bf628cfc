/*
 * Edits a bare leaderboard id, either typed as text or picked from a list. The roomy field and the
 * compact one both take their mode, options, messages and dialog from `useLeaderboardChoice`, and
 * hand the new id to `onChange`. The id itself stays with the parent, while the hook holds the
 * mode and whether the dialog is open.
 */
import type { Project } from '@core/library';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { CompactSemiControlledTextField } from '@ui/compactFields/CompactSemiControlledTextField';
import { SelectOption } from '@ui/fields/SelectOption';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { EditIcon } from '@ui/icons/icons';
import { Row } from '@ui/layout/Row';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { CSSProperties, ReactNode } from 'react';
import { LeaderboardAdminButton, LeaderboardSelect, useLeaderboardChoice } from './useLeaderboardChoice';

interface CommonProps {
  project: Project;
  /** The bare id, without quotes. */
  value: string;
  onChange(leaderboardId: string): void;
  id?: string;
  disabled?: boolean;
}

/**
 * Without a `toValue`, the hook compares `value` with the ids themselves, so a quoted id would
 * count as unknown.
 */
const useIdChoice = ({ project, value }: CommonProps) =>
  useLeaderboardChoice({ project, value, typingModeLabel: t('Enter the leaderboard id') });

interface LeaderboardFieldProps extends CommonProps {
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  fieldStyle?: CSSProperties;
}

export function LeaderboardField(props: LeaderboardFieldProps) {
  // `project` is taken out so that it isn't spread onto the text field or the select; the hook
  // still gets it from `props`. `fieldStyle` goes to the text field alone.
  const { project: _project, fieldStyle, ...field } = props;
  const choice = useIdChoice(props);
  const textField = (
    <SemiControlledTextField
      {...field}
      multiline
      floatingLabelFixed
      style={fieldStyle}
      errorText={choice.errorText}
    />
  );
  // Without online services there is no dialog to open, so neither the button nor its menu for
  // switching modes is shown.
  if (!choice.canManage) return textField;
  return (
    <TextFieldWithButtonRow
      renderTextField={() =>
        choice.isTyping ? textField : <LeaderboardSelect {...field} choice={choice} margin="dense" />
      }
      renderButton={(style) => <LeaderboardAdminButton choice={choice} style={style} />}
    />
  );
}

/**
 * While there are no leaderboards, the select gets the value `empty` to match its single, disabled
 * entry; the stored id isn't changed by that. The dialog is rendered here, since
 * `LeaderboardAdminButton`, which does so for the other field, isn't used.
 */
export function CompactLeaderboardField(props: CommonProps) {
  const { value, onChange, disabled } = props;
  const choice = useIdChoice(props);
  const { hasLeaderboards, openAdminDialog } = choice;
  return (
    <Row id={props.id} noMargin expand alignItems="flex-start">
      {choice.isTyping ? (
        <CompactSemiControlledTextField
          value={value}
          onChange={onChange}
          disabled={disabled}
          errorText={choice.errorText}
        />
      ) : (
        <CompactSelectField value={hasLeaderboards ? value : 'empty'} onChange={onChange} disabled={disabled}>
          {hasLeaderboards ? (
            choice.options
          ) : (
            <SelectOption value="empty" label={msg('No leaderboards')} disabled />
          )}
        </CompactSelectField>
      )}
      {choice.canManage && (
        <ElementWithContextMenu
          element={
            <IconButton size="small" disabled={disabled} tooltip={msg('Edit')}>
              <EditIcon fontSize="small" />
            </IconButton>
          }
          buildMenuTemplate={() => [
            { label: t('Manage leaderboards'), click: openAdminDialog },
            choice.switchModeItem,
          ]}
        />
      )}
      {choice.adminDialog}
    </Row>
  );
}
