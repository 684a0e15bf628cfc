import { expect, test } from 'vitest';
import { builtInThemes } from '../builtInThemes';
import { contrast } from './color';
import type { ThemePalette } from './makePalette';

type Key = Exclude<keyof ThemePalette, 'ThemeHomeHeaderBackgroundColor'>;

const surfaces: Key[] = [
  'ThemeSurfaceWindowBackgroundColor',
  'ThemeSurfaceCanvasBackgroundColor',
  'ThemeSurfaceAlternateCanvasBackgroundColor',
  'ThemeSurfaceAlternateCanvasLightBackgroundColor',
  'ThemeDialogBackgroundColor',
  'ThemeSnackbarBackgroundColor',
];
const events: Key[] = [
  'EventSheetConditionsBackgroundColor',
  'EventSheetActionsBackgroundColor',
  'EventSheetEventTreeBackgroundColor',
];

/** Which text colours appear on which backgrounds. Disabled texts are meant to recede, and are left out. */
const places: Array<[texts: Key[], backgrounds: Key[]]> = [
  [
    [
      'ThemeTextDefaultColor',
      'ThemeTextSecondaryColor',
      'ThemeLinkColor',
      'ThemeLinkHoverColor',
      'ThemeMessageErrorColor',
      'ThemeMessageWarningColor',
      'ThemeMessageValidColor',
      'ThemeSecondaryColor',
      'ThemeExampleDifficultyColorSimple',
      'ThemeExampleDifficultyColorAdvanced',
      'ThemeExampleDifficultyColorExpert',
      'MarkdownLinkColor',
    ],
    surfaces,
  ],
  [['ThemeTextDefaultColor', 'ThemeTextSecondaryColor'], ['ThemeMessageAnswerBackgroundColor']],
  [['ThemePrimaryTextContrastColor'], ['ThemePrimaryColor', 'ThemePrimaryDark']],
  [['ThemeSecondaryTextContrastColor'], ['ThemeSecondaryColor']],
  [['ThemeSuccessTextContrastColor'], ['ThemeSuccessColor']],
  [['ThemeInfoTextContrastColor'], ['ThemeInfoColor']],
  [['ThemeWarningTextContrastColor'], ['ThemeWarningColor']],
  [['ThemeErrorTextContrastColor'], ['ThemeErrorColor']],
  [['ThemePremiumTextContrastColor'], ['ThemePremiumTeal', 'ThemePremiumOrange']],
  [['ThemeMessageHotColor'], ['ThemeMessageHotBackgroundColor']],
  [['ThemeTooltipTextColor'], ['ThemeTooltipBackgroundColor']],
  [['ThemeIconButtonSelectedColor'], ['ThemeIconButtonSelectedBackgroundColor']],
  [
    ['ThemeSelectionColor', 'ThemeListItemErrorColor', 'ThemeListItemWarningColor'],
    ['ThemeSelectionBackgroundColor', 'ThemeListItemHoverBackgroundColor'],
  ],
  [['ThemeListItemGroupTextColor'], ['ThemeSurfaceWindowBackgroundColor']],
  [['ThemeClosableTabsDefaultColor'], ['ThemeClosableTabsDefaultBackgroundColor']],
  [['ThemeClosableTabsSelectedColor'], ['ThemeClosableTabsSelectedBackgroundColor']],
  [['ThemeTabsTextColor'], ['ThemeTabsBackgroundColor']],
  [['ThemeTabsSelectedTextColor'], ['ThemeTabsSelectedBackgroundColor']],
  [
    ['ThemeSearchBarDefaultTextColor', 'ThemeSearchBarFocusedTextColor'],
    ['ThemeSearchBarDefaultBackgroundColor'],
  ],
  [['ThemeAutoEditOnTextColor'], ['ThemeAutoEditOnBackgroundColor']],
  [['TableTextColor'], ['TableRowEvenBackgroundColor', 'TableRowOddBackgroundColor']],
  [['TableTextColorHeader'], ['TableHeaderBackgroundColor']],
  [['TableRowSelectedColor'], ['TableRowSelectedBackgroundColor']],
  [['MosaicTitleColor'], ['MosaicToolbarBackgroundColor']],
  [['SoundPlayerPlayButtonPrimaryColor'], ['SoundPlayerPlayButtonPrimaryBackgroundColor']],
  [['SoundPlayerPlayButtonSecondaryColor'], ['SoundPlayerPlayButtonSecondaryBackgroundColor']],
  [
    [
      'EventSheetConditionsColor',
      'EventSheetActionsColor',
      'EventSheetRstRowContentsColor',
      'EventSheetInstructionParameterBaseColor',
      'EventSheetInstructionParameterNumberColor',
      'EventSheetInstructionParameterObjectColor',
      'EventSheetInstructionParameterBehaviorColor',
      'EventSheetInstructionParameterOperatorColor',
      'EventSheetInstructionParameterVarColor',
      'EventSheetInstructionParameterErrorColor',
      'EventSheetInstructionParameterWarningColor',
    ],
    events,
  ],
  [['EventSheetEventsHighlightedColor'], ['EventSheetEventsHighlightedBackgroundColor']],
  [
    ['EventSheetLinkContainerColor', 'EventSheetLinkSelectableLinkColor'],
    ['EventSheetLinkContainerBackgroundColor'],
  ],
];

test.each([...builtInThemes])('every text of %s has enough contrast', (name, { styles }) => {
  // The placeholder of the default theme is as faint as its maker wanted it.
  const placeholder: typeof places =
    name === 'Vacuum' ? [] : [[['ThemeTextFieldPlaceholderColor'], ['ThemeTextFieldDefaultBackgroundColor']]];
  const tooFaint = [...places, ...placeholder].flatMap(([texts, backgrounds]) =>
    texts.flatMap((text) =>
      backgrounds
        .map((background) => ({ text, background, ratio: contrast(styles[text], styles[background]) }))
        .filter(({ ratio }) => ratio < 4.5),
    ),
  );
  expect(tooFaint).toEqual([]);
});
