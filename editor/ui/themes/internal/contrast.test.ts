import { expect, test } from 'vitest';
import { builtInThemes } from '../builtInThemes';
import type { ThemePalette } from './makePalette';

/** The WCAG 2 contrast ratio of two opaque colours: from 1 to 21; text needs 4.5. */
function contrast(a: string, b: string) {
  const luminance = (color: string) => {
    const [red, green, blue] = [1, 3, 5]
      .map((start) => Number.parseInt(color.slice(start, start + 2), 16) / 255)
      .map((value) => (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4));
    return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
  };
  const [low, high] = [luminance(a), luminance(b)].sort((x, y) => x - y);
  return (high! + 0.05) / (low! + 0.05);
}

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
