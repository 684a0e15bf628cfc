import { type Parameters, yesNo } from '@core/tables/parameters';
import type { Action, Condition, Section, Value } from '@core/tables/sections';

/* What the 3D capability, the 3D model and the 3D box declare identically. */

export const folder = 'Extensions/3D';
export const icon = 'res/conditions/3d_box.svg';

const angle = { type: 'number', label: 'Angle (in degrees)' };

export const placeSections = {
  z: {
    group: 'Position',
    icon,
    values: {
      Z: {
        name: 'Z (elevation)',
        subject: 'the Z position (the "elevation")',
        sentence: 'the Z position',
        get: 'getZ',
        set: 'setZ',
      },
    },
  },
  depth: {
    group: 'Size',
    icon,
    values: {
      Depth: {
        name: 'Depth (size on Z axis)',
        subject: 'the depth (size on Z axis)',
        sentence: 'the depth',
        get: 'getDepth',
        set: 'setDepth',
      },
    },
  },
  rotation: {
    group: 'Angle',
    icon,
    values: {
      RotationX: {
        name: 'Rotation on X axis',
        subject: 'the rotation on X axis',
        value: angle,
        get: 'getRotationX',
        set: 'setRotationX',
      },
      RotationY: {
        name: 'Rotation on Y axis',
        subject: 'the rotation on Y axis',
        value: angle,
        get: 'getRotationY',
        set: 'setRotationY',
      },
    },
  },
} satisfies Record<string, Section>;

const flip = yesNo('Activate flipping');
const flipZ: Action = {
  name: 'Flip the object on Z',
  help: 'Flip the object on Z axis',
  sentence: 'Flip on Z axis {object}: {flip}',
  parameters: { flip },
  isSimple: true,
  call: 'flipZ',
};
const flippedZ: Condition = {
  name: 'Flipped on Z',
  help: 'Check if the object is flipped on Z axis',
  sentence: '{object} is flipped on Z axis',
  call: 'isFlippedZ',
};
export const flipZSection: Section = {
  group: 'Effects',
  icon,
  conditions: { FlippedZ: flippedZ },
  actions: { FlipZ: flipZ },
};

export const makeTurnSection = (label = 'Angle to add (in degrees)'): Section => ({
  group: 'Angle',
  icon,
  actions: Object.fromEntries(
    ['X', 'Y', 'Z'].map((axis): [string, Action] => [
      `TurnAround${axis}`,
      {
        name: `Turn around ${axis} axis`,
        help: `Turn the object around ${axis} axis. This axis doesn't move with the object rotation.`,
        sentence: `Turn {object} from {angle}° around ${axis} axis`,
        parameters: { angle: { type: 'number', label } },
        isAdvanced: true,
        call: `turnAround${axis}`,
      },
    ]),
  ),
});

/** The forward, up and right directions. */
export const makeDirectionSection = (
  owner: 'object' | 'camera',
  group: string,
  parameters?: Parameters,
): Section => {
  const isCamera = owner === 'camera';
  const directions = ['Forward', 'Up', 'Right'].flatMap((direction) =>
    ['X', 'Y', 'Z'].map((axis) => {
      const name = `${isCamera ? 'Camera' : ''}${direction}${axis}`;
      const component = `vector ${axis} component`;
      const entry = {
        name: isCamera ? `Camera ${direction.toLowerCase()} ${component}` : `${direction} ${component}`,
        help: `Return the ${owner} ${direction.toLowerCase()} ${component}.`,
        parameters,
        call: `${isCamera ? 'vnrt.scene3d.camera.' : ''}get${name}`,
      };
      return [name, entry] as const;
    }),
  );
  return { group, icon, numbers: Object.fromEntries(directions) };
};

// --- Instructions kept for older games: the objects' default behaviors offer them now

export const hide = (sections: readonly Section[]): Section[] =>
  sections.map((section) => ({ ...section, isHidden: true }));

const makeSizeSection = (side: 'Width' | 'Height'): Section => {
  const [name, sentence] = [side, `the ${side.toLowerCase()}`];
  const compares = { type: 'number' };
  return {
    group: 'Size',
    icon: `res/actions/scale${side}24_black.png`,
    smallIcon: `res/actions/scale${side}_black.png`,
    conditions: {
      [side]: {
        name,
        help: `Compare ${sentence} of an object.`,
        sentence,
        compares,
        isAdvanced: true,
        call: `get${side}`,
      },
    },
    actions: {
      [`Set${side}`]: {
        name,
        help: `Change ${sentence} of an object.`,
        sentence,
        changes: compares,
        isAdvanced: true,
        get: `get${side}`,
        call: `set${side}`,
      },
    },
  };
};

const scale = { type: 'number', label: 'Scale (1 by default)' };
const makeScaleSection = (axis: 'X' | 'Y' | 'Z', side: string, sideIcon: string): Section => {
  const value: Value = {
    name: `Scale on ${axis} axis`,
    subject: `the ${side}'s scale of an object`,
    sentence: `the ${side}'s scale`,
    value: scale,
    isAdvanced: true,
    get: `getScale${axis}`,
    set: `setScale${axis}`,
  };
  return { group: 'Size', icon: sideIcon, values: { [`Scale${axis}`]: value } };
};

const makeFlipSection = (axis: 'X' | 'Y', way: string): Section => ({
  group: 'Effects',
  icon: `res/actions/flip${axis}24.png`,
  smallIcon: `res/actions/flip${axis}.png`,
  conditions: {
    [`Flipped${axis}`]: {
      name: `${way.charAt(0).toUpperCase()}${way.slice(1)} flipped`,
      help: `Check if the object is ${way} flipped`,
      sentence: `{object} is ${way} flipped`,
      call: `isFlipped${axis}`,
    },
  },
  actions: {
    [`Flip${axis}`]: {
      name: `Flip the object ${way}`,
      help: `Flip the object ${way}`,
      sentence: `Flip ${way} {object}: {flip}`,
      parameters: { flip },
      isSimple: true,
      call: `flip${axis}`,
    },
  },
});

export const olderPlaceSections: readonly Section[] = hide([
  placeSections.z,
  placeSections.depth,
  makeSizeSection('Width'),
  makeSizeSection('Height'),
  {
    group: 'Size',
    icon: 'res/actions/scale24_black.png',
    smallIcon: 'res/actions/scale_black.png',
    actions: {
      Scale: {
        name: 'Scale',
        help: 'Modify the scale of the specified object.',
        sentence: 'the scale',
        changes: scale,
        isAdvanced: true,
        get: 'getScale',
        call: 'setScale',
      },
    },
  },
  makeScaleSection('X', 'width', 'res/actions/scaleWidth24_black.png'),
  makeScaleSection('Y', 'height', 'res/actions/scaleHeight24_black.png'),
  makeScaleSection('Z', 'depth', icon),
  makeFlipSection('X', 'horizontally'),
  makeFlipSection('Y', 'vertically'),
  flipZSection,
  placeSections.rotation,
]);
