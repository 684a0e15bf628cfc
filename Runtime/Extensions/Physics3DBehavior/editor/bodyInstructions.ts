import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';
import { bodyTypes } from '../internal/bodyProperties';

export const icon = 'JsPlatform/Extensions/physics3d.svg';

const axes = ['X', 'Y', 'Z'] as const;
const number = (label: string): ParameterRow => ({ type: 'expression', label });
const vector = (label: (axis: string) => string) => axes.map((axis) => number(label(axis)));
const position = (subject: string) => vector((axis) => `${subject} ${axis} (in pixels)`);

/** An expression, a condition and an action, implemented by `get<name>` and `set<name>`. */
const value = (group: string, name: string, fullName: string, unit: string, help = ''): InstructionRow => {
  const sentence = `the ${fullName[0]!.toLowerCase()}${fullName.slice(1)}`;
  return {
    kind: 'value',
    name,
    fullName,
    description: help ? `${sentence}. ${help}` : sentence,
    sentence,
    group,
    icon,
    operand: { type: 'number', label: unit ? `${fullName} (in ${unit})` : fullName },
    call: `set${name}`,
    getter: `get${name}`,
  };
};
const readOnlyValue = (...texts: Parameters<typeof value>): InstructionRow => {
  const { getter, ...row } = value(...texts);
  return { ...row, kind: 'readOnlyValue', call: getter! };
};

type Texts = [name: string, fullName: string, description: string, sentence: string];
/** Implemented by the method that is named like it. */
const instruction =
  (kind: InstructionRow['kind']) =>
  (
    group: string,
    [name, fullName, description, sentence]: Texts,
    ...parameters: ParameterRow[]
  ): InstructionRow => ({
    kind,
    name,
    fullName,
    description,
    sentence,
    group,
    icon,
    parameters,
    call: `${name[0]!.toLowerCase()}${name.slice(1)}`,
  });
const action = instruction('scopedAction');
const condition = instruction('scopedCondition');

const world = [
  ...axes.map((axis) =>
    value(
      'World',
      `Gravity${axis}`,
      `World gravity on the ${axis} axis`,
      'newtons per kilogram',
      'It applies to all bodies of the scene',
    ),
  ),
  readOnlyValue('World', 'WorldScale', 'World scale', 'pixels per meter'),
];

const enable: ParameterRow = { type: 'yesorno', label: 'Enable', default: 'yes', isOptional: false };
const settings = [
  action(
    'Body settings',
    [
      'SetBodyType',
      'Body type',
      'Make the object static, dynamic or kinematic. A mesh always stays static.',
      'Make _PARAM0_ a _PARAM2_ body',
    ],
    { type: 'stringWithSelector', label: 'Type', extraInfo: JSON.stringify(bodyTypes) },
  ),
  ...bodyTypes.map((type) =>
    condition('Body settings', [
      `Is${type}`,
      `Is ${type.toLowerCase()}`,
      `Check if the object is ${type.toLowerCase()}.`,
      `_PARAM0_ is ${type.toLowerCase()}`,
    ]),
  ),
  action(
    'Body settings',
    [
      'SetBullet',
      'Treat as a bullet',
      'Detect the collisions of a fast object more accurately, so that it does not go through thin walls.',
      'Treat _PARAM0_ as a bullet: _PARAM2_',
    ],
    enable,
  ),
  condition('Body settings', [
    'IsBullet',
    'Is treated as a bullet',
    'Check if the object is treated as a bullet.',
    '_PARAM0_ is a bullet',
  ]),
  action(
    'Body settings',
    [
      'SetFixedRotation',
      'Fixed rotation',
      'Keep collisions and torques from rotating the object.',
      'Fix the rotation of _PARAM0_: _PARAM2_',
    ],
    enable,
  ),
  condition('Body settings', [
    'HasFixedRotation',
    'Has fixed rotation',
    'Check if the rotation of the object is fixed.',
    '_PARAM0_ has a fixed rotation',
  ]),
  value('Body settings', 'Density', 'Density', 'kilograms per cubic meter'),
  value(
    'Body settings',
    'MassOverride',
    'Mass override',
    'kilograms',
    'At 0, the mass comes from the density',
  ),
  readOnlyValue('Body settings', 'Mass', 'Mass', 'kilograms', 'It is 0 unless the object is dynamic'),
  value('Body settings', 'Friction', 'Friction', ''),
  value('Body settings', 'Restitution', 'Restitution', '', 'The higher it is, the more the object bounces'),
  value('Body settings', 'LinearDamping', 'Linear damping', ''),
  value('Body settings', 'AngularDamping', 'Angular damping', ''),
  value('Body settings', 'GravityScale', 'Gravity scale', ''),
];

const layer = number('Layer (1 to 8)');
const filtering = [
  action(
    'Filtering',
    [
      'EnableLayer',
      'Enable a layer',
      'Add the object to a layer, or remove it. Layers 1 to 4 count while it is static, 5 to 8 while it is dynamic or kinematic.',
      'Enable the layer _PARAM2_ of _PARAM0_: _PARAM3_',
    ],
    layer,
    enable,
  ),
  condition(
    'Filtering',
    [
      'IsLayerEnabled',
      'Layer enabled',
      'Check if the object belongs to a layer.',
      '_PARAM0_ belongs to the layer _PARAM2_',
    ],
    layer,
  ),
  action(
    'Filtering',
    [
      'EnableMask',
      'Enable a mask',
      'Choose whether the object collides with the objects of a layer.',
      'Make _PARAM0_ collide with the layer _PARAM2_: _PARAM3_',
    ],
    layer,
    enable,
  ),
  condition(
    'Filtering',
    [
      'IsMaskEnabled',
      'Mask enabled',
      'Check if the object collides with the objects of a layer.',
      '_PARAM0_ collides with the layer _PARAM2_',
    ],
    layer,
  ),
];

const velocities = [
  ...axes.map((axis) =>
    value('Velocity', `LinearVelocity${axis}`, `Linear velocity ${axis}`, 'pixels per second'),
  ),
  readOnlyValue('Velocity', 'LinearVelocityLength', 'Speed', 'pixels per second'),
  ...axes.map((axis) =>
    value('Velocity', `AngularVelocity${axis}`, `Angular velocity ${axis}`, 'degrees per second'),
  ),
];

const forceHelp = 'It lasts one frame: apply it in each frame for as long as it should act.';
const impulseHelp = 'It changes the velocity at once, like a hit: apply it only once.';
const pushes = (
  [
    ['Force', 'a force', 'N', forceHelp],
    ['Impulse', 'an impulse', 'N·s', impulseHelp],
  ] as const
).flatMap(([name, subject, unit, help]) => {
  const components = vector((axis) => `${axis} component (in ${unit})`);
  const sentence = `Apply ${subject} of _PARAM2_ ; _PARAM3_ ; _PARAM4_ to _PARAM0_`;
  return [
    action(
      'Forces & impulses',
      [
        `Apply${name}AtCenter`,
        `Apply ${subject}`,
        `Push the object at its center of mass. ${help}`,
        sentence,
      ],
      ...components,
    ),
    action(
      'Forces & impulses',
      [
        `Apply${name}`,
        `Apply ${subject} at a point`,
        `Push the object at a point of the scene, which also makes it spin. ${help}`,
        `${sentence} at _PARAM5_ ; _PARAM6_ ; _PARAM7_`,
      ],
      ...components,
      ...position('Point'),
    ),
    action(
      'Forces & impulses',
      [
        `Apply${name}TowardPosition`,
        `Apply ${subject} toward a position`,
        `Push the object toward a position, or away from it with a negative strength. ${help}`,
        `Apply ${subject} of _PARAM2_ to _PARAM0_ toward _PARAM3_ ; _PARAM4_ ; _PARAM5_`,
      ],
      number(`Strength (in ${unit})`),
      ...position('Position'),
    ),
  ];
});
const spins = [
  action(
    'Forces & impulses',
    [
      'ApplyTorque',
      'Apply a torque',
      `Make the object spin. ${forceHelp}`,
      'Apply a torque of _PARAM2_ ; _PARAM3_ ; _PARAM4_ to _PARAM0_',
    ],
    ...vector((axis) => `Around ${axis} (in N·m)`),
  ),
  action(
    'Forces & impulses',
    [
      'ApplyAngularImpulse',
      'Apply an angular impulse',
      `Make the object spin. ${impulseHelp}`,
      'Apply an angular impulse of _PARAM2_ ; _PARAM3_ ; _PARAM4_ to _PARAM0_',
    ],
    ...vector((axis) => `Around ${axis} (in N·m·s)`),
  ),
];

const other: ParameterRow = { type: 'objectPtr', label: 'Other object (with the 3D physics behavior)' };
const atAnchor = '_PARAM0_ to _PARAM2_ at _PARAM3_ ; _PARAM4_ ; _PARAM5_';
const joints = [
  action(
    'Joints',
    [
      'AddFixedJoint',
      'Add a fixed joint',
      'Weld two objects together, as they are placed now.',
      'Weld _PARAM0_ to _PARAM2_',
    ],
    other,
  ),
  action(
    'Joints',
    [
      'AddBallJoint',
      'Add a ball joint',
      'Pin two objects together at a point, around which they turn freely (chains, pendulums).',
      `Pin ${atAnchor}`,
    ],
    other,
    ...position('Anchor'),
  ),
  action(
    'Joints',
    [
      'AddHingeJoint',
      'Add a hinge joint',
      'Join two objects so that they only turn around an axis (doors, seesaws).',
      `Hinge ${atAnchor}, around the axis _PARAM6_ ; _PARAM7_ ; _PARAM8_`,
    ],
    other,
    ...position('Anchor'),
    ...vector((axis) => `${axis} of the axis`),
  ),
  action('Joints', [
    'RemoveJoints',
    'Remove the joints',
    'Remove all the joints that hold the object.',
    'Remove the joints of _PARAM0_',
  ]),
];

export const bodyInstructions: InstructionRow[] = [
  ...world,
  ...settings,
  ...filtering,
  ...velocities,
  ...pushes,
  ...spins,
  ...joints,
];

const listWith = (label: string, behavior: string): ParameterRow[] => [
  { type: 'objectList', label },
  { type: 'behavior', label: 'Behavior', extraInfo: behavior },
];
const bodies = listWith('Object', 'Physics3DBehavior');
const inverted: ParameterRow = { type: 'conditionInverted' };
const collision = ([name, fullName, description, sentence]: Texts, call: string): InstructionRow => ({
  kind: 'condition',
  name,
  fullName,
  description,
  sentence,
  group: 'Collision',
  icon,
  parameters: [...bodies, { type: 'objectList', label: 'Other object' }, inverted],
  call: `vnrt.physics3d.${call}`,
});

/** These pick instances of two lists, which methods of a behavior can't do. */
export const pickingConditions: InstructionRow[] = [
  collision(
    [
      'Collision',
      'Collision',
      'Check if the physics shapes of two objects touch.',
      '_PARAM0_ is colliding with _PARAM2_',
    ],
    'areColliding',
  ),
  collision(
    [
      'CollisionStarted',
      'Collision started',
      'Check if two objects have started to touch in this frame.',
      '_PARAM0_ started colliding with _PARAM2_',
    ],
    'haveStartedColliding',
  ),
  collision(
    [
      'CollisionStopped',
      'Collision stopped',
      'Check if two objects have stopped touching in this frame.',
      '_PARAM0_ stopped colliding with _PARAM2_',
    ],
    'haveStoppedColliding',
  ),
  {
    kind: 'condition',
    name: 'IsObjectOnGivenFloor',
    fullName: 'Character is on given platform',
    description: 'Check if a 3D physics character is on a given platform.',
    sentence: '_PARAM0_ is on platform _PARAM2_',
    group: 'Collision',
    icon: 'JsPlatform/Extensions/physics_car3d.svg',
    parameters: [
      ...listWith('Object', 'PhysicsCharacter3D'),
      ...listWith('Platforms', 'Physics3DBehavior'),
      inverted,
    ],
    call: 'vnrt.physics3d.isOnPlatform',
  },
];
