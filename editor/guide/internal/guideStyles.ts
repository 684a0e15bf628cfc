/*
 * Holds the accent colour, the floating surface and the bare button on which the guide's own
 * components build.
 */
import { styled } from '@mui/material/styles';

export const accent = 'var(--theme-icon-button-selected-background-color)';

/**
 * The const assertion keeps 'fixed' and 'border-box' as literal types, which style objects need
 * when this is spread into them.
 */
export const guideSurface = {
  position: 'fixed',
  boxSizing: 'border-box',
  border: `1px solid ${accent}`,
  background: 'var(--theme-surface-toolbar-background-color)',
  color: 'var(--theme-text-default-color)',
  boxShadow: '0 4px 16px rgb(0 0 0 / 35%)',
  fontSize: 13,
  lineHeight: '18px',
} as const;

/**
 * Setting pointerEvents to auto keeps the buttons clickable inside a parent that lets clicks
 * through.
 */
export const GuideButton = styled('button')({
  padding: 0,
  border: 0,
  borderRadius: 999,
  background: 'none',
  color: 'inherit',
  font: 'inherit',
  cursor: 'pointer',
  pointerEvents: 'auto',
  '&:hover': { backgroundColor: 'var(--theme-hover-background-color)' },
  '&:focus-visible': { outline: `2px solid ${accent}` },
});
