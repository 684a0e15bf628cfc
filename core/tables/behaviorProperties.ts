/** The properties of the built-in behaviors. The core library declares them, and the runtime reads their defaults. */
import type { PropertyRow } from './propertyTable';

/**
 * What the four edge rows have in common. It has no name, label or choices, which each row or axis
 * adds. The default has to be the first item of one of the choices, here that of `noAnchor`.
 */
const edge = {
  type: 'string',
  value: 'None',
  description: 'What this edge of the object stays attached to when the size of the window changes.',
  advanced: true,
} as const;
/**
 * In each choice, the first item is the value that is stored, as in `value` above, and the second
 * is the text to show. Rewording the second is harmless to stored values, changing the first
 * isn't.
 */
const noAnchor = ['None', 'No anchor'] as const;
/**
 * The choices that don't depend on the axis. They are spread in last, so both axes list them after
 * their own two window sides.
 */
const anyEdge = [
  ['WindowCenter', 'Window center'],
  ['Proportional', 'Proportional'],
] as const;
/**
 * Used for the left and the right edge alike: either can be attached to either side of the window,
 * so both sides are on offer.
 */
const horizontalEdge = {
  ...edge,
  choices: [noAnchor, ['WindowLeft', 'Window left'], ['WindowRight', 'Window right'], ...anyEdge],
} as const;
/**
 * The same for the top and the bottom edge. Apart from the two window sides, it has to offer what
 * `horizontalEdge` does.
 */
const verticalEdge = {
  ...edge,
  choices: [noAnchor, ['WindowTop', 'Window top'], ['WindowBottom', 'Window bottom'], ...anyEdge],
} as const;

/**
 * `as const` keeps the exact names and defaults in the type, and `satisfies` checks the rows
 * without widening them to `PropertyRow`. A plain type annotation would lose the exact names. The
 * other lists here do the same.
 */
export const anchorProperties = [
  {
    name: 'relativeToOriginalWindowSize',
    type: 'boolean',
    value: true,
    label: 'Use the original window size',
    description:
      'Distances are those of the scene editor. Otherwise, they are measured in the window when the object is created.',
    advanced: true,
  },
  { name: 'leftEdgeAnchor', label: 'Left edge', ...horizontalEdge },
  { name: 'rightEdgeAnchor', label: 'Right edge', ...horizontalEdge },
  { name: 'topEdgeAnchor', label: 'Top edge', ...verticalEdge },
  { name: 'bottomEdgeAnchor', label: 'Bottom edge', ...verticalEdge },
] as const satisfies readonly PropertyRow[];

/**
 * The margin is a distance in pixels beyond the screen, so a larger number keeps objects alive for
 * longer after they have left it.
 */
export const destroyOutsideProperties = [
  {
    name: 'extraBorder',
    type: 'number',
    value: 200,
    label: 'Deletion margin',
    description: 'How far from the screen the object is deleted.',
    unitName: 'Pixel',
  },
] as const satisfies readonly PropertyRow[];

/**
 * The description tells what happens when this is off, since the label already covers the default,
 * which is on.
 */
export const draggableProperties = [
  {
    name: 'checkCollisionMask',
    type: 'boolean',
    value: true,
    label: 'Grab only on the collision mask',
    description:
      'Otherwise, the player can grab the object anywhere in its rectangle, even where the picture is empty.',
    advanced: true,
  },
] as const satisfies readonly PropertyRow[];

/**
 * The defaults belong together, so changing one shifts the feel of the others. By their units, 250
 * at 1500 is full walking speed after about 0.17 seconds, and 600 held for 0.2 seconds is a rise
 * of 120 pixels before gravity slows the jump. Rows of one group stand next to each other; the
 * controls have no group.
 */
export const platformerProperties = [
  {
    name: 'maxSpeed',
    type: 'number',
    value: 250,
    label: 'Max. speed',
    group: 'Walk',
    unitName: 'PixelSpeed',
  },
  {
    name: 'acceleration',
    type: 'number',
    value: 1500,
    label: 'Acceleration',
    group: 'Walk',
    unitName: 'PixelAcceleration',
  },
  {
    name: 'deceleration',
    type: 'number',
    value: 1500,
    label: 'Deceleration',
    group: 'Walk',
    unitName: 'PixelAcceleration',
  },
  {
    name: 'slopeMaxAngle',
    type: 'number',
    value: 60,
    label: 'Slope max. angle',
    description: 'Steeper slopes are walls.',
    group: 'Walk',
    unitName: 'DegreeAngle',
    advanced: true,
  },
  {
    name: 'jumpSpeed',
    type: 'number',
    value: 600,
    label: 'Jump speed',
    group: 'Jump',
    unitName: 'PixelSpeed',
  },
  {
    name: 'jumpSustainTime',
    type: 'number',
    value: 0.2,
    label: 'Jump sustain time',
    description: 'For how long the character keeps rising at full speed while the jump key is held.',
    group: 'Jump',
    unitName: 'Second',
  },
  {
    name: 'gravity',
    type: 'number',
    value: 1000,
    label: 'Gravity',
    group: 'Jump',
    unitName: 'PixelAcceleration',
  },
  {
    name: 'maxFallingSpeed',
    type: 'number',
    value: 700,
    label: 'Max. falling speed',
    group: 'Jump',
    unitName: 'PixelSpeed',
  },
  {
    name: 'ladderClimbingSpeed',
    type: 'number',
    value: 150,
    label: 'Ladder climbing speed',
    group: 'Ladder',
    unitName: 'PixelSpeed',
  },
  {
    name: 'useDefaultControls',
    type: 'boolean',
    value: true,
    label: 'Default controls',
    description: 'When this is off, events have to simulate key presses.',
  },
] as const satisfies readonly PropertyRow[];

/**
 * The default is the stored value, not the label. The two look the same for Platform, but differ
 * for `JumpThru`.
 */
export const platformProperties = [
  {
    name: 'platformType',
    type: 'string',
    value: 'Platform',
    label: 'Type',
    choices: [
      ['Platform', 'Platform'],
      ['JumpThru', 'Jump-through platform'],
      ['Ladder', 'Ladder'],
    ],
  },
] as const satisfies readonly PropertyRow[];

/**
 * Some names, such as `maxSpeed`, also occur in `platformerProperties` with other defaults, so a
 * name identifies a property only together with its list. By the units, 200 is reached in half a
 * second at 400, and lost in a quarter at 800.
 */
export const topDownMovementProperties = [
  { name: 'allowDiagonals', type: 'boolean', value: true, label: 'Allow diagonals' },
  {
    name: 'maxSpeed',
    type: 'number',
    value: 200,
    label: 'Max. speed',
    group: 'Movement',
    unitName: 'PixelSpeed',
  },
  {
    name: 'acceleration',
    type: 'number',
    value: 400,
    label: 'Acceleration',
    group: 'Movement',
    unitName: 'PixelAcceleration',
  },
  {
    name: 'deceleration',
    type: 'number',
    value: 800,
    label: 'Deceleration',
    group: 'Movement',
    unitName: 'PixelAcceleration',
  },
  { name: 'rotateObject', type: 'boolean', value: true, label: 'Rotate object', group: 'Rotation' },
  {
    name: 'angularMaxSpeed',
    type: 'number',
    value: 180,
    label: 'Rotation speed',
    group: 'Rotation',
    unitName: 'AngularSpeed',
  },
  {
    name: 'angleOffset',
    type: 'number',
    value: 0,
    label: 'Angle offset',
    description: 'Set this when the object does not face right in its picture: 90 when it faces up.',
    group: 'Rotation',
    unitName: 'DegreeAngle',
    advanced: true,
  },
  {
    name: 'useDefaultControls',
    type: 'boolean',
    value: true,
    label: 'Default controls',
    description: 'When this is off, events have to simulate key presses.',
  },
] as const satisfies readonly PropertyRow[];
