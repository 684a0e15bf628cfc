import type { CSSObject } from '@emotion/react';
import { floatingShadow } from '../../constants';

/** With `:root`, these rules win over those of the components. */
const field = ':root select:not([multiple])';
const highlight = (color: string) => ({ backgroundImage: `linear-gradient(${color} 0 0)` });

/** The lists of native selects look like the editor's menus, where the browser allows that. */
export const selectLists: CSSObject = {
  '@supports (appearance: base-select)': {
    // Newer than the types.
    [`${field}, ${field}::picker(select)`]: { appearance: 'base-select' as 'auto' },
    // Fields have their own size and arrow.
    [field]: {
      minInlineSize: 0,
      minBlockSize: 0,
      // The chosen text stays on one line. Browsers end it with an ellipsis only in such a box.
      display: '-webkit-box',
      WebkitBoxOrient: 'vertical',
      WebkitLineClamp: 1,
      overflow: 'hidden',
      wordBreak: 'break-all',
    },
    'select::picker-icon, option::checkmark': { display: 'none' },
    'select::picker(select)': {
      boxSizing: 'border-box',
      // Below the field if some options have room there, else above it. Over it, a double click would choose one.
      positionTryOrder: 'normal',
      minHeight: 'calc-size(max-content, min(size, 150px))',
      maxHeight: 'calc-size(stretch, min(size, 420px))',
      maxWidth: 'calc(100vw - 16px)',
      margin: '5px 0',
      padding: '8px 0',
      border: 'none',
      borderRadius: 8,
      boxShadow: floatingShadow,
      font: '400 14px/20px var(--varnoth-modern-font-family)',
      textAlign: 'start',
      wordBreak: 'normal',
      color: 'var(--theme-text-default-color)',
      backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
      // Chromium doesn't draw what an opaque list covers. For a canvas below a large one, it takes the wrong part.
      opacity: 0.999,
    },
    // The indent puts its label in line with the options.
    'select optgroup': { textIndent: 8, fontWeight: 400, color: 'var(--theme-text-secondary-color)' },
    [`${field} option`]: {
      textIndent: 0,
      minBlockSize: 0,
      whiteSpace: 'normal',
      padding: '6px 16px',
      outline: 'none',
      color: 'var(--theme-text-default-color)',
      // Options have a colour of their own for browsers that show the system's lists.
      backgroundColor: 'transparent !important',
      '&:enabled:hover, &:focus-visible': highlight('var(--theme-hover-background-color)'),
      '&:checked': highlight('color-mix(in srgb, var(--theme-secondary-color) 30%, transparent)'),
      '&:disabled': { color: 'var(--theme-text-disabled-color) !important' },
    },
  },
};
