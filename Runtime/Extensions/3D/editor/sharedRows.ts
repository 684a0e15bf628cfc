import type { InstructionRow } from '@core/tables/instructionTable';

/*
 * What the 3D capability, the 3D model and the 3D box declare identically. Of a behavior, what belongs to an
 * instruction comes after the object and the behavior; of an object, after the object alone.
 */

export const folder = 'Extensions/3D';
export const icon = 'res/conditions/3d_box.svg';

const number = { type: 'number' } as const;
const angle = { type: 'number', label: 'Angle (in degrees)' } as const;

export const placeRows: Readonly<Record<'z' | 'depth' | 'rotationX' | 'rotationY', InstructionRow>> = {
  z: {
    kind: 'value',
    name: 'Z',
    fullName: 'Z (elevation)',
    description: 'the Z position (the "elevation")',
    sentence: 'the Z position',
    group: 'Position',
    icon,
    operand: number,
    call: 'setZ',
    getter: 'getZ',
  },
  depth: {
    kind: 'value',
    name: 'Depth',
    fullName: 'Depth (size on Z axis)',
    description: 'the depth (size on Z axis)',
    sentence: 'the depth',
    group: 'Size',
    icon,
    operand: number,
    call: 'setDepth',
    getter: 'getDepth',
  },
  rotationX: {
    kind: 'value',
    name: 'RotationX',
    fullName: 'Rotation on X axis',
    description: 'the rotation on X axis',
    sentence: 'the rotation on X axis',
    group: 'Angle',
    icon,
    operand: angle,
    call: 'setRotationX',
    getter: 'getRotationX',
  },
  rotationY: {
    kind: 'value',
    name: 'RotationY',
    fullName: 'Rotation on Y axis',
    description: 'the rotation on Y axis',
    sentence: 'the rotation on Y axis',
    group: 'Angle',
    icon,
    operand: angle,
    call: 'setRotationY',
    getter: 'getRotationY',
  },
};

type FirstOwnParameter = '_PARAM1_' | '_PARAM2_';

export const flipZRow = (flip: FirstOwnParameter): InstructionRow => ({
  kind: 'scopedAction',
  name: 'FlipZ',
  fullName: 'Flip the object on Z',
  description: 'Flip the object on Z axis',
  sentence: `Flip on Z axis _PARAM0_: ${flip}`,
  group: 'Effects',
  icon,
  parameters: [{ type: 'yesorno', label: 'Activate flipping' }],
  call: 'flipZ',
  level: 'simple',
});
export const flippedZRow: InstructionRow = {
  kind: 'scopedCondition',
  name: 'FlippedZ',
  fullName: 'Flipped on Z',
  description: 'Check if the object is flipped on Z axis',
  sentence: '_PARAM0_ is flipped on Z axis',
  group: 'Effects',
  icon,
  call: 'isFlippedZ',
};

export const turnRows = (turn: FirstOwnParameter, label = 'Angle to add (in degrees)'): InstructionRow[] =>
  ['X', 'Y', 'Z'].map((axis) => ({
    kind: 'scopedAction',
    name: `TurnAround${axis}`,
    fullName: `Turn around ${axis} axis`,
    description: `Turn the object around ${axis} axis. This axis doesn't move with the object rotation.`,
    sentence: `Turn _PARAM0_ from ${turn}° around ${axis} axis`,
    group: 'Angle',
    icon,
    parameters: [{ type: 'number', label }],
    call: `turnAround${axis}`,
    level: 'advanced',
  }));

/** The forward, up and right directions. */
export const directionRows = (owner: 'object' | 'camera', group: string): InstructionRow[] =>
  ['Forward', 'Up', 'Right'].flatMap((direction) =>
    ['X', 'Y', 'Z'].map((axis): InstructionRow => {
      const isCamera = owner === 'camera';
      const name = `${isCamera ? 'Camera' : ''}${direction}${axis}`;
      const component = `vector ${axis} component`;
      return {
        kind: 'number',
        name,
        fullName: isCamera ? `Camera ${direction.toLowerCase()} ${component}` : `${direction} ${component}`,
        description: `Return the ${owner} ${direction.toLowerCase()} ${component}.`,
        group,
        icon,
        call: `${isCamera ? 'vnrt.scene3d.camera.' : ''}get${name}`,
      };
    }),
  );

// --- Instructions kept for older games: the objects' default behaviors offer them now

const hidden = (rows: readonly InstructionRow[]): InstructionRow[] =>
  rows.map((row) => ({ ...row, isHidden: true }));

const sizeRows = (side: 'Width' | 'Height'): InstructionRow[] => {
  const texts = {
    fullName: side,
    sentence: `the ${side.toLowerCase()}`,
    group: 'Size',
    icon: `res/actions/scale${side}24_black.png`,
    smallIcon: `res/actions/scale${side}_black.png`,
    operand: number,
    level: 'advanced',
  } as const;
  const description = `the ${side.toLowerCase()} of an object.`;
  return [
    {
      ...texts,
      kind: 'scopedAction',
      name: `Set${side}`,
      description: `Change ${description}`,
      call: `set${side}`,
      getter: `get${side}`,
    },
    {
      ...texts,
      kind: 'scopedCondition',
      name: side,
      description: `Compare ${description}`,
      call: `get${side}`,
    },
  ];
};

const scale = { type: 'number', label: 'Scale (1 by default)' } as const;
const scaleRow = (axis: 'X' | 'Y' | 'Z', side: string, sideIcon: string): InstructionRow => ({
  kind: 'value',
  name: `Scale${axis}`,
  fullName: `Scale on ${axis} axis`,
  description: `the ${side}'s scale of an object`,
  sentence: `the ${side}'s scale`,
  group: 'Size',
  icon: sideIcon,
  operand: scale,
  call: `setScale${axis}`,
  getter: `getScale${axis}`,
  level: 'advanced',
});

const flipRow = (axis: 'X' | 'Y', way: string): InstructionRow => ({
  kind: 'scopedAction',
  name: `Flip${axis}`,
  fullName: `Flip the object ${way}`,
  description: `Flip the object ${way}`,
  sentence: `Flip ${way} _PARAM0_: _PARAM1_`,
  group: 'Effects',
  icon: `res/actions/flip${axis}24.png`,
  smallIcon: `res/actions/flip${axis}.png`,
  parameters: [{ type: 'yesorno', label: 'Activate flipping' }],
  call: `flip${axis}`,
  level: 'simple',
});
const flippedRow = (axis: 'X' | 'Y', way: string): InstructionRow => ({
  kind: 'scopedCondition',
  name: `Flipped${axis}`,
  fullName: `${way.charAt(0).toUpperCase()}${way.slice(1)} flipped`,
  description: `Check if the object is ${way} flipped`,
  sentence: `_PARAM0_ is ${way} flipped`,
  group: 'Effects',
  icon: `res/actions/flip${axis}24.png`,
  smallIcon: `res/actions/flip${axis}.png`,
  call: `isFlipped${axis}`,
});

const { z, depth, rotationX, rotationY } = placeRows;
export const olderPlaceRows: readonly InstructionRow[] = hidden([
  z,
  depth,
  ...sizeRows('Width'),
  ...sizeRows('Height'),
  {
    kind: 'scopedAction',
    name: 'Scale',
    fullName: 'Scale',
    description: 'Modify the scale of the specified object.',
    sentence: 'the scale',
    group: 'Size',
    icon: 'res/actions/scale24_black.png',
    smallIcon: 'res/actions/scale_black.png',
    operand: scale,
    call: 'setScale',
    getter: 'getScale',
    level: 'advanced',
  },
  scaleRow('X', 'width', 'res/actions/scaleWidth24_black.png'),
  scaleRow('Y', 'height', 'res/actions/scaleHeight24_black.png'),
  scaleRow('Z', 'depth', icon),
  flipRow('X', 'horizontally'),
  flipRow('Y', 'vertically'),
  flipZRow('_PARAM1_'),
  flippedRow('X', 'horizontally'),
  flippedRow('Y', 'vertically'),
  flippedZRow,
  rotationX,
  rotationY,
]);
export const olderTurnRows = (label?: string): InstructionRow[] => hidden(turnRows('_PARAM1_', label));
