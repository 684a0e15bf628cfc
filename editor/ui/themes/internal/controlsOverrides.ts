import { type ControlsOverrides, greyButton } from './baseControlsOverrides';

interface RoundedColors {
  /** Fill of buttons, and their fill under the pointer. */
  raised: string;
  hover: string;
  /** Outline of floating surfaces. */
  hairline: string;
  /** Text of buttons. */
  ink: string;
}

/** Pill-shaped buttons without frames, and rounder surfaces: for themes that pass it as their overrides. */
export function roundedControlsOverrides({ raised, hover, hairline, ink }: RoundedColors): ControlsOverrides {
  const outline = { boxShadow: `0 0 0 1px ${hairline}` };
  const small = { fontWeight: 500, padding: '4px 14px' };
  const large = { padding: '10px 24px', fontSize: 15 };
  return {
    components: {
      MuiButton: {
        styleOverrides: {
          root: {
            borderRadius: 999,
            fontWeight: 500,
            letterSpacing: 0,
            '--text-button-side': '18px',
            paddingLeft: 18,
            paddingRight: 18,
            '&.MuiButton-contained': {
              boxShadow: 'none',
              padding: '7px 18px',
              '&:hover, &:active': { boxShadow: 'none' },
            },
            [greyButton]: {
              color: ink,
              '--variant-containedBg': raised,
              '&:hover': { '--variant-containedBg': hover },
            },
            '&.MuiButton-outlined': { border: '1px solid transparent', padding: '7px 18px' },
            '&.MuiButton-outlined:not(.Mui-disabled)': {
              color: ink,
              backgroundColor: raised,
              borderColor: 'transparent',
              '&:hover': { backgroundColor: hover },
            },
            '&.MuiButton-sizeSmall': { fontWeight: 500 },
            '&.MuiButton-outlined.MuiButton-sizeSmall, &.MuiButton-contained.MuiButton-sizeSmall': small,
            '&.MuiButton-outlined.MuiButton-sizeLarge, &.MuiButton-contained.MuiButton-sizeLarge': large,
          },
        },
      },
      MuiPaper: { styleOverrides: { rounded: { borderRadius: 12 } } },
      MuiDialog: {
        styleOverrides: {
          paper: { borderRadius: 20, ...outline },
          paperFullScreen: { borderRadius: 0, border: 'none' },
        },
      },
      MuiPopover: { styleOverrides: { paper: outline } },
      MuiMenu: { styleOverrides: { paper: outline } },
      MuiTooltip: { styleOverrides: { tooltip: { borderRadius: 8 } } },
      MuiTab: { styleOverrides: { textColorPrimary: { fontWeight: 500, letterSpacing: 0 } } },
    },
  };
}

/** The smaller texts of small windows. What isn't said here stays as in larger ones. */
export const mobileTypographyOverrides: ControlsOverrides = {
  typography: {
    h1: { fontSize: '29px', lineHeight: '32px' },
    h2: { fontSize: '24px', lineHeight: '32px' },
    h3: { fontSize: '20px', lineHeight: '30px' },
    h4: { fontSize: '16px', lineHeight: '24px' },
    h5: { fontSize: '14px', lineHeight: '20px' },
    h6: { fontWeight: 600 },
    body1: { fontSize: '14px', lineHeight: '20px', fontWeight: 400, letterSpacing: '0.01em' },
    caption: { fontSize: '12px', lineHeight: '16px', fontWeight: 400, letterSpacing: '0.02em' },
  },
};

const rightToLeft = { direction: 'rtl' } as const;

export const rightToLeftOverrides: ControlsOverrides = {
  components: {
    MuiTypography: { styleOverrides: { root: rightToLeft } },
    MuiInput: { styleOverrides: { root: rightToLeft } },
    MuiTab: { styleOverrides: { root: rightToLeft } },
    MuiFormControlLabel: { styleOverrides: { root: rightToLeft } },
    MuiTextField: { styleOverrides: { root: rightToLeft } },
    MuiButton: { styleOverrides: { root: rightToLeft } },
  },
};

export const rightToLeftLanguages = ['he_IL', 'ar_SA', 'az_AZ', 'ms_MY', 'fa_IR', 'ur_PK'];
