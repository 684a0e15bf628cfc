/** Builders for the rows of the preferences dialog. */
import { t } from '@foundation/i18n';
import type { Preferences } from '@foundation/preferences/PreferencesContext';
import type { PreferencesValues } from '@foundation/preferences/PreferencesValues';
import { FlatButton } from '@ui/buttons/FlatButton';
import { SelectOption } from '@ui/fields/SelectOption';
import type { ReactNode } from 'react';
import { SettingsSelect, SettingsToggle } from './SettingsRow';

export interface Setting {
  id: string;
  label: string;
  /** Says so when a change doesn't show at once. */
  note?: string;
  isWide?: boolean;
  control: ReactNode;
}

type KeyOfType<Type> = {
  [Key in keyof PreferencesValues]-?: PreferencesValues[Key] extends Type ? Key : never;
}[keyof PreferencesValues];

export const makeSettingBuilders = ({ values, setMultipleValues }: Preferences) => ({
  toggle: (
    id: string,
    label: string,
    key: KeyOfType<boolean>,
    { note, disabled }: { note?: string; disabled?: boolean } = {},
  ): Setting => ({
    id,
    label,
    note,
    control: (
      <SettingsToggle
        checked={values[key]}
        disabled={disabled}
        onCheck={(checked) => setMultipleValues({ [key]: checked })}
      />
    ),
  }),

  select: <Key extends KeyOfType<string | number>>(
    id: string,
    label: string,
    key: Key,
    options: [value: PreferencesValues[Key], label: string][],
  ): Setting => ({
    id,
    label,
    control: (
      <SettingsSelect
        value={values[key]}
        onChange={(chosen) => {
          const option = options.find(([value]) => String(value) === chosen);
          if (option) setMultipleValues({ [key]: option[0] });
        }}
      >
        {options.map(([value, text]) => (
          <SelectOption key={value} value={value} label={text} shouldNotTranslate />
        ))}
      </SettingsSelect>
    ),
  }),

  /** Disabled while there is nothing to reset. */
  reset: (id: string, label: string, isEnabled: boolean, onClick: () => void): Setting => ({
    id,
    label,
    control: <FlatButton label={t('Reset')} disabled={!isEnabled} onClick={onClick} />,
  }),
});
