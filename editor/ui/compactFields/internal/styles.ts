import type { CSSObject } from '@mui/material/styles';

/** The box that all compact fields type into. */
export const compactBox: CSSObject = {
  display: 'flex',
  alignItems: 'center',
  flex: 1,
  minWidth: 0,
  boxSizing: 'border-box',
  minHeight: 24,
  borderRadius: 5,
  color: 'var(--theme-text-default-color)',
  backgroundColor: 'var(--theme-text-field-default-background-color)',
  boxShadow: 'inset 0 0 0 1px var(--theme-toolbar-separator-color)',
  '&:hover': { boxShadow: 'inset 0 0 0 1px var(--theme-text-field-hover-border-color)' },
  '&:focus-within': { boxShadow: 'inset 0 0 0 1px var(--theme-text-field-active-border-color)' },
};

/** The two states that every compact field shows. */
export const compactStates: CSSObject = {
  '&.disabled': {
    opacity: 0.5,
    '--theme-text-field-hover-border-color': 'var(--theme-toolbar-separator-color)',
  },
  '&.errored': { '--theme-toolbar-separator-color': 'var(--theme-text-field-default-error)' },
};

export const compactInput: CSSObject = {
  flex: 1,
  width: '100%',
  minWidth: 0,
  boxSizing: 'border-box',
  margin: 0,
  padding: '2px 7px',
  border: 'none',
  outline: 'none',
  font: 'inherit',
  fontSize: 13,
  lineHeight: '18px',
  color: 'inherit',
  background: 'none',
  textOverflow: 'ellipsis',
  caretColor: 'var(--theme-text-field-active-caret-color)',
  '&::placeholder': { color: 'var(--theme-text-field-placeholder-color)', opacity: 1 },
};

export const compactIcon: CSSObject = { fontSize: 16, width: 16, height: 16, opacity: 0.8 };

export const compactError: CSSObject = {
  marginTop: 2,
  fontSize: 12,
  lineHeight: '16px',
  color: 'var(--theme-message-error-color)',
};

export const joinClasses = (...names: Array<string | false | null | undefined>): string =>
  names.filter(Boolean).join(' ');
