/*
 * Renders the branding, background, progress bar and duration settings of the loading screen. The
 * values live in the project's own loading screen and watermark objects, not in React state. Every
 * edit passes through `bind`, which writes to those objects, renders again to read them back, and
 * then tells the parent. Since the project is changed at once, undoing the edits on a cancel is up
 * to the code that opened this editor.
 */
import type { LoadingScreen, Project } from '@core/library';
import { ResourceSelectorWithThumbnail } from '@editor/pickers/resources/ResourceSelectorWithThumbnail';
import { ChoiceField, FlagField, NumberField } from '@editor/properties/valueFields';
import { hexNumberToRgbString, rgbStringToHexNumber } from '@foundation/colors';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { ColorField } from '@ui/fields/ColorField';
import { Column } from '@ui/layout/Column';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

/**
 * The keys are the values written to the project and the texts are only labels, so a key can't be
 * renamed freely.
 */
const logoStyles = {
  light: msg('Light (plain)'),
  'light-colored': msg('Light (colored)'),
  dark: msg('Dark (plain)'),
  'dark-colored': msg('Dark (colored)'),
};

/**
 * As with the logo styles, the keys are what `setPlacement` stores.
 */
const watermarkPlacements = {
  'top-left': msg('Top-left corner'),
  top: msg('Top center'),
  'top-right': msg('Top-right corner'),
  'bottom-left': msg('Bottom-left corner'),
  bottom: msg('Bottom center'),
  'bottom-right': msg('Bottom-right corner'),
};

/** The settings that have a numeric `get…` and `set…`, without these prefixes. */
type NumberSetting = {
  /**
   * Maps each getter to its bare name and everything else to `never`, which vanishes from the
   * union when the type is indexed. `getMinDuration`, which returns a number, gives "MinDuration",
   * while `getBackgroundImageResourceName` returns a text and is left out. The `-?` keeps
   * `undefined` from slipping into the union through optional members.
   */
  [Key in keyof LoadingScreen]-?: Key extends `get${infer Name}`
    ? LoadingScreen[Key] extends () => number
      ? Name
      : never
    : never;
}[keyof LoadingScreen];

interface LoadingScreenEditorProps {
  project: Project;
  onLoadingScreenUpdated(): void;
}

/** Edits the loading screen and the watermark in place, so that a preview shows them. */
export function LoadingScreenEditor({ project, onLoadingScreenUpdated }: LoadingScreenEditorProps) {
  const screen = project.getLoadingScreen();
  const watermark = project.getWatermark();
  // The project objects are changed in place, which React can't notice, so a render has to be
  // requested after each write.
  const forceUpdate = useForceUpdate();
  const isLogoShown = screen.isVarnothLogoShownDuringLoadingScreen();
  const isWatermarkShown = watermark.isVarnothWatermarkShown();
  // Decided on the first render and then kept, because `useState` ignores its argument later on.
  // Without the usage service, the section is there only if the logo or the watermark was shown at
  // the start. Keeping the answer means that turning both off doesn't remove the switches under
  // the user's hands; they are gone only the next time the editor is mounted.
  const [hasBranding] = useState(hasService('usage') || isLogoShown || isWatermarkShown);

  // Pairs a value read during this render with its setter, ready to spread into a field. An equal
  // value is ignored, so the parent isn't told about edits that change nothing. The write comes
  // first because both the new render and the parent's callback may read the project. The comma in
  // `<Value,>` keeps the TSX parser from taking the type parameter for a tag.
  const bind = <Value,>(value: Value, set: (value: Value) => unknown) => ({
    value,
    onChange(newValue: Value) {
      if (newValue === value) return;
      set(newValue);
      forceUpdate();
      onLoadingScreenUpdated();
    },
  });
  // Builds the names of both methods from one setting: "MinDuration" reads with `getMinDuration`
  // and writes with `setMinDuration`. They are called on `screen` itself, so they keep their
  // `this`.
  const bindNumber = (name: NumberSetting) =>
    bind(screen[`get${name}`](), (value) => screen[`set${name}`](value));
  // The project stores a color as a number while the field works with a text, so it is converted
  // in both directions. The comparison in `bind` is made on the numbers, so a different spelling
  // of the same color doesn't count as an edit.
  const renderColor = (name: NumberSetting, label: string) => {
    const { value, onChange } = bindNumber(name);
    return (
      <ColorField
        fullWidth
        disableAlpha
        floatingLabelText={label}
        color={hexNumberToRgbString(value)}
        onChange={(color) => onChange(rgbStringToHexNumber(color))}
      />
    );
  };
  // Bound here and not spread in the markup, since the resource selector calls its value
  // `resourceName`.
  const background = bind(screen.getBackgroundImageResourceName(), (name) =>
    screen.setBackgroundImageResourceName(name),
  );

  return (
    <ColumnStack noMargin>
      {hasBranding && (
        <ColumnStack noMargin>
          <Text size="section-title">{t('Branding')}</Text>
          <ResponsiveRowStack noMargin alignItems="center">
            <Column noMargin expand>
              <FlagField
                {...bind(isLogoShown, (isShown) => screen.showVarnothLogoDuringLoadingScreen(isShown))}
                label={t('Display Varnoth logo at startup (in exported game)')}
              />
            </Column>
            <Column noMargin expand>
              <ChoiceField
                {...bind(screen.getVarnothLogoStyle(), (style) => screen.setVarnothLogoStyle(style))}
                label={t('Varnoth logo style')}
                choices={logoStyles}
                disabled={!isLogoShown}
              />
            </Column>
          </ResponsiveRowStack>
          <ResponsiveRowStack noMargin alignItems="center">
            <Column noMargin expand>
              <FlagField
                {...bind(isWatermarkShown, (isShown) => watermark.showVarnothWatermark(isShown))}
                label={t('Display Varnoth watermark after the game is loaded (in exported game)')}
              />
            </Column>
            <Column noMargin expand>
              <ChoiceField
                {...bind(watermark.getPlacement(), (placement) => watermark.setPlacement(placement))}
                label={t('Varnoth watermark placement')}
                choices={watermarkPlacements}
                disabled={!isWatermarkShown}
              />
            </Column>
          </ResponsiveRowStack>
        </ColumnStack>
      )}
      <Text size="section-title">{t('Loading screen')}</Text>
      <Text size="block-title">{t('Background')}</Text>
      <ResourceSelectorWithThumbnail
        project={project}
        resourceKind="image"
        floatingLabelText={t('Background image')}
        defaultNewResourceName="LoadingScreenBackground"
        resourceName={background.value}
        onChange={background.onChange}
      />
      <ResponsiveRowStack noMargin>
        {renderColor('BackgroundColor', t('Background color'))}
        <NumberField
          {...bindNumber('BackgroundFadeInDuration')}
          label={t('Background fade in duration (in seconds)')}
          step={0.1}
        />
      </ResponsiveRowStack>

      <Text size="block-title">{t('Progress bar')}</Text>
      <FlagField
        {...bind(screen.getShowProgressBar(), (isShown) => screen.setShowProgressBar(isShown))}
        label={t('Show progress bar')}
      />
      <ResponsiveRowStack noMargin>
        <NumberField
          {...bindNumber('ProgressBarMinWidth')}
          label={t('Progress bar minimum width')}
          note={t('In pixels. 0 to ignore.')}
        />
        <NumberField
          {...bindNumber('ProgressBarWidthPercent')}
          label={t('Progress bar width')}
          note={t('As a percent of the game width.')}
          min={1}
          max={100}
        />
        <NumberField
          {...bindNumber('ProgressBarMaxWidth')}
          label={t('Progress bar maximum width')}
          note={t('In pixels. 0 to ignore.')}
        />
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        <NumberField
          {...bindNumber('ProgressBarHeight')}
          label={t('Progress bar height')}
          note={t('In pixels.')}
          min={1}
        />
        {renderColor('ProgressBarColor', t('Progress bar color'))}
      </ResponsiveRowStack>

      <Text size="block-title">{t('Duration')}</Text>
      <NumberField
        {...bindNumber('MinDuration')}
        label={t('Minimum duration of the screen (in seconds)')}
        note={t(
          'When previewing the game in the editor, this duration is ignored (the game preview starts as soon as possible).',
        )}
        step={0.1}
      />
      <ResponsiveRowStack noMargin>
        <NumberField
          {...bindNumber('LogoAndProgressLogoFadeInDelay')}
          label={
            isLogoShown
              ? t('Logo and progress fade in delay (in seconds)')
              : t('Progress fade in delay (in seconds)')
          }
          step={0.1}
        />
        <NumberField
          {...bindNumber('LogoAndProgressFadeInDuration')}
          label={
            isLogoShown
              ? t('Logo and progress fade in duration (in seconds)')
              : t('Progress fade in duration (in seconds)')
          }
          step={0.1}
        />
      </ResponsiveRowStack>
      {isLogoShown && (
        <NoticeMessage kind="info">
          {t('Progress bar fade in delay and duration will be applied to Varnoth logo.')}
        </NoticeMessage>
      )}
    </ColumnStack>
  );
}
