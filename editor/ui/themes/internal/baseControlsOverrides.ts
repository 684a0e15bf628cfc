import type { ThemeOptions } from '@mui/material/styles';
import type { ThemePalette } from './makePalette';

/**
 * A view has one filled button. Where a dialog has its own below, and in docked panels, the others are as grey as ordinary
 * ones, unless they are all that an empty place offers.
 */
export const greyButton = [
  '&.MuiButton-contained.MuiButton-colorInherit:not(.Mui-disabled)',
  '&.MuiButton-contained.MuiButton-colorPrimary:not(.Mui-disabled, [aria-pressed="true"]):where(.dialog-content:has(> .dialog-actions .MuiButton-colorPrimary) > .dialog-body *, .mosaic-window-body *):not(:where(.main-action *))',
].join(', ');

export type ControlsOverrides = Pick<ThemeOptions, 'typography' | 'components'>;

/** Applies the editor's sizes and palette to every Material UI control. */
export function buildBaseControlsOverrides(styles: ThemePalette): ControlsOverrides {
  const text = styles.ThemeTextDefaultColor;
  /** In option lists, focus looks the same as hover. */
  const highlighted = `color-mix(in srgb, ${text} 8%, transparent)`;
  const tooltipText = { color: styles.ThemeTooltipTextColor };

  return {
    typography: {
      h1: { fontSize: '44px', lineHeight: '56px', fontWeight: 900, letterSpacing: '0.01em' },
      h2: { fontSize: '33px', lineHeight: '40px', fontWeight: 700 },
      h3: { fontSize: '25px', lineHeight: '32px', fontWeight: 700 },
      h4: { fontSize: '19px', lineHeight: '24px', fontWeight: 700, letterSpacing: '0.01em' },
      h5: { fontSize: '14px', lineHeight: '20px', fontWeight: 700, letterSpacing: '0.02em' },
      h6: { fontWeight: 600 },
      body1: { fontSize: '14px', lineHeight: '20px', fontWeight: 400, letterSpacing: '0.01em' },
      caption: { fontSize: '12px', lineHeight: '16px', fontWeight: 400, letterSpacing: '0.02em' },
    },
    components: {
      // Desktop controls keep the arrow cursor: the hand is for links.
      MuiButtonBase: {
        styleOverrides: {
          root: {
            cursor: 'default',
            // The outline is enough to show the focus.
            '& .MuiTouchRipple-ripplePulsate': { display: 'none' },
          },
        },
      },
      MuiButton: {
        styleOverrides: {
          root: {
            borderRadius: 8,
            textTransform: 'none',
            fontWeight: 600,
            letterSpacing: '0.3px',
            '&.MuiButton-outlined:not(.Mui-disabled)': { borderColor: text },
            // As high as an outlined button beside it.
            '&.MuiButton-contained': { border: '1px solid transparent' },
            '&.MuiButton-sizeSmall': { fontSize: '12px' },
            // Not larger than the label.
            '& .MuiSvgIcon-fontSizeMedium': { fontSize: '15px' },
            [greyButton]: {
              // Not the separators of a filled group.
              borderColor: 'transparent',
              color: text,
              '--variant-containedBg': styles.ThemeSurfaceAlternateCanvasLightBackgroundColor,
              '&:hover': { '--variant-containedBg': styles.EventSheetRstLineBackgroundColor },
            },
          },
        },
      },
      MuiIconButton: {
        styleOverrides: {
          root: { color: text, '&.MuiIconButton-sizeSmall .MuiSvgIcon-fontSizeMedium': { fontSize: '18px' } },
          colorInherit: { color: 'inherit' },
        },
      },
      MuiSvgIcon: { styleOverrides: { fontSizeSmall: { fontSize: '15px' } } },

      MuiInput: {
        styleOverrides: {
          input: { padding: 0, paddingBottom: 3 },
          multiline: { padding: 0, paddingBottom: 3 },
          underline: { '&::before': { borderBottom: `1px solid ${styles.InputBorderBottomColor}` } },
        },
      },
      // A filled field is a plain box: its border shows hover and focus.
      MuiFilledInput: {
        styleOverrides: {
          root: {
            borderRadius: 6,
            overflow: 'hidden',
            '&, &:hover, &.Mui-focused, &.Mui-disabled': {
              backgroundColor: styles.ThemeTextFieldDefaultBackgroundColor,
            },
          },
          underline: {
            boxShadow: `inset 0 0 0 1px ${styles.ThemeToolbarSeparatorColor}`,
            '&::before, &::after': { display: 'none' },
            '&:hover': { boxShadow: `inset 0 0 0 1px ${styles.ThemeTextFieldHoverBorderColor}` },
            '&.Mui-focused': { boxShadow: `inset 0 0 0 1px ${styles.ThemeTextFieldActiveBorderColor}` },
            '&.Mui-error': { boxShadow: `inset 0 0 0 1px ${styles.ThemeTextFieldDefaultError}` },
            '&.Mui-error.Mui-focused': { boxShadow: `inset 0 0 0 1px ${styles.ThemeTextFieldActiveError}` },
          },
        },
      },
      MuiInputBase: {
        styleOverrides: {
          input: {
            textOverflow: 'ellipsis',
            '&::placeholder': { color: styles.ThemeTextFieldPlaceholderColor, opacity: 1 },
            caretColor: styles.ThemeTextFieldActiveCaretColor,
            // Names are shown in fields that can't be changed, and have to be read.
            '&.Mui-disabled': { opacity: 1, WebkitTextFillColor: styles.ThemeTextSecondaryColor },
          },
        },
      },
      MuiNativeSelect: { styleOverrides: { icon: { fontSize: 18, top: 'calc(50% - 9px)' } } },
      MuiFormHelperText: {
        styleOverrides: { root: { '&.Mui-error': { color: styles.ThemeMessageErrorColor } } },
      },
      MuiFormLabel: {
        styleOverrides: {
          root: {
            '&.Mui-disabled': { color: styles.ThemeTextSecondaryColor },
            '&.Mui-focused': { color: styles.ThemeSecondaryColor },
            '&.Mui-error': { color: styles.ThemeMessageErrorColor },
          },
        },
      },
      MuiFormControl: { styleOverrides: { marginDense: { marginTop: 0, marginBottom: 0 } } },
      MuiCheckbox: {
        styleOverrides: {
          root: {
            marginTop: -9,
            marginBottom: -9,
            '&:is(.Mui-checked, .MuiCheckbox-indeterminate)': { color: styles.ThemeSecondaryColor },
            '&.Mui-disabled': { color: styles.ThemeTextDisabledColor },
          },
        },
      },
      MuiAutocomplete: {
        styleOverrides: {
          paper: { backgroundColor: styles.ThemeSurfaceAlternateCanvasBackgroundColor },
          listbox: {
            '& .MuiAutocomplete-option': {
              minHeight: 35,
              '&.Mui-focused, &.Mui-focusVisible': { outline: 'none', backgroundColor: highlighted },
            },
          },
        },
      },

      MuiAppBar: {
        styleOverrides: {
          colorPrimary: {
            backgroundColor: styles.MosaicToolbarBackgroundColor,
            color: styles.MosaicTitleColor,
          },
        },
      },
      MuiTabs: {
        styleOverrides: {
          root: { height: 28, minHeight: 28, backgroundColor: styles.ThemeTabsBackgroundColor },
        },
      },
      MuiTab: {
        styleOverrides: {
          root: { paddingTop: 4, paddingBottom: 4, height: 28, minHeight: 28 },
          textColorPrimary: {
            color: `${styles.ThemeTabsTextColor} !important`,
            backgroundColor: styles.ThemeTabsBackgroundColor,
            textTransform: 'none',
            fontWeight: 600,
            minWidth: 130,
            maxWidth: 350,
            letterSpacing: '0.3px',
            '&.Mui-selected': {
              color: `${styles.ThemeTabsSelectedTextColor} !important`,
              backgroundColor: styles.ThemeTabsSelectedBackgroundColor,
            },
          },
        },
      },

      MuiListItem: {
        styleOverrides: {
          root: { '& > .MuiListItemButton-root:not(:last-child)': { paddingRight: 40 } },
          padding: {
            '&.MuiListItem-gutters': { paddingLeft: 16, paddingRight: 16 },
            '&:has(> .MuiListItemSecondaryAction-root)': { paddingRight: 40 },
          },
          gutters: { '&:not(.MuiListItem-padding)': { paddingLeft: 0, paddingRight: 0 } },
        },
      },
      MuiListItemButton: {
        styleOverrides: {
          root: {
            margin: '0 4px',
            borderRadius: 6,
            '&:hover': { backgroundColor: styles.ThemeHoverBackgroundColor },
            '&.Mui-selected, &.Mui-selected:hover': {
              color: styles.ThemeSelectionColor,
              backgroundColor: styles.ThemeSelectionBackgroundColor,
            },
          },
          gutters: { paddingLeft: 12, paddingRight: 12 },
        },
      },
      MuiListItemIcon: { styleOverrides: { root: { color: text, minWidth: 0, paddingRight: 8 } } },
      MuiListItemSecondaryAction: { styleOverrides: { root: { right: 4 } } },
      MuiTableCell: { styleOverrides: { sizeSmall: { paddingTop: 0, paddingBottom: 0 } } },
      MuiMenu: {
        styleOverrides: {
          paper: { backgroundColor: styles.ThemeSurfaceAlternateCanvasLightBackgroundColor },
        },
      },

      MuiMenuItem: {
        styleOverrides: {
          root: {
            '&:hover, &.Mui-focusVisible': { outline: 'none', backgroundColor: highlighted },
          },
        },
      },

      MuiDialogTitle: { styleOverrides: { root: { padding: 8 } } },
      MuiDialogContent: {
        styleOverrides: { root: { padding: 8, '&:first-of-type': { paddingTop: 8 } } },
      },
      // The theme has a colour for each elevation, so Material UI's overlay is turned off.
      MuiPaper: { styleOverrides: { root: { backgroundImage: 'none' }, rounded: { borderRadius: 8 } } },
      MuiAccordion: {
        styleOverrides: {
          root: {
            margin: '5px',
            '&.Mui-expanded': { margin: '5px' },
            '&.Mui-expanded:first-of-type': { marginTop: 5 },
            '&:not(:last-child)': { borderBottom: 0 },
            '&::before': { display: 'none' },
          },
        },
      },
      MuiAccordionSummary: {
        styleOverrides: {
          root: { '&.Mui-expanded': { minHeight: 0 } },
          content: { margin: 0, '&.Mui-expanded': { margin: 0 } },
          expandIconWrapper: { padding: 0 },
        },
      },
      MuiAccordionDetails: { styleOverrides: { root: { padding: 8 } } },
      MuiCardHeader: { styleOverrides: { root: { padding: 0 }, content: { flexGrow: 0 } } },
      MuiSnackbarContent: {
        styleOverrides: {
          root: {
            backgroundColor: styles.ThemeSnackbarBackgroundColor,
            border: `1px solid ${styles.ThemeSnackbarBorderColor}`,
          },
          message: { color: text },
        },
      },
      MuiTooltip: {
        // They lie over what is next to their button, which must stay within reach.
        defaultProps: { disableInteractive: true },
        styleOverrides: {
          tooltip: {
            fontSize: 12,
            backgroundColor: styles.ThemeTooltipBackgroundColor,
            // Light ones are on light surfaces.
            boxShadow: '0 1px 6px rgb(0 0 0 / 30%)',
            ...tooltipText,
            '& .MuiTypography-root, & .MuiChip-root, & .MuiChip-icon': tooltipText,
            '& .MuiChip-outlined': { borderColor: styles.ThemeTooltipTextColor },
          },
        },
      },
    },
  };
}
