import { type Parameter, type Parameters, yesNo } from '@core/tables/parameters';
import type { Action, Condition, Entry, Section } from '@core/tables/sections';
import { type JointKindName, type JointValues, jointValues } from '../internal/jointValues';
import { icon, number } from './rows';

/** Each instruction lists its object and behavior itself: their labels differ. */
const object = (label: string): Parameters => ({
  object: { type: 'object', label },
  behavior: { type: 'behavior', label: 'Behavior', extraInfo: 'Physics2Behavior' },
});
const onJoint = { ...object('Object'), joint: number('Joint ID') };
const compares = { type: 'number' };

const common = { context: 'none', isUnscoped: true } as const;
function placeOf(kind: JointKindName) {
  const picture = `JsPlatform/Extensions/${kind.toLowerCase()}_joint`;
  return {
    ...common,
    group: `Joints ❯ ${kind}`,
    icon: `${picture}24.png`,
    smallIcon: `${picture}16.png`,
  };
}

const reading = (name: string, call: string, help = name): Entry => ({
  name,
  help,
  parameters: onJoint,
  call,
});

// --- All kinds

const joints = { ...common, group: 'Joints', icon };
const general: Section[] = [
  ...['First', 'Second'].map((end): Section => {
    const word = end.toLowerCase();
    const anchor = (axis: string) => reading(`Joint ${word} anchor ${axis}`, `getJoint${end}Anchor${axis}`);
    return {
      ...joints,
      conditions: {
        [`Joint${end}Object`]: {
          name: `Joint ${word} object`,
          help: `Check if an object is the ${word} object on a joint.`,
          sentence: `{object} is the ${word} object for joint {joint}`,
          parameters: onJoint,
          call: `isJoint${end}Object`,
        },
      },
      numbers: { [`Joint${end}AnchorX`]: anchor('X'), [`Joint${end}AnchorY`]: anchor('Y') },
    };
  }),
  ...['Force', 'Torque'].map((what): Section => {
    const [type, words] = [`JointReaction${what}`, `reaction ${what.toLowerCase()}`];
    return {
      ...joints,
      conditions: {
        [type]: {
          name: `Joint ${words}`,
          help: `Test a joint ${words}.`,
          sentence: `the joint {joint} ${words}`,
          parameters: onJoint,
          compares,
          call: `get${type}`,
        },
      },
      numbers: { [type]: reading(`Joint ${words}`, `get${type}`) },
    };
  }),
  {
    ...joints,
    actions: {
      'Remove joint': {
        name: 'Remove joint',
        help: 'Remove a joint from the scene.',
        sentence: 'Remove joint {joint}',
        parameters: onJoint,
        call: 'removeJoint',
      },
    },
  },
];

// --- The values of one kind

function describeValues(
  kind: JointKindName,
  { readings = [], flags = [], settings = [] }: JointValues,
): Section[] {
  const [title, noun] = [`${kind} joint`, `${kind.toLowerCase()} joint`];
  const numbers: Record<string, Entry> = {};
  const conditions: Record<string, Condition> = {};
  const actions: Record<string, Action> = {};

  for (const [name, wording, described = wording] of readings)
    numbers[`${kind}Joint${name}`] = reading(
      `${title} ${wording}`,
      `get${kind}Joint${name}`,
      `${title} ${described}`,
    );
  for (const flag of flags) {
    const [name, word, verb] = [`${kind}Joint${flag}`, flag.toLowerCase(), flag === 'Motor' ? 'is' : 'are'];
    conditions[`${name}Enabled`] = {
      name: `${title} ${word} enabled`,
      help: `Check if a ${noun} ${word} ${verb} enabled.`,
      sentence: `${flag} for ${noun} {joint} ${verb} enabled`,
      parameters: onJoint,
      call: `is${name}Enabled`,
    };
    actions[`Enable${name}`] = {
      name: `Enable ${noun} ${word}`,
      help: `Enable or disable a ${noun} ${word}.`,
      sentence: `Enable ${word} for ${noun} {joint}: {enable}`,
      parameters: { ...onJoint, enable: yesNo('Enable') },
      call: `enable${name}`,
    };
  }
  for (const [setting, short, long = short] of settings) {
    const name = `${kind}Joint${setting}`;
    actions[name] = {
      name: `${title} ${short}`,
      help: `${kind === 'Mouse' ? 'Set' : 'Modify'} a ${noun} ${long}.`,
      sentence: `the ${long} for ${noun} {joint}`,
      parameters: onJoint,
      changes: compares,
      get: `get${name}`,
      call: `set${name}`,
    };
    numbers[name] = reading(`${title} ${short}`, `get${name}`, `${title} ${long}`);
  }
  const place = placeOf(kind);
  return [
    { ...place, conditions, actions },
    { ...place, icon: place.smallIcon, numbers },
  ];
}

// --- Adding joints

const optional = (label: string, value: number): Parameter => ({
  type: 'expression',
  label: `${label} (default: ${value})`,
  default: String(value),
});
const question = (label: string): Parameter => yesNo(`${label} (default: no)`, 'false');

const anchorHelp = 'Anchors are positions in the scene.';
const second: Parameter = { type: 'objectPtr', label: 'Second object' };
const ends: Parameters = {
  ...object('First object'),
  x: number('Anchor X on first body'),
  y: number('Anchor Y on first body', anchorHelp),
  second,
  secondX: number('Anchor X on second body'),
  secondY: number('Anchor Y on second body', anchorHelp),
};
const idVariable: Parameter = {
  type: 'scenevar',
  label: 'Variable where to store the joint ID (default: none)',
  isOptional: true,
};
const tail: Parameters = { collide: question('Allow collision between connected bodies?'), idVariable };

const spring = (frequency: number): Parameters => ({
  frequency: optional('Frequency (Hz) (non-negative)', frequency),
  damping: optional('Damping ratio (non-negative)', 1),
});
const motor = (strength: string): Parameters => ({
  motor: question('Enable motor?'),
  motorSpeed: optional('Motor speed', 0),
  motorMaximum: optional(`Motor maximum ${strength}`, 0),
});
const drive = (limited: string, strength: string): Parameters => ({
  limits: question(`Enable ${limited} limits?`),
  referenceAngle: optional('Reference angle', 0),
  minimum: optional(`Minimum ${limited}`, 0),
  maximum: optional(`Maximum ${limited}`, 0),
  ...motor(strength),
});
const maxima: Parameters = {
  maximumForce: number('Maximum force (non-negative)'),
  maximumTorque: number('Maximum torque (non-negative)'),
};
const currentDistance = '(-1 to use current objects distance)';
const between = (kind: string) => `Add a ${kind} joint between {object} and {second}`;

const actions: Record<JointKindName, Record<string, Action>> = {
  Distance: {
    AddDistanceJoint: {
      name: 'Add distance joint',
      help: 'Add a distance joint between two objects. The length is converted to meters using the world scale on X. The frequency and damping ratio are related to the joint speed of oscillation and how fast it stops.',
      sentence: between('distance'),
      parameters: { ...ends, length: optional(`Length ${currentDistance}`, -1), ...spring(0), ...tail },
      call: 'addDistanceJoint',
    },
  },
  Revolute: {
    AddRevoluteJoint: {
      name: 'Add revolute joint',
      help: 'Add a revolute joint to an object at a fixed point. The object is attached as the second object in the joint, so you can use this for gear joints.',
      sentence: 'Add a revolute joint to {object} at {x};{y}',
      parameters: {
        ...object('Object'),
        x: number('X anchor'),
        y: number('Y anchor'),
        ...drive('angle', 'torque'),
        idVariable,
      },
      call: 'addRevoluteJoint',
    },
    AddRevoluteJointBetweenTwoBodies: {
      name: 'Add revolute joint between two bodies',
      help: 'Add a revolute joint between two objects. The reference angle determines what is considered as the base angle at the initial state.',
      sentence: between('revolute'),
      parameters: { ...ends, ...drive('angle', 'torque'), ...tail },
      call: 'addRevoluteJointBetweenTwoBodies',
    },
  },
  Prismatic: {
    AddPrismaticJoint: {
      name: 'Add prismatic joint',
      help: 'Add a prismatic joint between two objects: the second one slides along an axis of the first, like a piston.',
      sentence: between('prismatic'),
      parameters: { ...ends, axis: number('Axis angle'), ...drive('translation', 'force'), ...tail },
      call: 'addPrismaticJoint',
    },
  },
  Pulley: {
    AddPulleyJoint: {
      name: 'Add pulley joint',
      help: 'Hang two objects on a rope that runs over two fixed points of the scene: when one goes down, the other goes up.',
      sentence: between('pulley'),
      parameters: {
        ...ends,
        fixedX: number('Fixed point X of the first object'),
        fixedY: number('Fixed point Y of the first object'),
        secondFixedX: number('Fixed point X of the second object'),
        secondFixedY: number('Fixed point Y of the second object'),
        ratio: optional('Ratio (positive)', 1),
        ...tail,
      },
      call: 'addPulleyJoint',
    },
  },
  Gear: {
    AddGearJoint: {
      name: 'Add gear joint',
      help: 'Couple two revolute or prismatic joints, so that their second objects drive each other. These must be dynamic.',
      sentence: 'Add a gear joint between the joints {joint} and {secondJoint}',
      parameters: {
        ...object('Object'),
        joint: number('First joint ID'),
        secondJoint: number('Second joint ID'),
        ratio: optional('Ratio', 1),
        ...tail,
      },
      call: 'addGearJoint',
    },
  },
  Mouse: {
    AddMouseJoint: {
      name: 'Add mouse joint',
      help: 'Take hold of an object at a position, to pull it toward a target that can be moved.',
      sentence: 'Add a mouse joint to {object} at {x};{y}',
      parameters: {
        ...object('Object'),
        x: number('Target X'),
        y: number('Target Y'),
        maximumForce: optional('Maximum force (non-negative)', 500),
        ...spring(10),
        idVariable,
      },
      call: 'addMouseJoint',
    },
    MouseJointTarget: {
      name: 'Mouse joint target',
      help: 'Set a mouse joint target.',
      sentence: 'Set the target of mouse joint {joint} to {x};{y}',
      parameters: { ...onJoint, x: number('Target X'), y: number('Target Y') },
      call: 'setMouseJointTarget',
    },
  },
  Wheel: {
    AddWheelJoint: {
      name: 'Add wheel joint',
      help: 'Add a wheel joint between two objects. Higher frequencies means higher suspensions. Damping determines oscillations, critical damping of 1 means no oscillations.',
      sentence: between('wheel'),
      parameters: { ...ends, axis: number('Axis angle'), ...spring(10), ...motor('torque'), ...tail },
      call: 'addWheelJoint',
    },
  },
  Weld: {
    AddWeldJoint: {
      name: 'Add weld joint',
      help: 'Add a weld joint between two objects.',
      sentence: between('weld'),
      parameters: { ...ends, referenceAngle: optional('Reference angle', 0), ...spring(10), ...tail },
      call: 'addWeldJoint',
    },
  },
  Rope: {
    AddRopeJoint: {
      name: 'Add rope joint',
      help: 'Add a rope joint between two objects. The maximum length is converted to meters using the world scale on X.',
      sentence: between('rope'),
      parameters: { ...ends, length: optional(`Maximum length ${currentDistance}`, -1), ...tail },
      call: 'addRopeJoint',
    },
  },
  Friction: {
    AddFrictionJoint: {
      name: 'Add friction joint',
      help: 'Add a friction joint between two objects.',
      sentence: between('friction'),
      parameters: { ...ends, ...maxima, ...tail },
      call: 'addFrictionJoint',
    },
  },
  Motor: {
    AddMotorJoint: {
      name: 'Add motor joint',
      help: 'Add a motor joint between two objects. The position and angle offsets are relative to the first object.',
      sentence: between('motor'),
      parameters: {
        ...object('First object'),
        second,
        offsetX: number('Offset X position'),
        offsetY: number('Offset Y position'),
        offsetAngle: number('Offset Angle'),
        ...maxima,
        correction: optional('Correction factor', 1),
        ...tail,
      },
      call: 'addMotorJoint',
    },
    MotorJointOffset: {
      name: 'Motor joint offset',
      help: 'Modify a motor joint offset.',
      sentence: 'Set offset to {x};{y} for motor joint {joint}',
      parameters: { ...onJoint, x: number('Offset X'), y: number('Offset Y') },
      call: 'setMotorJointOffset',
    },
  },
};

export const jointInstructions: Section[] = [
  ...general,
  ...jointValues.flatMap(([kind, values]) => [
    { ...placeOf(kind), actions: actions[kind] },
    ...describeValues(kind, values),
  ]),
];
