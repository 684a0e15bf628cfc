/*
 * Lets the user edit the rules of a leaderboard: sort order, score limit, login buttons and
 * automatic player names. The leaderboard is turned into a form at mounting, and the fields edit
 * that form without touching the leaderboard. Saving reads the form back and either hands the
 * changes to onSave or shows an error under the limit. The caller sends the request, returns a
 * failure as errorText and closes the dialog.
 */
import type { Leaderboard, LeaderboardChanges } from '@editor/services/play';
import { msg, t } from '@foundation/i18n';
import { Checkbox } from '@ui/fields/Checkbox';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { useState } from 'react';
import { NumberField, SettingsDialog, SettingsSection } from './SettingsDialog';
import { makeOptionsForm, readOptionsForm } from './settingsForms';

interface LeaderboardOptionsDialogProps {
  leaderboard: Leaderboard;
  isSaving: boolean;
  /**
   * Failure of the save request, passed on to SettingsDialog. A refused limit is kept apart, in
   * limitError.
   */
  errorText: string | null;
  onSave(options: LeaderboardChanges): void;
  onClose(): void;
}

export function LeaderboardOptionsDialog({ leaderboard, onSave, ...dialog }: LeaderboardOptionsDialogProps) {
  // Built once per mounting, so a leaderboard that is updated meanwhile doesn't erase the user's
  // edits. Showing another leaderboard takes a remount.
  const [form, setForm] = useState(() => makeOptionsForm(leaderboard));
  // The limit is the one field whose error is shown here, so a plain text is enough and no field
  // name is kept.
  const [limitError, setLimitError] = useState<string | null>(null);
  const change = (changes: Partial<typeof form>) => setForm((current) => ({ ...current, ...changes }));
  // Either calls onSave or sets the error, not both; a refused limit sends nothing, not even the
  // other options.
  const save = () => {
    const read = readOptionsForm(form);
    if ('result' in read) onSave(read.result);
    else setLimitError(read.errorText);
  };
  // Decides which end the limit cuts off. With 'ASC' lower is better, so the limit is a minimum:
  // with 10, a score of 8 is not saved. With 'DESC' it is a maximum, and 12 is not saved. Both
  // share form.limit, so changing the order keeps the number but reverses its meaning.
  const isAscending = form.sort === 'ASC';
  const disabled = dialog.isSaving;
  // Unchecking the limit hides its field but leaves the typed number in the form, so checking it
  // again brings the number back.
  return (
    <SettingsDialog {...dialog} title={t('Leaderboard options')} onSave={save}>
      <SettingsSection title={t('Sort order')}>
        <SelectField
          fullWidth
          floatingLabelText={t('Scores sort order')}
          disabled={disabled}
          value={form.sort}
          onChange={(_event, _index, sort) => change({ sort: sort as Leaderboard['sort'] })}
        >
          <SelectOption value="ASC" label={msg('Lower is better')} />
          <SelectOption value="DESC" label={msg('Higher is better')} />
        </SelectField>
        <Checkbox
          label={t('Limit scores')}
          tooltipOrHelperText={
            isAscending
              ? t(
                  'Any submitted score that is lower than the set value will not be saved in the leaderboard.',
                )
              : t(
                  'Any submitted score that is higher than the set value will not be saved in the leaderboard.',
                )
          }
          disabled={disabled}
          checked={form.isLimited}
          onCheck={(_event, isLimited) => change({ isLimited })}
        />
        {form.isLimited && (
          <NumberField
            floatingLabelText={isAscending ? t('Minimum score') : t('Maximum score')}
            disabled={disabled}
            value={form.limit}
            errorText={limitError}
            onChange={(limit) => {
              change({ limit });
              // Emptying the field keeps the error, and typing something removes it before the
              // value is checked again at the next save.
              if (limit) setLimitError(null);
            }}
          />
        )}
      </SettingsSection>
      <SettingsSection title={t('Connected players')}>
        <Checkbox
          label={t('Disable login buttons in leaderboard')}
          tooltipOrHelperText={t(
            "If activated, players won't be able to log in and claim a score just sent without being already logged in to the game.",
          )}
          disabled={disabled}
          checked={form.disableLoginInLeaderboard}
          onCheck={(_event, disableLoginInLeaderboard) => change({ disableLoginInLeaderboard })}
        />
      </SettingsSection>
      <SettingsSection title={t('Anonymous players')}>
        <TextField
          fullWidth
          floatingLabelFixed
          floatingLabelText={t('Player name prefix (for auto-generated player names)')}
          maxLength={40}
          disabled={disabled}
          value={form.autoPlayerNamePrefix}
          onChange={(_event, autoPlayerNamePrefix) => change({ autoPlayerNamePrefix })}
        />
        <Checkbox
          label={t('Enforce only auto-generated player names')}
          tooltipOrHelperText={t(
            "If checked, player names will always be auto-generated, even if the game sent a custom name. Helpful if you're having a leaderboard where you want full anonymity.",
          )}
          disabled={disabled}
          checked={form.ignoreCustomPlayerNames}
          onCheck={(_event, ignoreCustomPlayerNames) => change({ ignoreCustomPlayerNames })}
        />
      </SettingsSection>
    </SettingsDialog>
  );
}
