import { lighten } from './color';
import type { ThemePalette } from './makePalette';

export interface ThemeIdentity {
  /** Put on the document's body while the theme is in use. */
  rootClassNameIdentifier: string;
  paletteType: 'light' | 'dark';
  /** Fits the editor's own icons to the theme. */
  varnothIconsCSSFilter: string;
}

/** The record that the editor's own components read from `UiThemeContext`. */
export function makeVarnothTheme(styles: ThemePalette, identity: ThemeIdentity) {
  const { paletteType, rootClassNameIdentifier, varnothIconsCSSFilter } = identity;
  return {
    palette: {
      type: paletteType,
      canvasColor: styles.ThemeSurfaceCanvasBackgroundColor,
      alternateCanvasColor: styles.ThemeSurfaceAlternateCanvasBackgroundColor,
      primary: styles.ThemePrimaryColor,
      secondary: styles.ThemeSecondaryColor,
    },
    message: {
      warning: styles.ThemeMessageWarningColor,
      error: styles.ThemeMessageErrorColor,
      valid: styles.ThemeMessageValidColor,
      answer: {
        backgroundColor: styles.ThemeMessageAnswerBackgroundColor,
        borderColor: styles.ThemeMessageAnswerBorderColor,
      },
      hot: {
        backgroundColor: styles.ThemeMessageHotBackgroundColor,
        color: styles.ThemeMessageHotColor,
      },
    },
    surface: { window: { backgroundColor: styles.ThemeSurfaceWindowBackgroundColor } },
    toolbar: {
      backgroundColor: styles.ThemeSurfaceToolbarBackgroundColor,
      separatorColor: styles.ThemeToolbarSeparatorColor,
    },
    swipeableDrawer: { topBar: { pillColor: styles.ThemeSwipeableDrawerTopBarPillColor } },
    text: {
      color: {
        primary: styles.ThemeTextDefaultColor,
        secondary: styles.ThemeTextSecondaryColor,
        disabled: styles.ThemeTextDisabledColor,
      },
      highlighted: { backgroundColor: styles.ThemeTextHighlightedBackgroundColor },
    },
    linearProgress: {
      color: {
        complete: styles.ThemeLinearProgressColorComplete,
        incomplete: styles.ThemeLinearProgressColorIncomplete,
      },
    },
    home: {
      header: { backgroundColor: styles.ThemeHomeHeaderBackgroundColor },
      separator: { color: styles.ThemeHomeSeparatorColor },
    },
    dialog: {
      backgroundColor: styles.ThemeDialogBackgroundColor,
      separator: styles.ThemeDialogSeparatorColor,
    },
    link: { color: { default: styles.ThemeLinkColor, hover: styles.ThemeLinkHoverColor } },
    switch: {
      trackColor: {
        default: styles.ThemeSwitchDefaultTrackColor,
        toggled: styles.ThemeSwitchToggledTrackColor,
        disabled: styles.ThemeSwitchDisabledTrackColor,
      },
      thumbColor: {
        default: styles.ThemeSwitchDefaultThumbColor,
        toggled: styles.ThemeSwitchToggledThumbColor,
        disabled: styles.ThemeSwitchDisabledThumbColor,
      },
    },
    tabs: {
      indicator: { backgroundColor: styles.ThemeTabsIndicatorColor },
      separator: { color: styles.ThemeTabsSeparatorColor },
    },
    dropIndicator: {
      canDrop: styles.ThemeDropIndicatorCanDropColor,
      cannotDrop: styles.ThemeDropIndicatorCannotDropColor,
      border: styles.ThemeDropIndicatorBorderColor,
    },
    example: {
      difficulty: {
        color: {
          simple: styles.ThemeExampleDifficultyColorSimple,
          advanced: styles.ThemeExampleDifficultyColorAdvanced,
          expert: styles.ThemeExampleDifficultyColorExpert,
        },
      },
    },
    closableTabs: {
      fontFamily: styles.VarnothModernFontFamily,
      backgroundColor: styles.ThemeClosableTabsDefaultBackgroundColor,
      textColor: styles.ThemeClosableTabsDefaultColor,
      selectedBackgroundColor: styles.ThemeClosableTabsSelectedBackgroundColor,
      selectedTextColor: styles.ThemeClosableTabsSelectedColor,
      selectedBorderColor: styles.ThemeClosableTabsSelectedBorderColor,
      width: 200,
      height: 30,
      closeButtonWidth: 24,
    },
    imagePreview: {
      backgroundFilter: styles.ThemeImagePreviewBackgroundFilter,
      borderColor: styles.ThemeImagePreviewBorderColor,
      frameBorderColor: styles.ThemeImagePreviewFrameBorderColor,
    },
    list: {
      itemsBackgroundColor: styles.ThemeSurfaceAlternateCanvasLightBackgroundColor,
      hover: { backgroundColor: styles.ThemeListItemHoverBackgroundColor },
    },
    searchBar: {
      backgroundColor: {
        default: styles.ThemeSearchBarDefaultBackgroundColor,
        disabled: styles.ThemeSearchBarDisabledBackgroundColor,
      },
      textColor: {
        default: styles.ThemeSearchBarDefaultTextColor,
        focused: styles.ThemeSearchBarFocusedTextColor,
        disabled: styles.ThemeSearchBarDisabledTextColor,
      },
      borderColor: {
        hovered: styles.ThemeSearchBarHoveredBorderColor,
        focused: styles.ThemeSearchBarFocusedBorderColor,
      },
    },
    listItem: {
      groupBackgroundColor: styles.ThemeSurfaceWindowBackgroundColor,
      groupTextColor: styles.ThemeListItemGroupTextColor,
      deprecatedGroupTextColor: styles.ThemeListItemGroupTextDeprecatedColor,
      separatorColor: styles.ThemeListItemSeparatorColor,
      selectedBackgroundColor: styles.ThemeSelectionBackgroundColor,
      selectedTextColor: styles.ThemeSelectionColor,
      rightIconColor: styles.ThemeRightIconColor,
      selectedRightIconColor: styles.ThemeRightIconColor,
      errorTextColor: styles.ThemeListItemErrorColor,
      selectedErrorBackgroundColor: styles.ThemeListItemErrorColor,
      warningTextColor: styles.ThemeListItemWarningColor,
      selectedWarningBackgroundColor: styles.ThemeListItemWarningColor,
    },
    paper: {
      backgroundColor: {
        dark: styles.ThemeSurfaceCanvasBackgroundColor,
        medium: styles.ThemeSurfaceAlternateCanvasBackgroundColor,
        light: styles.ThemeSurfaceAlternateCanvasLightBackgroundColor,
      },
    },
    soundPlayer: {
      playButton: {
        primary: {
          borderColor: styles.SoundPlayerPlayButtonPrimaryBorderColor,
          backgroundColor: styles.SoundPlayerPlayButtonPrimaryBackgroundColor,
          color: styles.SoundPlayerPlayButtonPrimaryColor,
          hover: {
            backgroundColor: styles.SoundPlayerPlayButtonPrimaryHoverBackgroundColor,
            borderColor: styles.SoundPlayerPlayButtonPrimaryHoverBorderColor,
          },
        },
        secondary: {
          borderColor: styles.SoundPlayerPlayButtonSecondaryBorderColor,
          backgroundColor: styles.SoundPlayerPlayButtonSecondaryBackgroundColor,
          color: styles.SoundPlayerPlayButtonSecondaryColor,
          hover: {
            backgroundColor: styles.SoundPlayerPlayButtonSecondaryHoverBackgroundColor,
            borderColor: styles.SoundPlayerPlayButtonSecondaryHoverBorderColor,
          },
        },
      },
      waveColor: styles.SoundPlayerWaveColor,
      progressColor: styles.SoundPlayerProgressColor,
    },
    notification: { badgeColor: styles.ThemeNotificationBadgeColor },
    emptyMessage: { shadowColor: styles.ThemeMessageEmptyShadowColor },
    iconButton: {
      selectedBackgroundColor: styles.ThemeIconButtonSelectedBackgroundColor,
      selectedColor: styles.ThemeIconButtonSelectedColor,
    },
    uiRootClassName: rootClassNameIdentifier,
    logo: { src: 'android-chrome-192x192.png' },
    varnothIconsCSSFilter,
    chart: {
      fontFamily: styles.VarnothModernFontFamily,
      dataColor1: paletteType === 'dark' ? lighten(styles.ThemePrimaryColor, 0.3) : styles.ThemePrimaryColor,
      textColor: styles.ThemeTextDefaultColor,
      gridColor: styles.ThemeTextDisabledColor,
    },
    statusIndicator: {
      success: styles.ThemeSuccessColor,
      error: styles.ThemeErrorColor,
      warning: styles.ThemeWarningColor,
    },
    credits: { backgroundColor: styles.ThemePrimaryLight, color: styles.ThemePrimaryTextContrastColor },
  };
}

export type VarnothTheme = ReturnType<typeof makeVarnothTheme>;
