/*
 * Styles the parts of the pane layout by class name from their common container. Tiles are placed
 * absolutely; their percentages come inline from the component that renders them, and their
 * padding counts within the width, so neighbors meet without overlapping. The colors are mostly
 * CSS variables, so a theme can change them without new styles.
 */
import { styled } from '@mui/material/styles';

/**
 * A split handle is 8 pixels thick but shifted back by 4, so it is centered on the border, and its
 * inset of 3 leaves a line of 2 pixels. A row split lies between panes side by side, hence its
 * upright bar. touchAction keeps a finger on the handle from scrolling the page. With docking, the
 * drop places within tiles are hidden, while the outer one, a direct child of the container, stays
 * visible. The zero minimum sizes let a window shrink below the size of its content.
 */
export const MosaicContainer = styled('div')({
  position: 'relative',
  width: '100%',
  height: '100%',
  overflow: 'hidden',
  '&.opaque': { backgroundColor: 'var(--mosaic-layout-background-color)' },
  // What is below only shows through, and gets the pointer, in panes without a title bar.
  '&:not(.opaque) > .mosaic-tile:has(.mosaic-window-toolbar)': {
    backgroundColor: 'var(--mosaic-layout-background-color)',
    pointerEvents: 'auto',
  },

  '& > .mosaic-tile': { position: 'absolute', display: 'flex', padding: 1, boxSizing: 'border-box' },
  '& .mosaic-window': {
    position: 'relative',
    display: 'flex',
    flexDirection: 'column',
    flex: 1,
    minWidth: 0,
    minHeight: 0,
    overflow: 'hidden',
  },
  '& .mosaic-window-toolbar': {
    display: 'flex',
    alignItems: 'center',
    flexShrink: 0,
    height: 32,
    paddingLeft: 12,
    borderBottom: '1px solid var(--mosaic-layout-border-color)',
    backgroundColor: 'var(--mosaic-toolbar-background-color)',
  },
  '& .mosaic-window-title': {
    flex: 1,
    overflow: 'hidden',
    whiteSpace: 'nowrap',
    textOverflow: 'ellipsis',
    fontSize: 13,
    fontWeight: 600,
    lineHeight: '32px',
    color: 'var(--mosaic-title-color)',
  },
  '& .mosaic-window-body': {
    position: 'relative',
    display: 'flex',
    flex: 1,
    minHeight: 0,
    overflow: 'hidden',
  },
  // Panels that bring no background of their own have that of the others.
  '& .mosaic-window-toolbar ~ .mosaic-window-body': {
    backgroundColor: 'var(--theme-surface-canvas-background-color)',
  },
  // Off screen but rendered: it is cloned as the drag preview.
  '& .mosaic-preview': {
    position: 'absolute',
    left: -10000,
    width: 240,
    height: 140,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
    boxShadow: '0 0 0 1px var(--mosaic-layout-border-color)',
  },

  '& > .mosaic-split': {
    position: 'absolute',
    zIndex: 1,
    touchAction: 'none',
    pointerEvents: 'auto',
    '&::after': { content: '""', position: 'absolute', backgroundColor: 'var(--mosaic-layout-border-color)' },
    '&:hover::after, &:focus-visible::after, &.resizing::after': {
      backgroundColor: 'var(--theme-secondary-color)',
    },
    '&:focus-visible': { outline: 'none' },
  },
  '& > .mosaic-split.row': {
    width: 8,
    marginLeft: -4,
    cursor: 'ew-resize',
    '&::after': { inset: '0 3px', width: 2 },
  },
  '& > .mosaic-split.column': {
    height: 8,
    marginTop: -4,
    cursor: 'ns-resize',
    '&::after': { inset: '3px 0', height: 2 },
  },
  '& .mosaic-drop-place': {
    position: 'absolute',
    zIndex: 2,
    pointerEvents: 'none',
    borderRadius: 6,
    border: '2px solid var(--theme-drop-indicator-can-drop-color)',
    backgroundColor: 'color-mix(in srgb, var(--theme-drop-indicator-can-drop-color) 15%, transparent)',
  },
  '&.docking > .mosaic-tile .mosaic-drop-place': { display: 'none' },
});
