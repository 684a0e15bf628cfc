/*
 * Styles the scrolling frame of the instances table. The table parts are plain blocks and each row
 * is a grid of its own, so header and body only line up because they share one column template.
 * The body includes its padding in its height, as the list relies on when it pads for skipped
 * rows.
 */
import { styled } from '@mui/material/styles';

/**
 * InstancesList computes the scroll height and the padding from this number, so rows must really
 * be this high. Two pixels more would put row 1000 about 2000 pixels off.
 */
export const instanceRowHeight = 32;
/**
 * Given to the header buttons too, so that they fill the row.
 */
const headerHeight = 30;

/** Scrolls both ways, under a header that stays. */
export const InstancesTable = styled('div')({
  flex: 1,
  minHeight: 0,
  overflow: 'auto',
  fontSize: 13,
  color: 'var(--theme-text-default-color)',
  '& table, & thead, & tbody': { display: 'block', minWidth: 400 },
  '& thead': {
    position: 'sticky',
    // Chromium leaves a gap in the game of the 3D view, elsewhere on the screen, if the header has square corners.
    borderRadius: 1,
    top: 0,
    zIndex: 1,
    backgroundColor: 'var(--mosaic-toolbar-background-color)',
  },
  '& tbody': { boxSizing: 'border-box' },
  '& tr': {
    display: 'grid',
    gridTemplateColumns: 'minmax(80px, 3.5fr) repeat(4, minmax(46px, 1fr)) minmax(50px, 2fr) 36px 36px',
    alignItems: 'center',
    height: instanceRowHeight,
    paddingLeft: 4,
  },
  '& thead tr': { height: headerHeight },
  '& th, & td': { padding: '0 4px', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  '& th button, & td:first-of-type button': {
    width: '100%',
    padding: 0,
    border: 0,
    background: 'none',
    color: 'inherit',
    font: 'inherit',
    textAlign: 'inherit',
  },
  '& th button': {
    display: 'flex',
    alignItems: 'center',
    gap: 2,
    height: headerHeight,
    color: 'var(--theme-text-secondary-color)',
    cursor: 'pointer',
    '& svg': { fontSize: 16 },
  },
  '& .secondary': { color: 'var(--theme-text-secondary-color)', fontVariantNumeric: 'tabular-nums' },
  '& .button': { padding: 0 },
  '& .odd': { backgroundColor: 'color-mix(in srgb, currentColor 4%, transparent)' },
  '& tbody tr:hover': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
  '& tbody tr[aria-selected="true"]': {
    backgroundColor: 'var(--theme-selection-background-color)',
    '& td': { color: 'var(--theme-selection-color)' },
  },
});
