import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';
import { bodyTypes } from '../internal/bodyProperties';
import { inGroup, lowerFirst, number, row, type Texts } from './rows';

/** An expression, a condition and an action, implemented by `get<name>` and `set<name>`. */
function value(group: string, name: string, fullName: string, unit = '', help = ''): InstructionRow {
  const sentence = `the ${lowerFirst(fullName)}`;
  return row('value', inGroup(group), [name, fullName, help ? `${sentence}. ${help}` : sentence, sentence], {
    operand: { type: 'number', label: unit ? `${fullName} (in ${unit})` : fullName },
    call: `set${name}`,
    getter: `get${name}`,
  });
}

const enable: ParameterRow = { type: 'yesorno', label: 'Enable', default: 'yes', isOptional: false };
const settings = inGroup('Body settings');

/** The action that switches something, and its condition. */
const flag = (name: string, fullName: string, description: string, state: string) => [
  row('scopedAction', settings, [`Set${name}`, fullName, description, `${fullName} for _PARAM0_: _PARAM2_`], {
    parameters: [enable],
  }),
  row('scopedCondition', settings, [
    `Is${name}`,
    fullName,
    `Check if the object ${state}.`,
    `_PARAM0_ ${state}`,
  ]),
];

const filter = (name: 'Layer' | 'Mask', meaning: string) => {
  const [place, noun] = [inGroup('Collision filtering'), name.toLowerCase()];
  const which = number(`${name} (1 to 16)`);
  return [
    row(
      'scopedAction',
      place,
      [
        `Enable${name}`,
        `Enable a ${noun}`,
        `Choose whether the object ${meaning}.`,
        `Enable ${noun} _PARAM2_ for _PARAM0_: _PARAM3_`,
      ],
      { parameters: [which, enable] },
    ),
    row(
      'scopedCondition',
      place,
      [
        `Is${name}Enabled`,
        `${name} enabled`,
        `Check if the object ${meaning}.`,
        `_PARAM0_ has ${noun} _PARAM2_ enabled`,
      ],
      { parameters: [which] },
    ),
  ];
};

const worldAndBody = [
  ...['X', 'Y'].map((axis) =>
    value(
      'World',
      `Gravity${axis}`,
      `World gravity on the ${axis} axis`,
      'newtons per kilogram',
      'It applies to all bodies of the scene',
    ),
  ),
  value(
    'World',
    'TimeScale',
    'World time scale',
    '',
    'At 1 the simulation runs at normal speed, at 0 it stands still',
  ),
  row('number', inGroup('World'), ['WorldScale', 'World scale', 'Return the number of pixels in a meter.']),
  row(
    'scopedAction',
    settings,
    [
      'SetBodyType',
      'Body type',
      'Make the object static, dynamic or kinematic.',
      'Make _PARAM0_ a _PARAM2_ body',
    ],
    {
      parameters: [{ type: 'stringWithSelector', label: 'Type', extraInfo: JSON.stringify(bodyTypes) }],
    },
  ),
  ...bodyTypes.map((type) => {
    const word = type.toLowerCase();
    return row('scopedCondition', settings, [
      `Is${type}`,
      `Is ${word}`,
      `Check if the object is ${word}.`,
      `_PARAM0_ is ${word}`,
    ]);
  }),
  ...flag(
    'Bullet',
    'Treat as a bullet',
    'Detect the collisions of a fast object more accurately, so that it does not go through other moving objects.',
    'is treated as a bullet',
  ),
  ...flag(
    'RotationFixed',
    'Fixed rotation',
    'Keep collisions and torques from rotating the object.',
    'has a fixed rotation',
  ),
  ...flag(
    'SleepingAllowed',
    'Allow sleeping',
    'Let the engine stop simulating the object while it rests.',
    'is allowed to sleep',
  ),
  row('scopedCondition', settings, [
    'IsSleeping',
    'Is sleeping',
    'Check if the object rests, and is no longer simulated.',
    '_PARAM0_ is sleeping',
  ]),
  value(
    'Body settings',
    'ShapeScale',
    'Shape scale',
    '',
    'It enlarges or shrinks the shape around the center of the object',
  ),
  value('Body settings', 'Density', 'Density', 'kilograms per square meter'),
  value('Body settings', 'Friction', 'Friction'),
  value('Body settings', 'Restitution', 'Restitution', '', 'The higher it is, the more the object bounces'),
  value('Body settings', 'LinearDamping', 'Linear damping'),
  value('Body settings', 'AngularDamping', 'Angular damping'),
  value('Body settings', 'GravityScale', 'Gravity scale'),
  ...filter('Layer', 'is on a collision layer'),
  ...filter('Mask', 'collides with the objects of a collision layer'),
];

const velocity = inGroup('Velocity');
const compared = (call: string, label: string) => ({ call, operand: { type: 'number', label } }) as const;
const velocities = [
  ...['X', 'Y'].map((axis) =>
    value('Velocity', `LinearVelocity${axis}`, `Linear velocity ${axis}`, 'pixels per second'),
  ),
  row(
    'condition',
    velocity,
    ['LinearVelocity', 'Linear velocity', 'Test an object linear velocity.', 'the linear velocity'],
    compared('getLinearVelocityLength', 'Speed to compare to (in pixels per second)'),
  ),
  row('number', velocity, ['LinearVelocity', 'Linear velocity', 'Get the linear velocity of an object.'], {
    call: 'getLinearVelocityLength',
  }),
  row(
    'condition',
    velocity,
    [
      'LinearVelocityAngle',
      'Linear velocity angle',
      'Test an object linear velocity angle.',
      'the linear velocity angle',
    ],
    { ...compared('getLinearVelocityAngle', 'Angle to compare to (in degrees)'), isHidden: true },
  ),
  row(
    'scopedCondition',
    velocity,
    [
      'IsLinearVelocityAngleAround',
      'Linear velocity angle',
      'Compare the linear velocity angle of the object.',
      'Angle of movement of _PARAM0_ is _PARAM2_ ± _PARAM3_°',
    ],
    { parameters: [number('Angle (in degrees)'), number('Tolerance (in degrees)')] },
  ),
  row(
    'action',
    velocity,
    [
      'LinearVelocityAngle',
      'Linear velocity towards an angle',
      'Set the linear velocity towards an angle.',
      'Set the linear velocity of _PARAM0_ towards angle: _PARAM2_ degrees, speed: _PARAM3_ pixels per second',
    ],
    {
      parameters: [number('Angle'), number('Speed (in pixels per second)')],
      call: 'setLinearVelocityAngle',
      getter: 'getLinearVelocityAngle',
    },
  ),
  row('number', velocity, [
    'LinearVelocityAngle',
    'Linear velocity angle',
    'Get the linear velocity angle of an object.',
  ]),
  row(
    'condition',
    velocity,
    ['AngularVelocity', 'Angular velocity', 'Test an object angular velocity.', 'the angular velocity'],
    compared('getAngularVelocity', 'Angular speed to compare to (in degrees per second)'),
  ),
  row(
    'action',
    velocity,
    ['AngularVelocity', 'Angular velocity', 'Modify an object angular velocity.', 'the angular velocity'],
    {
      ...compared('setAngularVelocity', 'Angular speed (in degrees per second)'),
      getter: 'getAngularVelocity',
    },
  ),
  row('number', velocity, ['AngularVelocity', 'Angular velocity', 'Get the angular velocity of an object.']),
];

const force = 'A force is like an acceleration but depends on the mass.';
const impulse = 'An impulse is like a speed addition but depends on the mass.';
const point = [
  number('Application point on X axis'),
  number(
    'Application point on Y axis',
    'Use `MassCenterX` and `MassCenterY` expressions to avoid any rotation.',
  ),
];
const target = [number('X position'), number('Y position')];
const push = (texts: Texts, ...parameters: ParameterRow[]) =>
  row('action', inGroup('Forces & impulses'), texts, { parameters });
const impulseUnit = '(N·s or kg·m·s⁻¹)';
const forces = [
  push(
    [
      'ApplyForce',
      'Apply force',
      'Apply a force to the object over time. It "accelerates" an object and must be used every frame during a time period.',
      'Apply to _PARAM0_ a force of _PARAM2_;_PARAM3_',
    ],
    number('X component (N)'),
    number('Y component (N)', force),
    ...point,
  ),
  push(
    [
      'ApplyPolarForce',
      'Apply force (angle)',
      'Apply a force to the object over time using polar coordinates. It "accelerates" an object and must be used every frame during a time period.',
      'Apply to _PARAM0_ a force of angle _PARAM2_ and length _PARAM3_',
    ],
    number('Angle'),
    number('Length (N)', force),
    ...point,
  ),
  push(
    [
      'ApplyForceTowardPosition',
      'Apply force toward position',
      'Apply a force to the object over time to move it toward a position. It "accelerates" an object and must be used every frame during a time period.',
      'Apply to _PARAM0_ a force of length _PARAM2_ towards _PARAM3_;_PARAM4_',
    ],
    number('Length (N)', force),
    ...target,
    ...point,
  ),
  push(
    [
      'ApplyImpulse',
      'Apply impulse',
      'Apply an impulse to the object. It instantly changes the speed, to give an initial speed for instance.',
      'Apply to _PARAM0_ an impulse of _PARAM2_;_PARAM3_',
    ],
    number(`X component ${impulseUnit}`),
    number(`Y component ${impulseUnit}`, impulse),
    ...point,
  ),
  push(
    [
      'ApplyPolarImpulse',
      'Apply impulse (angle)',
      'Apply an impulse to the object using polar coordinates. It instantly changes the speed, to give an initial speed for instance.',
      'Apply to _PARAM0_ an impulse of angle _PARAM2_ and length _PARAM3_ (applied at _PARAM4_;_PARAM5_)',
    ],
    number('Angle'),
    number(`Length ${impulseUnit}`, impulse),
    ...point,
  ),
  push(
    [
      'ApplyImpulseTowardPosition',
      'Apply impulse toward position',
      'Apply an impulse to the object to move it toward a position. It instantly changes the speed, to give an initial speed for instance.',
      'Apply to _PARAM0_ an impulse of length _PARAM2_ towards _PARAM3_;_PARAM4_ (applied at _PARAM5_;_PARAM6_)',
    ],
    number(`Length ${impulseUnit}`, impulse),
    ...target,
    ...point,
  ),
  push(
    [
      'ApplyTorque',
      'Apply torque (rotational force)',
      'Apply a torque (also called "rotational force") to the object. It "accelerates" an object rotation and must be used every frame during a time period.',
      'Apply to _PARAM0_ a torque of _PARAM2_',
    ],
    number('Torque (N·m)', 'A torque is like a rotation acceleration but depends on the mass.'),
  ),
  push(
    [
      'ApplyAngularImpulse',
      'Apply angular impulse (rotational impulse)',
      'Apply an angular impulse (also called a "rotational impulse") to the object. It instantly changes the rotation speed, to give an initial speed for instance.',
      'Apply to _PARAM0_ an angular impulse of _PARAM2_',
    ],
    number(
      'Angular impulse (N·m·s)',
      'An impulse is like a rotation speed addition but depends on the mass.',
    ),
  ),
];

const masses: Texts[] = [
  ['Mass', 'Mass', 'Return the mass of the object (in kilograms)'],
  ['Inertia', 'Inertia', 'Return the rotational inertia of the object (in kilograms · meters²)'],
  ['MassCenterX', 'Mass center X', 'Mass center X'],
  ['MassCenterY', 'Mass center Y', 'Mass center Y'],
];

export const bodyInstructions = [
  ...worldAndBody,
  ...velocities,
  ...forces,
  ...masses.map((texts) => row('number', inGroup(''), texts)),
];

const collision = (group: string, texts: Texts, call: string) =>
  row('condition', inGroup(group), texts, {
    parameters: [
      { type: 'objectList', label: 'Object' },
      { type: 'behavior', label: 'Behavior', extraInfo: 'Physics2Behavior' },
      { type: 'objectList', label: 'Object' },
      { type: 'conditionInverted' },
    ],
    call: `vnrt.physics2.${call}`,
  });

/** These pick instances of two lists, which methods of a behavior can't do. */
export const collisionConditions = [
  collision(
    '',
    ['Collision', 'Collision', 'Check if two objects collide.', '_PARAM0_ is colliding with _PARAM2_'],
    'areObjectsColliding',
  ),
  collision(
    'Collision',
    [
      'CollisionStarted',
      'Collision started',
      'Check if two objects just started colliding during this frame.',
      '_PARAM0_ started colliding with _PARAM2_',
    ],
    'haveObjectsStartedColliding',
  ),
  collision(
    'Collision',
    [
      'CollisionStopped',
      'Collision stopped',
      'Check if two objects just stopped colliding at this frame.',
      '_PARAM0_ stopped colliding with _PARAM2_',
    ],
    'haveObjectsStoppedColliding',
  ),
];
