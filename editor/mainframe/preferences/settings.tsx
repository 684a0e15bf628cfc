/** Builders for the rows of the preferences dialog. */
import { i18n, t } from '@foundation/i18n';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import type { Preference, PreferenceControl } from '@foundation/preferences/preference';
import { FlatButton } from '@ui/buttons/FlatButton';
import { SelectOption } from '@ui/fields/SelectOption';
import type { ReactNode } from 'react';
import { declaredPreferences } from '../state/declaredPreferences';
import { SettingsSelect, SettingsToggle } from './SettingsRow';

/**
 * A row as data, with its control already created as an element, so that a list of rows can be
 * filtered and counted before anything is laid out.
 */
export interface Setting {
  id: string;
  label: string;
  /** Says so when a change doesn't show at once. */
  note?: string;
  isWide?: boolean;
  control: ReactNode;
}

/**
 * Gives values a text by which they are compared and used as option values, so that two separate
 * objects with the same content match: { activated: true } becomes {"activated":true}. The order
 * of the keys matters, and the choices of one preference need distinct texts: 1 and "1" would be
 * the same option.
 */
const getText = (value: unknown): string =>
  typeof value === 'object' ? JSON.stringify(value) : String(value);

/** The row of a preference that its subsystem declares. */
export function makeDeclaredSetting<Value>(
  { get, set }: Pick<Preferences, 'get' | 'set'>,
  preference: Preference<Value>,
  control: Omit<PreferenceControl<Value>, 'section'>,
): Setting {
  // The toggled values are the one for off, then the one for on. The default pair suits a boolean
  // preference.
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
  // A list of choices makes a select, and its absence a toggle.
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
          // The select reports a text, so the typed value is looked up again: choosing "2" stores
          // the number 2 if that is the choice. A text that matches no choice changes nothing.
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

export const makeSettingBuilders = (preferences: Preferences) => ({
  /** What the subsystems declare for a section. */
  declared: (section: string): Setting[] =>
    declaredPreferences.flatMap((preference) => {
      const { control } = preference;
      // A preference without a control belongs to no section, and one without an isShown condition
      // is shown. The condition is evaluated at each call, and rows keep the order of
      // declaredPreferences.
      const isShown = control?.section === section && (control.isShown?.() ?? true);
      return isShown ? [makeDeclaredSetting(preferences, preference, control)] : [];
    }),

  /** Disabled while there is nothing to reset. */
  reset: (id: string, label: string, isEnabled: boolean, onClick: () => void): Setting => ({
    id,
    label,
    control: <FlatButton label={t('Reset')} disabled={!isEnabled} onClick={onClick} />,
  }),
});
