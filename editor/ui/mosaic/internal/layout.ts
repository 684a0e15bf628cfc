/** A layout of docked panes: the name of one, or two layouts beside or above each other. It is stored. */
export type EditorMosaicNode =
  | string
  | {
      direction: 'row' | 'column';
      first: EditorMosaicNode;
      second: EditorMosaicNode;
      splitPercentage?: number;
      firstHidden?: boolean;
      secondHidden?: boolean;
    };

type Split = Exclude<EditorMosaicNode, string>;
type Side = 'first' | 'second';
/** The path from the root of a layout to one of its parts. */
export type MosaicPath = Side[];
export type MosaicPosition = 'left' | 'right' | 'bottom';
/** Where a dragged pane is dropped on another one, or on the whole layout. */
export type MosaicEdge = MosaicPosition | 'top';

const other = (side: Side): Side => (side === 'first' ? 'second' : 'first');
const shareOfFirst = ({ splitPercentage }: Split) => splitPercentage ?? 50;
const hiddenFlag = { first: 'firstHidden', second: 'secondHidden' } as const;

const split = (
  direction: Split['direction'],
  first: EditorMosaicNode,
  second: EditorMosaicNode,
  splitPercentage = 50,
): Split => ({ direction, first, second, splitPercentage });

export const getPaneNames = (layout: EditorMosaicNode | null): string[] => {
  if (layout === null) return [];
  return typeof layout === 'string'
    ? [layout]
    : [...getPaneNames(layout.first), ...getPaneNames(layout.second)];
};

/** Hidden panes count: callers use it to refuse a stored layout that lacks what they need. */
export const mosaicContainsNode = (layout: EditorMosaicNode, name: string): boolean =>
  getPaneNames(layout).includes(name);

export function findPane(layout: EditorMosaicNode | null, name: string): MosaicPath | null {
  if (layout === name) return [];
  if (layout === null || typeof layout === 'string') return null;
  for (const side of ['first', 'second'] as const) {
    const path = findPane(layout[side], name);
    if (path) return [side, ...path];
  }
  return null;
}

function getAt(layout: EditorMosaicNode, path: MosaicPath): EditorMosaicNode {
  return path.reduce((node, side) => (typeof node === 'string' ? node : node[side]), layout);
}

/** Returns a copy with one node replaced. */
function replaceAt(
  layout: EditorMosaicNode,
  [side, ...rest]: MosaicPath,
  change: (node: EditorMosaicNode) => EditorMosaicNode,
): EditorMosaicNode {
  if (!side || typeof layout === 'string') return change(layout);
  return { ...layout, [side]: replaceAt(layout[side], rest, change) };
}

const changeSplit = (layout: EditorMosaicNode, path: MosaicPath, change: (node: Split) => Split) =>
  replaceAt(layout, path, (node) => (typeof node === 'string' ? node : change(node)));

/** The layout without what is hidden; null when nothing is left. */
export function getShownLayout(layout: EditorMosaicNode | null): EditorMosaicNode | null {
  if (layout === null || typeof layout === 'string') return layout;
  const first = layout.firstHidden ? null : getShownLayout(layout.first);
  const second = layout.secondHidden ? null : getShownLayout(layout.second);
  if (first === null || second === null) return first ?? second;
  return split(layout.direction, first, second, shareOfFirst(layout));
}

// Around the central pane ----------------------------------------------------------------------------------------

interface Part {
  node: EditorMosaicNode;
  isHidden?: boolean;
}

interface Stacks {
  left: Part | null;
  right: Part | null;
  bottom: Part | null;
  percentages: Partial<Record<MosaicPosition, number>>;
}

const usualPercentages: Record<MosaicPosition, number> = { left: 20, right: 75, bottom: 75 };
const stackDirections = { left: 'column', right: 'column', bottom: 'row' } as const;

const getPart = (node: Split, side: Side): Part => ({ node: node[side], isHidden: node[hiddenFlag[side]] });

const join = (direction: Split['direction'], first: Part, second: Part, splitPercentage?: number): Part => ({
  node: {
    ...split(direction, first.node, second.node, splitPercentage),
    ...(first.isHidden && { firstHidden: true }),
    ...(second.isHidden && { secondHidden: true }),
  },
});

/** Puts a part at the end of a chain of panes. What is hidden stays so, and hides nothing else. */
function append(stack: Part | null, part: Part, direction: Split['direction']): Part {
  if (stack === null) return part;
  const { node, isHidden } = stack;
  if (isHidden || typeof node === 'string' || node.direction !== direction)
    return join(direction, stack, part);
  const rest = append(getPart(node, 'second'), part, direction);
  return join(direction, getPart(node, 'first'), rest, shareOfFirst(node));
}

function readStacks(layout: EditorMosaicNode, centralName: string): Stacks {
  const stacks: Stacks = { left: null, right: null, bottom: null, percentages: {} };
  let node = layout;
  for (const side of findPane(layout, centralName) ?? []) {
    if (typeof node === 'string') break;
    // Where a pane is added, a whole stack that was hidden comes back.
    const beside: Part = { node: node[other(side)] };
    const position = node.direction === 'column' ? 'bottom' : side === 'first' ? 'right' : 'left';
    const direction = stackDirections[position];
    // What stood above the central pane goes in front of what stands below it.
    const isAbove = position === 'bottom' && side === 'second';
    const stack = stacks[position];
    stacks[position] =
      isAbove && stack !== null ? append(beside, stack, direction) : append(stack, beside, direction);
    stacks.percentages[position] ??= shareOfFirst(node);
    node = node[side];
  }
  return stacks;
}

function arrangeStacks(centralName: string, { left, right, bottom, percentages }: Stacks): EditorMosaicNode {
  const shareOf = (position: MosaicPosition) => percentages[position] ?? usualPercentages[position];
  const central: Part = { node: centralName };
  const middle = bottom ? join('column', central, bottom, shareOf('bottom')) : central;
  const withRight = right ? join('row', middle, right, shareOf('right')) : middle;
  return (left ? join('row', left, withRight, shareOf('left')) : withRight).node;
}

/** A layout with a left, a right and a bottom stack already is as it should be. */
function isArranged(layout: EditorMosaicNode, centralName: string): boolean {
  if (typeof layout === 'string' || layout.direction !== 'row' || typeof layout.second === 'string')
    return false;
  const { direction, first } = layout.second;
  return (
    direction === 'row' &&
    typeof first !== 'string' &&
    first.direction === 'column' &&
    first.first === centralName
  );
}

export function addPane(
  layout: EditorMosaicNode,
  centralName: string,
  name: string,
  position: MosaicPosition,
): EditorMosaicNode {
  // The central pane itself was closed: it comes back above what is left.
  if (name === centralName)
    return layout === name ? layout : split('column', name, layout, usualPercentages.bottom);
  const read = readStacks(layout, centralName);
  const stacks = isArranged(layout, centralName) ? read : { ...read, percentages: {} };
  const isNewStack = stacks[position] === null;
  return arrangeStacks(centralName, {
    ...stacks,
    [position]: append(stacks[position], { node: name }, stackDirections[position]),
    percentages: {
      ...stacks.percentages,
      ...(isNewStack && { [position]: usualPercentages[position] }),
    },
  });
}

// Hiding and sizes -----------------------------------------------------------------------------------------------

function isPaneShown(layout: EditorMosaicNode, name: string): boolean {
  return getPaneNames(getShownLayout(layout)).includes(name);
}

export function togglePane(layout: EditorMosaicNode, name: string): EditorMosaicNode {
  const path = findPane(layout, name);
  const side = path?.at(-1);
  if (!path || !side) return layout;
  const parentPath = path.slice(0, -1);
  if (isPaneShown(layout, name))
    return changeSplit(layout, parentPath, (parent) => ({ ...parent, [hiddenFlag[side]]: true }));

  const unhidden = path.reduce(
    (changed, step, depth) =>
      changeSplit(changed, path.slice(0, depth), ({ [hiddenFlag[step]]: _, ...node }) => node as Split),
    layout,
  );
  // A pane without size would still not be seen.
  return changeSplit(unhidden, parentPath, (parent) => {
    const share = shareOfFirst(parent);
    if (side === 'first' && share === 0) return { ...parent, splitPercentage: 20 };
    return side === 'second' && share === 100 ? { ...parent, splitPercentage: 80 } : parent;
  });
}

/** How much of its split a pane takes, in percent. */
export function getShare(layout: EditorMosaicNode | null, name: string): number {
  const path = findPane(layout, name);
  const side = path?.at(-1);
  if (!layout || !path || !side) return 0;
  const parent = getAt(layout, path.slice(0, -1));
  const share = typeof parent === 'string' ? 0 : shareOfFirst(parent);
  return side === 'first' ? share : 100 - share;
}

export function setShare(layout: EditorMosaicNode, name: string, share: number): EditorMosaicNode {
  const path = findPane(layout, name);
  const side = path?.at(-1);
  if (!path || !side) return layout;
  const splitPercentage = side === 'first' ? share : 100 - share;
  return resizeSplit(layout, path.slice(0, -1), splitPercentage);
}

export const resizeSplit = (layout: EditorMosaicNode, path: MosaicPath, splitPercentage: number) =>
  changeSplit(layout, path, (node) => ({ ...node, splitPercentage }));

// Closing and moving ---------------------------------------------------------------------------------------------

export function removePane(layout: EditorMosaicNode, name: string): EditorMosaicNode | null {
  const path = findPane(layout, name);
  const side = path?.at(-1);
  if (!path) return layout;
  if (!side) return null;
  return replaceAt(layout, path.slice(0, -1), (parent) =>
    typeof parent === 'string' ? parent : parent[other(side)],
  );
}

/** Puts a pane at an edge of another one, or of the whole layout. */
export function movePane(
  layout: EditorMosaicNode,
  name: string,
  target: string | null,
  edge: MosaicEdge,
): EditorMosaicNode {
  const rest = removePane(layout, name);
  const path = target === null ? [] : findPane(rest, target);
  if (rest === null || !path) return layout;
  const direction = edge === 'left' || edge === 'right' ? 'row' : 'column';
  const isFirst = edge === 'left' || edge === 'top';
  // At the outer edge, a pane takes less than half.
  const share = target === null ? 25 : 50;
  return replaceAt(rest, path, (node) =>
    isFirst ? split(direction, name, node, share) : split(direction, node, name, 100 - share),
  );
}

// Places on the screen -------------------------------------------------------------------------------------------

/** In percent of the whole. */
export interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface PlacedSplit {
  path: MosaicPath;
  direction: Split['direction'];
  percentage: number;
  box: Box;
}

export interface Places {
  panes: Array<{ name: string; box: Box }>;
  splits: PlacedSplit[];
}

/** Computes the bounds of every pane, so that panes keep their DOM elements wherever they move. */
export function placePanes(
  layout: EditorMosaicNode,
  box: Box = { left: 0, top: 0, width: 100, height: 100 },
  path: MosaicPath = [],
): Places {
  if (typeof layout === 'string') return { panes: [{ name: layout, box }], splits: [] };
  const { direction } = layout;
  const percentage = shareOfFirst(layout);
  const share = percentage / 100;
  const [firstBox, secondBox] =
    direction === 'row'
      ? [
          { ...box, width: box.width * share },
          { ...box, left: box.left + box.width * share, width: box.width * (1 - share) },
        ]
      : [
          { ...box, height: box.height * share },
          { ...box, top: box.top + box.height * share, height: box.height * (1 - share) },
        ];
  const first = placePanes(layout.first, firstBox, [...path, 'first']);
  const second = placePanes(layout.second, secondBox, [...path, 'second']);
  return {
    panes: [...first.panes, ...second.panes],
    splits: [{ path, direction, percentage, box }, ...first.splits, ...second.splits],
  };
}
