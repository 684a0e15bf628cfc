/** Builders for the rows of the preferences dialog. */
import { i18n, t } from '@foundation/i18n';
import type { Preferences } from '@foundation/preferences/PreferencesContext';
import type { PreferencesValues } from '@foundation/preferences/PreferencesValues';
import type { Preference, PreferenceControl } from '@foundation/preferences/preference';
import { FlatButton } from '@ui/buttons/FlatButton';
import { SelectOption } from '@ui/fields/SelectOption';
import type { ReactNode } from 'react';
import { declaredPreferences } from '../state/declaredPreferences';
import { SettingsSelect, SettingsToggle } from './SettingsRow';

export interface Setting {
  id: string;
  label: string;
  /** Says so when a change doesn't show at once. */
  note?: string;
  isWide?: boolean;
  control: ReactNode;
}

const getText = (value: unknown): string =>
  typeof value === 'object' ? JSON.stringify(value) : String(value);

/** The row of a preference that its subsystem declares. */
export function makeDeclaredSetting<Value>(
  { get, set }: Pick<Preferences, 'get' | 'set'>,
  preference: Preference<Value>,
  control: Omit<PreferenceControl<Value>, 'section'>,
): Setting {
  const {
    id,
    label,
    note,
    choices,
    isDisabled,
    toggledValues = [false, true] as unknown as [Value, Value],
  } = control;
  const value = getText(get(preference));
  const setting = { id, label: i18n._(label), note: note && i18n._(note) };
  if (!choices)
    return {
      ...setting,
      control: (
        <SettingsToggle
          checked={value === getText(toggledValues[1])}
          disabled={isDisabled?.()}
          onCheck={(isOn) => set(preference, toggledValues[isOn ? 1 : 0])}
        />
      ),
    };
  return {
    ...setting,
    control: (
      <SettingsSelect
        value={value}
        onChange={(chosen) => {
          const choice = choices.find(([each]) => getText(each) === chosen);
          if (choice) set(preference, choice[0]);
        }}
      >
        {choices.map(([each, text]) => (
          <SelectOption key={getText(each)} value={getText(each)} label={i18n._(text)} shouldNotTranslate />
        ))}
      </SettingsSelect>
    ),
  };
}

type KeyOfType<Type> = {
  [Key in keyof PreferencesValues]-?: PreferencesValues[Key] extends Type ? Key : never;
}[keyof PreferencesValues];

export const makeSettingBuilders = ({ values, setMultipleValues, ...preferences }: Preferences) => ({
  /** What the subsystems declare for a section. */
  declared: (section: string): Setting[] =>
    declaredPreferences.flatMap((preference) => {
      const { control } = preference;
      const isShown = control?.section === section && (control.isShown?.() ?? true);
      return isShown ? [makeDeclaredSetting(preferences, preference, control)] : [];
    }),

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
