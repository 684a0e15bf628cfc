import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';
import { type JointKindName, type JointValues, jointValues } from '../internal/jointValues';
import { inGroup, number, row, type Texts } from './rows';

const object = (label: string): ParameterRow[] => [
  { type: 'object', label },
  { type: 'behavior', label: 'Behavior', extraInfo: 'Physics2Behavior' },
];
const onJoint = (...more: ParameterRow[]) => ({
  parameters: [...object('Object'), number('Joint ID'), ...more],
});
const operand = { type: 'number' } as const;

function placeOf(kind: JointKindName) {
  const picture = `JsPlatform/Extensions/${kind.toLowerCase()}_joint`;
  return { group: `Joints ❯ ${kind}`, icon: `${picture}24.png`, smallIcon: `${picture}16.png` };
}

// --- All kinds

const joints = inGroup('Joints');
const general = [
  ...['First', 'Second'].map((end) => {
    const word = end.toLowerCase();
    return row(
      'condition',
      joints,
      [
        `Joint${end}Object`,
        `Joint ${word} object`,
        `Check if an object is the ${word} object on a joint.`,
        `_PARAM0_ is the ${word} object for joint _PARAM2_`,
      ],
      { ...onJoint(), call: `isJoint${end}Object` },
    );
  }),
  ...['First', 'Second'].flatMap((end) =>
    ['X', 'Y'].map((axis) => {
      const fullName = `Joint ${end.toLowerCase()} anchor ${axis}`;
      return row('number', joints, [`Joint${end}Anchor${axis}`, fullName, fullName], onJoint());
    }),
  ),
  ...['Force', 'Torque'].flatMap((what) => {
    const [name, words] = [`JointReaction${what}`, `reaction ${what.toLowerCase()}`];
    return [
      row(
        'condition',
        joints,
        [name, `Joint ${words}`, `Test a joint ${words}.`, `the joint _PARAM2_ ${words}`],
        { ...onJoint(), operand, call: `get${name}` },
      ),
      row('number', joints, [name, `Joint ${words}`, `Joint ${words}`], onJoint()),
    ];
  }),
  row(
    'action',
    joints,
    ['Remove joint', 'Remove joint', 'Remove a joint from the scene.', 'Remove joint _PARAM2_'],
    { ...onJoint(), call: 'removeJoint' },
  ),
];

// --- The values of one kind

function describeValues(
  kind: JointKindName,
  { readings = [], flags = [], settings = [] }: JointValues,
): InstructionRow[] {
  const [place, title, noun] = [placeOf(kind), `${kind} joint`, `${kind.toLowerCase()} joint`];
  const expression = (name: string, short: string, long: string) =>
    row('number', place, [`${kind}Joint${name}`, `${title} ${short}`, `${title} ${long}`], onJoint());
  return [
    ...readings.map(([name, wording, described = wording]) => expression(name, wording, described)),
    ...flags.flatMap((flag) => {
      const [name, word, verb] = [`${kind}Joint${flag}`, flag.toLowerCase(), flag === 'Motor' ? 'is' : 'are'];
      return [
        row(
          'condition',
          place,
          [
            `${name}Enabled`,
            `${title} ${word} enabled`,
            `Check if a ${noun} ${word} ${verb} enabled.`,
            `${flag} for ${noun} _PARAM2_ ${verb} enabled`,
          ],
          { ...onJoint(), call: `is${name}Enabled` },
        ),
        row(
          'action',
          place,
          [
            `Enable${name}`,
            `Enable ${noun} ${word}`,
            `Enable or disable a ${noun} ${word}.`,
            `Enable ${word} for ${noun} _PARAM2_: _PARAM3_`,
          ],
          onJoint({ type: 'yesorno', label: 'Enable' }),
        ),
      ];
    }),
    ...settings.flatMap(([setting, short, long = short]) => {
      const name = `${kind}Joint${setting}`;
      const description = `${kind === 'Mouse' ? 'Set' : 'Modify'} a ${noun} ${long}.`;
      return [
        row('action', place, [name, `${title} ${short}`, description, `the ${long} for ${noun} _PARAM2_`], {
          ...onJoint(),
          operand,
          call: `set${name}`,
          getter: `get${name}`,
        }),
        expression(setting, short, long),
      ];
    }),
  ];
}

// --- Adding joints

const optional = (label: string, value: number): ParameterRow => ({
  type: 'expression',
  label: `${label} (default: ${value})`,
  default: String(value),
});
const question = (label: string): ParameterRow => ({
  type: 'yesorno',
  label: `${label} (default: no)`,
  default: 'false',
});

const secondObject = { type: 'objectPtr', label: 'Second object' };
const anchor = (body: string) => [
  number(`Anchor X on ${body} body`),
  number(`Anchor Y on ${body} body`, 'Anchors are positions in the scene.'),
];
const ends = [...object('First object'), ...anchor('first'), secondObject, ...anchor('second')];
const idVariable = {
  type: 'scenevar',
  label: 'Variable where to store the joint ID (default: none)',
  isOptional: true,
};
const tail = [question('Allow collision between connected bodies?'), idVariable];

const spring = (frequency: number) => [
  optional('Frequency (Hz) (non-negative)', frequency),
  optional('Damping ratio (non-negative)', 1),
];
const motor = (strength: string) => [
  question('Enable motor?'),
  optional('Motor speed', 0),
  optional(`Motor maximum ${strength}`, 0),
];
const drive = (limited: string, strength: string) => [
  question(`Enable ${limited} limits?`),
  optional('Reference angle', 0),
  optional(`Minimum ${limited}`, 0),
  optional(`Maximum ${limited}`, 0),
  ...motor(strength),
];
const maxima = [number('Maximum force (non-negative)'), number('Maximum torque (non-negative)')];
const currentDistance = '(-1 to use current objects distance)';
const between = (kind: string) => `Add a ${kind} joint between _PARAM0_ and _PARAM4_`;

const actions: Record<JointKindName, [Texts, ParameterRow[], call?: string][]> = {
  Distance: [
    [
      [
        'AddDistanceJoint',
        'Add distance joint',
        'Add a distance joint between two objects. The length is converted to meters using the world scale on X. The frequency and damping ratio are related to the joint speed of oscillation and how fast it stops.',
        'Add a distance joint between _PARAM0_ and _PARAM4_',
      ],
      [...ends, optional(`Length ${currentDistance}`, -1), ...spring(0), ...tail],
    ],
  ],
  Revolute: [
    [
      [
        'AddRevoluteJoint',
        'Add revolute joint',
        'Add a revolute joint to an object at a fixed point. The object is attached as the second object in the joint, so you can use this for gear joints.',
        'Add a revolute joint to _PARAM0_ at _PARAM2_;_PARAM3_',
      ],
      [...object('Object'), number('X anchor'), number('Y anchor'), ...drive('angle', 'torque'), idVariable],
    ],
    [
      [
        'AddRevoluteJointBetweenTwoBodies',
        'Add revolute joint between two bodies',
        'Add a revolute joint between two objects. The reference angle determines what is considered as the base angle at the initial state.',
        'Add a revolute joint between _PARAM0_ and _PARAM4_',
      ],
      [...ends, ...drive('angle', 'torque'), ...tail],
    ],
  ],
  Prismatic: [
    [
      [
        'AddPrismaticJoint',
        'Add prismatic joint',
        'Add a prismatic joint between two objects: the second one slides along an axis of the first, like a piston.',
        between('prismatic'),
      ],
      [...ends, number('Axis angle'), ...drive('translation', 'force'), ...tail],
    ],
  ],
  Pulley: [
    [
      [
        'AddPulleyJoint',
        'Add pulley joint',
        'Hang two objects on a rope that runs over two fixed points of the scene: when one goes down, the other goes up.',
        between('pulley'),
      ],
      [
        ...ends,
        ...['first', 'second'].flatMap((end) =>
          ['X', 'Y'].map((axis) => number(`Fixed point ${axis} of the ${end} object`)),
        ),
        optional('Ratio (positive)', 1),
        ...tail,
      ],
    ],
  ],
  Gear: [
    [
      [
        'AddGearJoint',
        'Add gear joint',
        'Couple two revolute or prismatic joints, so that their second objects drive each other. These must be dynamic.',
        'Add a gear joint between the joints _PARAM2_ and _PARAM3_',
      ],
      [
        ...object('Object'),
        number('First joint ID'),
        number('Second joint ID'),
        optional('Ratio', 1),
        ...tail,
      ],
    ],
  ],
  Mouse: [
    [
      [
        'AddMouseJoint',
        'Add mouse joint',
        'Take hold of an object at a position, to pull it toward a target that can be moved.',
        'Add a mouse joint to _PARAM0_ at _PARAM2_;_PARAM3_',
      ],
      [
        ...object('Object'),
        number('Target X'),
        number('Target Y'),
        optional('Maximum force (non-negative)', 500),
        ...spring(10),
        idVariable,
      ],
    ],
    [
      [
        'MouseJointTarget',
        'Mouse joint target',
        'Set a mouse joint target.',
        'Set the target of mouse joint _PARAM2_ to _PARAM3_;_PARAM4_',
      ],
      onJoint(number('Target X'), number('Target Y')).parameters,
      'setMouseJointTarget',
    ],
  ],
  Wheel: [
    [
      [
        'AddWheelJoint',
        'Add wheel joint',
        'Add a wheel joint between two objects. Higher frequencies means higher suspensions. Damping determines oscillations, critical damping of 1 means no oscillations.',
        'Add a wheel joint between _PARAM0_ and _PARAM4_',
      ],
      [...ends, number('Axis angle'), ...spring(10), ...motor('torque'), ...tail],
    ],
  ],
  Weld: [
    [
      [
        'AddWeldJoint',
        'Add weld joint',
        'Add a weld joint between two objects.',
        'Add a weld joint between _PARAM0_ and _PARAM4_',
      ],
      [...ends, optional('Reference angle', 0), ...spring(10), ...tail],
    ],
  ],
  Rope: [
    [
      [
        'AddRopeJoint',
        'Add rope joint',
        'Add a rope joint between two objects. The maximum length is converted to meters using the world scale on X.',
        'Add a rope joint between _PARAM0_ and _PARAM4_',
      ],
      [...ends, optional(`Maximum length ${currentDistance}`, -1), ...tail],
    ],
  ],
  Friction: [
    [
      [
        'AddFrictionJoint',
        'Add friction joint',
        'Add a friction joint between two objects.',
        'Add a friction joint between _PARAM0_ and _PARAM4_',
      ],
      [...ends, ...maxima, ...tail],
    ],
  ],
  Motor: [
    [
      [
        'AddMotorJoint',
        'Add motor joint',
        'Add a motor joint between two objects. The position and angle offsets are relative to the first object.',
        'Add a motor joint between _PARAM0_ and _PARAM2_',
      ],
      [
        ...object('First object'),
        secondObject,
        number('Offset X position'),
        number('Offset Y position'),
        number('Offset Angle'),
        ...maxima,
        optional('Correction factor', 1),
        ...tail,
      ],
    ],
    [
      [
        'MotorJointOffset',
        'Motor joint offset',
        'Modify a motor joint offset.',
        'Set offset to _PARAM3_;_PARAM4_ for motor joint _PARAM2_',
      ],
      onJoint(number('Offset X'), number('Offset Y')).parameters,
      'setMotorJointOffset',
    ],
  ],
};

/** Each row lists its object and behavior itself: their labels differ. */
export const jointInstructions: InstructionRow[] = [
  ...general,
  ...jointValues.flatMap(([kind, values]) => [
    ...actions[kind].map(([texts, parameters, call]) =>
      row('action', placeOf(kind), texts, { parameters, ...(call && { call }) }),
    ),
    ...describeValues(kind, values),
  ]),
];
