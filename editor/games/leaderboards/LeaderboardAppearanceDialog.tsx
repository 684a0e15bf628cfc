/*
 * Lets the user edit how a leaderboard looks: the number of entries, colors, custom CSS and the
 * way scores are written. The saved settings become a form once, at mounting; the fields edit that
 * form, and the preview formats a test value from the same unsaved form. Saving reads the form
 * back, which yields either settings for onSave or the field at fault, whose error is kept here.
 * The caller sends the request, passes a failure back as errorText and closes the dialog.
 */
import type { LeaderboardCustomizationSettings, LeaderboardTheme } from '@editor/services/play';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { getServiceUrl } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { Checkbox } from '@ui/fields/Checkbox';
import { ColorField } from '@ui/fields/ColorField';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Link } from '@ui/text/Link';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { NumberField, SettingsDialog, SettingsSection } from './SettingsDialog';
import { formatScore, leaderboardTimeFormats } from './scores';
import {
  type AppearanceForm,
  customCssMaxLength,
  displayedEntries,
  getScoreFormatting,
  makeAppearanceForm,
  precisions,
  readAppearanceForm,
  readNumber,
} from './settingsForms';

/**
 * Rendered under both the colors and the custom CSS. Without a games website among the service
 * URLs it renders nothing, so neither section shows a broken link.
 */
function PlaygroundLine() {
  const website = getServiceUrl('gamesWebsite');
  if (!website) return null;
  const url = `${website}/playground/test-leaderboard`;
  return (
    <Text noMargin>
      {t('Experiment with the leaderboard colors using the playground')}{' '}
      <Link href={url} onClick={() => EditorWindow.openExternalURL(url)}>
        {t('Playground')}
      </Link>
    </Text>
  );
}

interface LeaderboardAppearanceDialogProps {
  leaderboardCustomizationSettings?: LeaderboardCustomizationSettings;
  isSaving: boolean;
  /**
   * Failure of the save request, handed on to SettingsDialog. Errors in the typed values are kept
   * in the error state of the component instead.
   */
  errorText: string | null;
  /**
   * Called with settings that readAppearanceForm has accepted. The dialog doesn't close itself
   * afterwards; that is up to the caller.
   */
  onSave(settings: LeaderboardCustomizationSettings): void;
  onClose(): void;
}

export function LeaderboardAppearanceDialog({
  leaderboardCustomizationSettings,
  onSave,
  ...dialog
}: LeaderboardAppearanceDialogProps) {
  // The initializer runs at mounting only, so settings that change while the dialog is open don't
  // overwrite what the user has typed. A caller that switches to another leaderboard must remount
  // the dialog, for instance with a key.
  const [form, setForm] = useState(() => makeAppearanceForm(leaderboardCustomizationSettings));
  // Kept as text, like the number fields of the form, so that half-typed input stays as it is. It
  // serves the preview and isn't part of what is saved.
  const [testValue, setTestValue] = useState('15.2659');
  // Holds one refused field at a time: the next failed save replaces it.
  const [error, setError] = useState<{ field: keyof AppearanceForm; errorText: string } | null>(null);
  const disabled = dialog.isSaving;

  // An accepted form comes back under a result key; a refused one comes back as field and
  // errorText, which is the shape of the error state. In that case nothing reaches the caller.
  const save = () => {
    const read = readAppearanceForm(form);
    if ('result' in read) onSave(read.result);
    else setError(read);
  };
  // Merges one level deep, into the latest form rather than the one of this render, so two changes
  // in a row both survive: prefix '$' followed by suffix 'pts' leaves both set.
  const change = (changes: Partial<AppearanceForm>) => setForm((current) => ({ ...current, ...changes }));
  // Props shared by the fields that can show a validation error. The message appears under a field
  // only if the error names that field.
  const getFieldProps = (field: 'displayedEntriesNumber' | 'scoreTitle' | 'precision') => ({
    disabled,
    value: form[field],
    errorText: error?.field === field ? error.errorText : undefined,
    // Typing clears this field's error, but emptying the field doesn't, nor does typing in another
    // one: with an error on precision, '2' removes it and '' leaves it.
    onChange(text: string) {
      change({ [field]: text });
      if (text) setError((current) => (current?.field === field ? null : current));
    },
  });
  // Doesn't use change because theme is nested: merging a theme that holds just textColor at the
  // top level would drop the other colors.
  const renderColor = (name: keyof LeaderboardTheme, label: string) => (
    <ColorField
      fullWidth
      disableAlpha
      floatingLabelText={label}
      disabled={disabled}
      color={form.theme[name]}
      onChange={(color) => setForm((current) => ({ ...current, theme: { ...current.theme, [name]: color } }))}
    />
  );
  // Prefix and suffix belong to the custom display. Switching to time hides these fields but
  // leaves their text in the form, so switching back shows it again.
  const renderAffix = (name: 'prefix' | 'suffix', label: string, example: MessageDescriptor) => (
    <TextField
      fullWidth
      floatingLabelFixed
      floatingLabelText={label}
      translatableHintText={example}
      maxLength={10}
      disabled={disabled}
      value={form[name]}
      onChange={(_event, text) => change({ [name]: text })}
    />
  );
  // Chooses between the time format and the prefix, suffix and precision fields, and labels the
  // test value as seconds.
  const isTime = form.display === 'time';
  // TextField passes the event before the text, while this handler takes the text alone, as
  // NumberField passes it. It is therefore taken out of the props and wrapped.
  const { onChange: changeTitle, ...titleField } = getFieldProps('scoreTitle');

  // The CSS length message is worked out at each render: a text of exactly customCssMaxLength
  // characters shows none, one character more does. In the preview, a test value for which
  // readNumber gives no number counts as 0.
  return (
    <SettingsDialog {...dialog} title={t('Leaderboard appearance')} onSave={save}>
      <SettingsSection title={t('Table settings')}>
        <NumberField
          {...getFieldProps('displayedEntriesNumber')}
          {...displayedEntries}
          floatingLabelText={t('Number of entries to display')}
        />
      </SettingsSection>
      <SettingsSection title={t('Visual appearance')}>
        <ResponsiveRowStack noMargin>
          {renderColor('backgroundColor', t('Background color'))}
          {renderColor('textColor', t('Text color'))}
        </ResponsiveRowStack>
        <ResponsiveRowStack noMargin>
          {renderColor('highlightBackgroundColor', t('Highlight background color'))}
          {renderColor('highlightTextColor', t('Highlight text color'))}
        </ResponsiveRowStack>
        <PlaygroundLine />
      </SettingsSection>
      <SettingsSection title={t('Visual appearance (advanced)')}>
        <Checkbox
          label={t('Use custom CSS for the leaderboard')}
          disabled={disabled}
          checked={form.useCustomCss}
          onCheck={(_event, useCustomCss) => change({ useCustomCss })}
        />
        <TextField
          fullWidth
          multiline
          rows={4}
          rowsMax={15}
          floatingLabelText={t('Custom CSS')}
          floatingLabelFixed
          disabled={disabled || !form.useCustomCss}
          value={form.customCss}
          errorText={
            form.customCss.length > customCssMaxLength &&
            t('Custom css value cannot exceed {LEADERBOARD_APPEARANCE_CUSTOM_CSS_MAX_LENGTH} characters.', {
              LEADERBOARD_APPEARANCE_CUSTOM_CSS_MAX_LENGTH: customCssMaxLength,
            })
          }
          onChange={(_event, customCss) => change({ customCss })}
        />
        <PlaygroundLine />
      </SettingsSection>
      <SettingsSection title={t('Score column settings')}>
        <ResponsiveRowStack noMargin>
          <TextField
            {...titleField}
            fullWidth
            floatingLabelFixed
            floatingLabelText={t('Column title')}
            maxLength={20}
            onChange={(_event, text) => changeTitle(text)}
          />
          <SelectField
            fullWidth
            floatingLabelText={t('Score display')}
            disabled={disabled}
            value={form.display}
            onChange={(_event, _index, display) => change({ display: display as AppearanceForm['display'] })}
          >
            <SelectOption value="custom" label={msg('Custom display')} />
            <SelectOption value="time" label={msg('Display as time')} />
          </SelectField>
        </ResponsiveRowStack>
      </SettingsSection>
      <SettingsSection title={t('Settings')}>
        {isTime ? (
          <ColumnStack noMargin>
            <SelectField
              fullWidth
              floatingLabelText={t('Time format')}
              disabled={disabled}
              value={form.timeFormat}
              onChange={(_event, _index, timeFormat) => change({ timeFormat })}
            >
              {Object.keys(leaderboardTimeFormats).map((label) => (
                <SelectOption key={label} value={label} label={label} shouldNotTranslate />
              ))}
            </SelectField>
            <NoticeMessage kind="info">
              {t('To use this formatting, you must send a score expressed in seconds')}
            </NoticeMessage>
          </ColumnStack>
        ) : (
          <ResponsiveRowStack noMargin>
            {renderAffix('prefix', t('Prefix'), msg('Ex: $'))}
            {renderAffix('suffix', t('Suffix'), msg('Ex: coins'))}
            <NumberField
              {...getFieldProps('precision')}
              {...precisions}
              floatingLabelText={t('Round to X decimal point')}
            />
          </ResponsiveRowStack>
        )}
      </SettingsSection>
      <SettingsSection title={t('Preview')}>
        <ResponsiveRowStack noMargin>
          <NumberField
            floatingLabelText={isTime ? t('Test value (in second)') : t('Test value')}
            min={0}
            max={999_999_999}
            disabled={disabled}
            value={testValue}
            onChange={setTestValue}
          />
          <TextField
            fullWidth
            readOnly
            floatingLabelFixed
            floatingLabelText={t('Displayed score')}
            disabled={disabled}
            value={formatScore(readNumber(testValue) ?? 0, getScoreFormatting(form))}
          />
        </ResponsiveRowStack>
      </SettingsSection>
    </SettingsDialog>
  );
}
