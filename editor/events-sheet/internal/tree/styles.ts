/** The style sheet of the tree. Rows use plain class names: they cost nothing to render. */
import { type CSSObject, styled } from '@mui/material/styles';

/**
 * Refers to a custom property, so `color('conditions')` becomes
 * `var(--event-sheet-conditions-color)`. A theme changes colors by setting the properties, and
 * these rules stay as they are. There is no fallback value.
 */
const color = (name: string) => `var(--event-sheet-${name}-color)`;
/**
 * Returns a style object and not a string, so it can be a whole rule or be spread into one that
 * has more properties.
 */
const parameterColor = (name: string) => ({ color: color(`instruction-parameter-${name}`) });
const accent = color('instruction-parameter-base');
/**
 * Mixes with transparency and not with a background: `tint(accent, 8)` is the accent at 8%
 * opacity. The overlays of selected rows lie above the text and would hide it otherwise.
 */
const tint = (base: string, percent: number) => `color-mix(in srgb, ${base} ${percent}%, transparent)`;
/**
 * Shared by the frame of a row and the separators inside it, so that they meet in the same width
 * and color.
 */
const border = `1px solid ${color('conditions-border')}`;
/**
 * The connectors between rows, the frame of the fold buttons and the edge of nested instructions
 * take the color of a hovered move handle.
 */
const line = color('rst-move-handle-hover-background');
/** From the top of a row to its horizontal line and fold button. */
const connectorTop = '1.1em';

/**
 * `--indent-width` and `--depth` have to be set on the elements. At depth 2 with an indent of
 * 20px, a fold button is placed at 50px, the middle of the third block, and the margin of -8 puts
 * its middle pixel on the 1px line. `.line-below` sets nothing but a height, so it needs
 * `.line-above` beside it and has to come later. In row 0 the part above the horizontal line is
 * clipped, as no row precedes it. The stable scroll bar gutter keeps the width, and thereby the
 * wrapping and heights. Drop indicators ignore the pointer, so `elementFromPoint` finds what is
 * under them.
 */
const tree: CSSObject = {
  '.events-scroller': {
    position: 'absolute',
    inset: 0,
    overflow: 'hidden auto',
    // The tree keeps its position itself.
    overflowAnchor: 'none',
    scrollbarGutter: 'stable',
    outline: 0,
  },
  '.events-spacer': { position: 'relative', boxSizing: 'border-box' },
  '.tree-row': { position: 'relative', display: 'flex', paddingRight: 10, contain: 'layout style' },
  '&.small-width .tree-row': { paddingRight: 0 },
  // The code editor's context menu reaches over the next rows.
  '.tree-row:has(.shadow-root-host:focus-within)': { zIndex: 1 },
  '.dragged': { opacity: 0.5 },
  '.line-block': { position: 'relative', flex: '0 0 var(--indent-width)' },
  '.line-above::before, .line-right::after': {
    content: '""',
    position: 'absolute',
    left: '50%',
    background: line,
  },
  '.line-above::before': { top: 0, width: 1, height: connectorTop },
  '.line-below::before': { height: '100%' },
  '[data-row-index="0"] > .line-above::before': { clipPath: `inset(${connectorTop} 0 0)` },
  '.line-right::after': { top: connectorTop, right: 0, height: 1 },
  '.expand-button, .collapse-button': {
    position: 'absolute',
    top: connectorTop,
    left: 'calc((var(--depth) + 0.5) * var(--indent-width))',
    zIndex: 1,
    display: 'grid',
    placeItems: 'center',
    width: 17,
    height: 17,
    margin: -8,
    padding: 0,
    fontSize: 'inherit',
    color: 'inherit',
    border: `1px solid ${line}`,
    borderRadius: 5,
    background: color('conditions-background'),
    cursor: 'pointer',
    '&:hover': { borderColor: accent },
    '&::before': { content: '""', width: 5, height: 5, border: 'solid', borderWidth: '0 1.5px 1.5px 0' },
  },
  '.collapse-button::before': { transform: 'translateY(-1px) rotate(45deg)' },
  '.expand-button::before': { transform: 'translateX(-1px) rotate(-45deg)' },
  '.bottom-buttons': {
    display: 'flex',
    justifyContent: 'space-between',
    padding: '8px 10px 48px var(--indent-width)',
  },
  '.tutorial-hints:not(:empty)': { maxWidth: 600, margin: '0 auto', padding: '0 10px 16px' },
  '.empty-state': { display: 'flex', justifyContent: 'center', minHeight: 300 },
  '.drop-indicator, .cant-drop-indicator': {
    position: 'absolute',
    zIndex: 2,
    height: 3,
    borderRadius: 2,
    outline: '1px solid var(--theme-drop-indicator-border-color)',
    pointerEvents: 'none',
  },
  '.drop-indicator': { background: color('drop-indicator-can-drop-border-top') },
  '.cant-drop-indicator': { background: color('drop-indicator-cannot-drop-border-top') },
};

/**
 * The `::after` rules have the same weight, so their order decides: a search focus wins over a
 * selection, which wins over a match. The overlay lets the pointer through to the content. With a
 * conditions width of 400px and an indent of 20px, the column at depth 3 is 340px wide, starts
 * 60px further right and thus ends where the others do, until it reaches 8em. `minWidth: 0` lets
 * columns become narrower than their content. In `.inline-select`, an invisible native select
 * covers the styled text and takes the clicks, so the focus outline is drawn on its parent. The
 * gradient's array joins its colors with commas.
 */
const events: CSSObject = {
  '.event-row': {
    position: 'relative',
    display: 'flex',
    flex: 1,
    minWidth: 0,
    marginTop: 3,
    borderRadius: 4,
    overflow: 'hidden',
    outline: 0,
    background: color('conditions-background'),
    // Above the content, which has backgrounds of its own.
    '&::after': {
      content: '""',
      position: 'absolute',
      inset: 0,
      border,
      borderRadius: 'inherit',
      pointerEvents: 'none',
    },
  },
  '.search-match::after': { borderColor: color('instruction-parameter-warning') },
  '.large-selected::after': { border: `2px solid ${accent}`, background: tint(accent, 8) },
  '.event-row:focus-visible:not(.large-selected)::after': { border: `2px dashed ${accent}` },
  '.search-focus::after': {
    border: `2px solid ${color('instruction-parameter-warning')}`,
    background: tint(color('instruction-parameter-warning'), 8),
  },
  '.move-handle': {
    flex: '0 0 12px',
    background: color('rst-move-handle-background'),
    cursor: 'grab',
    touchAction: 'none',
    '&:hover': { background: color('rst-move-handle-hover-background') },
  },
  '.ai-generated-event-move-handle': {
    background: `linear-gradient(${[1, 2, 3].map((stop) => `var(--event-sheet-rst-ai-generated-event-move-handle-gradient-color${stop})`)})`,
  },
  '.event-content': { flex: 1, minWidth: 0 },
  '.conditions-actions-container': { display: 'flex' },
  '.conditions-container, .actions-container, .local-variables-container': {
    padding: '3px 5px',
    boxSizing: 'border-box',
  },
  '.conditions-container': { color: color('conditions') },
  '.conditions-actions-container > .conditions-container': {
    // The column ends at the same place on all levels.
    flex: '0 0 max(8em, var(--conditions-width) - var(--depth) * var(--indent-width))',
    minWidth: 0,
    borderRight: border,
  },
  '.actions-container': {
    flex: 1,
    minWidth: 0,
    color: color('actions'),
    background: color('actions-background'),
  },
  '&.small-width .conditions-actions-container': {
    display: 'block',
    '> .conditions-container': { borderRight: 0, borderBottom: border },
  },
  '.local-variables-container': { borderBottom: border },
  '.event-label, .else-text-container': { padding: '4px 7px', borderBottom: border },
  '.conditions-container + .event-label': { borderTop: border },
  '.else-text-container': { fontWeight: 600 },
  '.invalid-else': { ...parameterColor('error'), textDecoration: 'underline wavy' },
  '.unknown-event': { margin: 0, padding: 8, ...parameterColor('error') },
  '.group-event': {
    display: 'flex',
    alignItems: 'center',
    height: '2.5em',
    padding: '0 8px',
    '> *': { fontSize: '1.3em', fontWeight: 600 },
  },
  '.group-event > span': { overflow: 'hidden', whiteSpace: 'pre', textOverflow: 'ellipsis' },
  '.comment-event': {
    boxSizing: 'border-box',
    minHeight: '2.4em',
    padding: '0.45em 8px',
    whiteSpace: 'pre-wrap',
  },
  '.group-event, .comment-event': {
    cursor: 'text',
    'input, textarea': {
      display: 'block',
      width: '100%',
      padding: 0,
      border: 0,
      outline: 0,
      resize: 'none',
      overflow: 'hidden',
      color: 'inherit',
      background: 'none',
      fontFamily: 'inherit',
    },
    '& ::placeholder': { color: 'inherit', opacity: 0.6 },
  },
  '.comment-event textarea': { font: 'inherit' },
  '.code-wrapper': { padding: '3px 7px', fontFamily: 'monospace' },
  '.commented-out': { opacity: 0.75 },
  '.code-expander': { display: 'block', width: '100%' },
  '.link-container': {
    display: 'flex',
    alignItems: 'center',
    gap: 4,
    height: '4em',
    padding: '0 8px',
    color: color('link-container'),
    background: color('link-container-background'),
    '> .link-title': {
      fontSize: '1.2em',
      overflow: 'hidden',
      whiteSpace: 'nowrap',
      textOverflow: 'ellipsis',
    },
    '.instruction-parameter': { fontStyle: 'italic', color: color('link-selectable-link') },
  },
  '.inline-select': {
    position: 'relative',
    padding: '0 2px',
    borderRadius: 3,
    ...parameterColor('operator'),
    '&::after': { content: '" ▾"', fontSize: '0.8em' },
    '&:has(:focus-visible)': { outline: `2px solid ${accent}` },
    select: {
      position: 'absolute',
      inset: 0,
      width: '100%',
      opacity: 0,
      cursor: 'pointer',
      color: color('actions'),
      background: color('conditions-background'),
    },
  },
};

/**
 * The top margin of icons centers them on the first line: with a font of 16px and icons of 16px it
 * is (24 − 16) / 2 = 4px. Selection is drawn with a background and an inset shadow, which take no
 * space, so selecting does not change the height of a row. `.selectable.selected` has the weight
 * of the hover rule and follows it, so a selected item keeps its color under the pointer. For the
 * same reason, the invalid parameter rule has to stay below the colors by parameter type. Add
 * links are dimmed just where hovering is possible, since a touch screen could not bring them
 * back.
 */
const instructions: CSSObject = {
  '.instruction': { position: 'relative', marginBottom: 1, padding: '0 2px' },
  // Wrapped lines start under the sentence and not under its icon.
  '.instruction-box': {
    display: 'flex',
    '> .icon, > .instruction-mark': { flex: 'none', marginTop: 'calc((1.5em - var(--icon-size)) / 2)' },
  },
  '.selectable': { borderRadius: 3, cursor: 'pointer', '&:hover': { backgroundColor: tint(accent, 10) } },
  '.selectable:focus-visible, .add-link:focus-visible': { outline: `2px solid ${accent}`, outlineOffset: -1 },
  '.selectable.selected, .ready-to-drag': {
    backgroundColor: tint(accent, 20),
    boxShadow: `inset 0 0 0 1px ${accent}`,
  },
  '.warning-instruction': { backgroundColor: color('warning-instruction-background') },
  '.sub-instructions-container': { margin: '0 0 2px 9px', paddingLeft: 8, borderLeft: `1px solid ${line}` },
  '.icon': {
    width: 'var(--icon-size)',
    height: 'var(--icon-size)',
    marginRight: 3,
    verticalAlign: 'text-bottom',
  },
  '.image-icon': { display: 'inline-block', background: 'center / contain no-repeat' },
  '.instruction-box > .icon': { marginRight: 5 },
  '.instruction-mark': { display: 'flex' },
  '&.dark-theme .monochrome': { filter: 'grayscale(1) invert(1)' },
  '.global-search-text-match': {
    borderRadius: 2,
    background: tint(color('instruction-parameter-warning'), 30),
  },
  '.disabled-text': { textDecoration: 'line-through', opacity: 0.75 },
  '.name-and-icon-container': { display: 'inline-block', maxWidth: '100%', textDecoration: 'inherit' },
  '.add-link': {
    padding: '0 2px',
    border: 0,
    borderRadius: 3,
    font: 'inherit',
    fontSize: '0.93em',
    color: 'var(--theme-text-secondary-color)',
    background: 'none',
    cursor: 'pointer',
    '&:hover, &:focus-visible': { color: color('link-selectable-link') },
  },
  '.add-link + .add-link': { marginLeft: 4 },
  // A third of all lines offer to add something: at rest, they step back behind the rules.
  '@media (hover: hover) and (prefers-contrast: no-preference)': {
    '.event-row:not(:hover, :focus-within, .large-selected) :is(.conditions-container, .actions-container) .add-link':
      { opacity: 0.6 },
  },
  '.instruction-parameter': {
    ...parameterColor('base'),
    '&.number': parameterColor('number'),
    '&.object, &.objectPtr, &.objectList, &.objectListOrEmptyIfJustDeclared, &.objectListOrEmptyWithoutPicking, &.objectInExpression':
      parameterColor('object'),
    '&.behavior': parameterColor('behavior'),
    '&.operator, &.relationalOperator': parameterColor('operator'),
    '&.variable, &.scenevar': parameterColor('var'),
  },
  '.instruction-invalid-parameter': {
    '&, .instruction-parameter': parameterColor('error'),
    textDecoration: 'underline wavy',
    textDecorationThickness: 1,
    textUnderlineOffset: 2,
  },
  '.instruction-missing-parameter': {
    display: 'inline-block',
    minWidth: 'var(--instruction-missing-parameter-min-width)',
    borderRadius: 3,
    color: color('actions'),
    background: color('instruction-parameter-error-background'),
  },
  '.instruction-deprecated-parameter': {
    textDecoration: `underline dashed ${color('instruction-parameter-warning')}`,
  },
  '.instruction-missing': { ...parameterColor('error'), '> span': { fontWeight: 600 } },
};

/**
 * The nested selectors are scoped to this element, so the plain class names do not reach the rest
 * of the page. Keys that begin with `&.`, such as `&.small-width`, match classes on this element
 * itself. The three parts are emitted in this order, which matters between rules of equal weight.
 * The relative position makes this the frame that `.events-scroller` fills, and `minHeight: 0`
 * lets it shrink inside a flex column so that the rows scroll. Centering icons relies on the line
 * height of 1.5. Long words may break anywhere, so they do not force a column wider.
 */
export const TreeRoot = styled('div')(
  {
    position: 'relative',
    flex: 1,
    minHeight: 0,
    lineHeight: 1.5,
    overflowWrap: 'anywhere',
    userSelect: 'none',
    color: color('rst-row-contents'),
    background: color('event-tree-background'),
  },
  tree,
  events,
  instructions,
);
