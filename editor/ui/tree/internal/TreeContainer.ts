import { keyframes, styled } from '@mui/material/styles';

const wiggle = keyframes({
  '0%, 100%': { transform: 'none' },
  '25%': { transform: 'translateX(4px)' },
  '75%': { transform: 'translateX(-4px)' },
});

/** One style sheet for a whole tree: rows only carry class names, so that they are cheap to render. */
export const TreeContainer = styled('div')({
  position: 'relative',
  containerType: 'inline-size',
  outline: 'none',
  fontSize: 14,
  lineHeight: '20px',
  color: 'var(--theme-text-default-color)',

  '& .scroller': { height: '100%', overflowX: 'hidden', overflowY: 'auto', outline: 'none' },
  '& .rows': { position: 'relative', minHeight: '100%', boxSizing: 'border-box' },
  '& .row': { position: 'absolute', left: 0, right: 0, height: 32 },
  '& .row.withDivider': { boxShadow: 'inset 0 1px var(--theme-list-item-separator-color)' },
  '& .dropIndicator': { position: 'absolute', left: 0, right: 0, zIndex: 1, pointerEvents: 'none' },
  '& .dropIndicator.before': { top: 0 },
  '& .dropIndicator.after': { bottom: 0 },

  '& .rowContainer': {
    position: 'relative',
    display: 'flex',
    alignItems: 'center',
    boxSizing: 'border-box',
    height: '100%',
    margin: '0 4px',
    paddingRight: 2,
    borderRadius: 6,
    overflow: 'hidden',
  },
  '& .rowContainer:hover:not(.informative, .selected)': {
    backgroundColor: 'var(--theme-hover-background-color)',
  },
  '& .rowContainer.selected': {
    color: 'var(--theme-selection-color)',
    // The selection color alone is hardly lighter than the panel.
    backgroundColor:
      'color-mix(in srgb, var(--theme-secondary-color) 20%, var(--theme-selection-background-color))',
  },
  '& .scroller:focus-visible .rowContainer.current': {
    boxShadow: 'inset 0 0 0 1px var(--theme-text-field-active-border-color)',
  },
  // The cursor of a selector is also moved from its search bar, so it shows without the focus.
  '& .rowContainer.cursor': { boxShadow: 'inset 0 0 0 1px var(--theme-text-field-active-border-color)' },
  '& .rowContainer.readyToDrag': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
  '& .rowContainer.canDropInside': {
    boxShadow: 'inset 0 0 0 2px var(--theme-drop-indicator-can-drop-color)',
  },
  '& .rowContainer.cannotDropInside': {
    boxShadow: 'inset 0 0 0 2px var(--theme-drop-indicator-cannot-drop-color)',
  },

  '& .rowContent': { display: 'flex', alignItems: 'center', flex: 1, minWidth: 0, height: '100%', gap: 4 },
  '& .toggle, & .menuButton': {
    display: 'flex',
    flexShrink: 0,
    padding: 2,
    border: 'none',
    borderRadius: 4,
    color: 'inherit',
    background: 'none',
    cursor: 'default',
    opacity: 0.75,
    '&:hover': { opacity: 1, backgroundColor: 'var(--theme-hover-background-color)' },
    '&:disabled': { opacity: 0.35, background: 'none' },
  },
  '& .menuButton': { width: 25, height: 25, alignItems: 'center', justifyContent: 'center' },
  // Three dots. An icon in each row would make a fast scroll stutter.
  '& .menuButton::before': {
    content: '""',
    width: 2.5,
    height: 2.5,
    borderRadius: '50%',
    background: 'currentcolor',
    boxShadow: '0 -4.5px currentcolor, 0 4.5px currentcolor',
  },
  // As wide as the button that folders have there.
  '& .leafSpace': { width: 19, flexShrink: 0 },
  // As wide as the images of other rows.
  '& .folderIcon': { opacity: 0.8, flexShrink: 0, marginInline: 1 },
  '& .itemName': { overflow: 'hidden', whiteSpace: 'nowrap', textOverflow: 'ellipsis', minWidth: 0 },
  // They guide newcomers, who have narrow panels: a second line is better than a cut.
  '& .rootFolder, & .placeholder': {
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: 2,
    whiteSpace: 'normal',
    lineHeight: '15px',
  },
  '& .itemTexts': { display: 'flex', flexDirection: 'column', minWidth: 0 },
  '& .itemDescription': { fontSize: 12, lineHeight: '16px', opacity: 0.75 },
  '& .rootFolder': {
    fontSize: 12,
    // Bolder, small letters lose the dots of their "i".
    fontWeight: 600,
    letterSpacing: '0.02em',
    color: 'var(--theme-list-item-group-text-color)',
  },
  '& .placeholder': { fontSize: 13, fontStyle: 'italic', color: 'var(--theme-text-secondary-color)' },
  // Below the name of their section.
  '& .leafSpace:has(+ .placeholder)': { width: 3 },
  '& .animate': { animation: `${wiggle} 200ms 2 ease-in-out` },
  '& .rowEnd': { display: 'flex', alignItems: 'center', justifyContent: 'flex-end', flexShrink: 0 },
  // Buttons only appear on hover or focus: hundreds of them would be noise.
  '& .row:not(:hover) .menuButton:not(:focus-visible)': { opacity: 0 },
  // Until then, the name has the room. Beside other buttons it stays: they must not move under the pointer.
  '& .row:not(:hover) .menuButton:only-child:not(:focus-visible)': { position: 'absolute' },
  '@container (max-width: 150px)': {
    '& .rowContainer': { margin: 0, paddingRight: 0 },
    '& .leafSpace': { width: 3 },
    '& .menuButton': { width: 14 },
  },

  '& .stickyRows': { position: 'sticky', top: 0, height: 0, zIndex: 1 },
  '& .stickyRows > div': {
    position: 'relative',
    overflow: 'hidden',
    boxShadow: '0 1px 0 var(--theme-list-item-separator-color)',
  },
  '& .stickyRows > div > div': { backgroundColor: 'inherit' },
  '& .stickyRows .row': { backgroundColor: 'inherit' },
  '& .endOfList': { position: 'absolute', right: 0, pointerEvents: 'none' },
});
