/*
 * Holds the frame and the fields that dialogs with leaderboard settings share. The frame keeps no
 * state: its owner passes the fields as children, says whether a save is running, and supplies the
 * error text that appears above them. The number field works on text, so that an empty value can
 * be told from 0, and corrects what is typed before its owner gets it.
 */
import { t } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { type CommonTextFieldProps, TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { readNumber } from './settingsForms';

export const leaderboardsHelpPage = '/interface/games-dashboard/leaderboard-administration';

interface SettingsDialogProps {
  title: string;
  /**
   * While true, the dialog can't be dismissed and both Cancel and Save are disabled.
   */
  isSaving: boolean;
  /** Why the service didn't take the settings. */
  errorText: string | null;
  /**
   * Called by the Save button and also by the dialog's own apply event.
   */
  onSave(): void;
  onClose(): void;
  children: ReactNode;
}

/** What the dialogs with a leaderboard's settings have in common. */
export const SettingsDialog = (props: SettingsDialogProps) => (
  <Dialog
    open
    title={props.title}
    maxWidth="sm"
    cannotBeDismissed={props.isSaving}
    onRequestClose={props.onClose}
    onApply={props.onSave}
    actions={[
      <FlatButton key="cancel" label={t('Cancel')} disabled={props.isSaving} onClick={props.onClose} />,
      <InlineLoader key="save" isLoading={props.isSaving}>
        <DialogPrimaryButton primary label={t('Save')} disabled={props.isSaving} onClick={props.onSave} />
      </InlineLoader>,
    ]}
    secondaryActions={[
      <HelpButton
        key="help"
        helpPagePath={leaderboardsHelpPage}
        anchor="change_the_appearance_of_a_leaderboard"
      />,
    ]}
  >
    {props.errorText && <NoticeMessage kind="error">{props.errorText}</NoticeMessage>}
    <ColumnStack noMargin useLargeSpacer>
      {props.children}
    </ColumnStack>
  </Dialog>
);

export const SettingsSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <ColumnStack noMargin>
    <Text size="sub-title" noMargin>
      {title}
    </Text>
    {children}
  </ColumnStack>
);

interface NumberFieldProps extends CommonTextFieldProps {
  value: string;
  /**
   * Either limit may be missing, and that side is then unbounded.
   */
  min?: number;
  max?: number;
  onChange(text: string): void;
}

/** Keeps what is typed within the limits. It may be empty. */
export const NumberField = ({ onChange, ...field }: NumberFieldProps) => (
  <TextField
    {...field}
    fullWidth
    floatingLabelFixed
    type="number"
    onChange={(_event, text) => {
      const { min = -Infinity, max = Infinity } = field;
      const number = readNumber(text);
      // Text without a number passes as it is, otherwise the field couldn't be cleared.
      const isWithin = number === undefined || (number >= min && number <= max);
      // With limits of 1 and 100, typing 250 reports "100", while 50 is passed on exactly as
      // typed.
      onChange(isWithin ? text : String(clamp(number, min, max)));
    }}
  />
);
