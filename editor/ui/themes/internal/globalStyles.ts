import type { CSSObject } from '@emotion/react';
import latinExtended from '@fontsource-variable/schibsted-grotesk/files/schibsted-grotesk-latin-ext-wght-normal.woff2?url';
import latin from '@fontsource-variable/schibsted-grotesk/files/schibsted-grotesk-latin-wght-normal.woff2?url';
import { toKebabCase } from '@foundation/text/dataObjectToProps';
import type { ThemePalette } from './makePalette';
import { selectLists } from './selectLists';

/** `EventSheetActionsColor` becomes `--event-sheet-actions-color`. */
export const customProperties = (styles: ThemePalette) =>
  Object.fromEntries(Object.entries(styles).map(([key, value]) => [`--${toKebabCase(key)}`, value]));

const font = (url: string, unicodeRange: string) => ({
  '@font-face': {
    fontFamily: 'Schibsted Grotesk',
    fontDisplay: 'swap',
    fontWeight: '400 900',
    src: `url(${url}) format('woff2')`,
    unicodeRange,
  },
});

/** Slim, without buttons, and only the thumb is seen. Browsers ignore this where the standard properties are set. */
const scrollbars = (thumb: string, thickness: number, border = 3): CSSObject => ({
  '&::-webkit-scrollbar': { width: thickness, height: thickness },
  '&::-webkit-scrollbar-track, &::-webkit-scrollbar-corner': { background: 'transparent' },
  '&::-webkit-scrollbar-thumb': {
    border: `${border}px solid transparent`,
    borderRadius: 6,
    backgroundClip: 'padding-box',
    backgroundColor: thumb,
  },
  '@supports not selector(::-webkit-scrollbar)': {
    scrollbarWidth: 'thin',
    scrollbarColor: `${thumb} transparent`,
  },
});

const usualScrollbars = scrollbars('var(--theme-text-disabled-color)', 11);

/** The style sheet of every document that shows the editor: the palette as custom properties, and shared classes. */
export const makeGlobalStyles = (styles: ThemePalette, colorScheme: 'light' | 'dark'): CSSObject[] => [
  font(latinExtended, 'U+0100-02BA,U+02BD-02C5,U+02C7-02CC,U+1E00-1E9F,U+1EF2-1EFF,U+2020,U+20A0-20AB'),
  font(latin, 'U+0000-00FF,U+0131,U+0152-0153,U+02BB-02BC,U+02C6,U+02DA,U+02DC,U+2000-206F,U+20AC,U+2122'),
  {
    ':root': customProperties(styles),
    '*': usualScrollbars,
    // On its own: browsers drop the whole rule if they don't know one of its selectors.
    'select::picker(select)': usualScrollbars,
    body: {
      margin: 0,
      fontFamily: 'var(--varnoth-modern-font-family)',
      fontSize: 14,
      lineHeight: '20px',
      WebkitFontSmoothing: 'antialiased',
      color: 'var(--theme-text-default-color)',
      backgroundColor: 'var(--theme-surface-window-background-color)',
      // As in desktop apps, text isn't selectable unless it opts in.
      userSelect: 'none',
    },

    // Animations still end, for those who wait for it.
    '@media (prefers-reduced-motion: reduce)': {
      '*, *::before, *::after': {
        animationDuration: '1ms !important',
        animationIterationCount: '1 !important',
        // Any longer, and what just became visible couldn't take the focus yet.
        transitionDuration: '0s !important',
      },
    },

    // Not on the root: frames of another color scheme would become opaque.
    'input, select, textarea': { colorScheme },

    '::selection': { backgroundColor: 'color-mix(in srgb, var(--varnoth-color-selection) 45%, transparent)' },

    // So thin that a toolbar keeps its height.
    '.almost-invisible-scrollbar': scrollbars(
      'color-mix(in srgb, var(--theme-text-default-color) 12%, transparent)',
      4,
      0,
    ),
    /** Phones: keeps full-screen content clear of notches and rounded corners. */
    '.safe-area-aware-container': {
      paddingTop: 'env(safe-area-inset-top)',
      paddingRight: 'env(safe-area-inset-right)',
      paddingBottom: 'env(safe-area-inset-bottom)',
      paddingLeft: 'env(safe-area-inset-left)',
    },
    // A class, for lists of many: an element of their own would take longer to render.
    '.checkered-background, .checkered::before': {
      content: '""',
      position: 'absolute',
      inset: 0,
      background: 'repeating-conic-gradient(#e6e6e6 0 25%, #fff 0 50%) 0 0 / 16px 16px',
      filter: 'var(--theme-image-preview-background-filter)',
    },
    'img[data-loading]': { opacity: '0 !important' },
    /** Fills its positioned parent. Only pixel art is enlarged: anything else would be blurred. */
    '.fitted-picture': {
      position: 'absolute',
      inset: 0,
      width: '100%',
      height: '100%',
      // Around what stands for a missing picture.
      border: 'none !important',
      objectFit: 'scale-down',
      transition: 'opacity 0.1s',
      pointerEvents: 'none',
      // The latter is what other browsers know.
      '&.pixel-art': { objectFit: 'contain', imageRendering: ['pixelated', 'crisp-edges'] },
    },
    '.text-ellipsis': { overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis' },
    '@keyframes swipe-up-ending': {
      from: { transform: 'translateY(24px)', opacity: 0.4 },
      to: { transform: 'none', opacity: 1 },
    },

    '.vn-markdown': {
      '& a': { color: 'var(--markdown-link-color)' },
      '& blockquote': {
        margin: '8px 0',
        paddingLeft: 12,
        borderLeft: '3px solid var(--markdown-blockquote-border-left-color)',
      },
      '& p': { margin: 0 },
      '& p + p': { marginTop: 10 },
      '& img': { maxWidth: '100%' },
      '& ul, & ol': { margin: '4px 0', paddingLeft: 20 },
      '& code': { fontFamily: 'Monaco, "Courier New", monospace' },
      // A block of code is one box, not one for each line.
      '& :not(pre) > code, & > code, & pre': {
        background: 'rgba(179, 179, 179, 0.24)',
        border: '1px solid rgba(145, 145, 145, 0.46)',
        padding: '2px 4px',
        borderRadius: 4,
      },
      '& pre': { padding: '6px 10px', margin: '8px 0', overflowX: 'auto' },
      '& table': { borderCollapse: 'collapse' },
      '& td, & th': { padding: '4px 8px', border: '1px solid var(--table-border-color)' },
      '&.text-ellipsis': { display: 'block' },
    },
    '.vn-markdown.standalone-text-container': {
      '& > *': { marginTop: 0, marginBottom: 0 },
      '& > * + *': { marginTop: 10 },
    },
    '.generated-list-item': { margin: 0, '& p': { margin: 0 } },
  },
  selectLists,
];
