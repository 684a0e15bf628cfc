/*
 * Holds inline styles for the debugger's figures, panes and bars.
 */
import type { CSSProperties } from 'react';

export const monospaceFonts = '"Lucida Console", Monaco, monospace';
/**
 * Gives digits the same width, so that figures line up in columns.
 */
export const figuresStyle: CSSProperties = { fontVariantNumeric: 'tabular-nums' };

/** Fills a docked pane, and lets its content shrink. */
export const paneStyle: CSSProperties = {
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  minWidth: 0,
  minHeight: 0,
};

/**
 * Keeps its height when the column around it runs out of room.
 */
export const bottomBarStyle: CSSProperties = {
  display: 'flex',
  flexShrink: 0,
  alignItems: 'center',
  gap: 8,
  minHeight: 36,
  padding: '0 8px',
  borderTop: '1px solid var(--theme-toolbar-separator-color)',
};
