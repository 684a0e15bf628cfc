import { choice, type Parameter, type Parameters, yesNo } from '@core/tables/parameters';
import type { Action, Condition, Section } from '@core/tables/sections';
import { bodyTypes } from '../internal/bodyProperties';
import { icon, lowerFirst, number } from './rows';

/** An expression, a condition and an action, implemented by `get<name>` and `set<name>`. */
function value(group: string, name: string, fullName: string, unit = '', help = ''): Section {
  const sentence = `the ${lowerFirst(fullName)}`;
  const subject = help ? `${sentence}. ${help}` : sentence;
  const label = unit ? `${fullName} (in ${unit})` : fullName;
  const entry = { name: fullName, subject, sentence, value: { type: 'number', label } };
  return { group, icon, values: { [name]: { ...entry, get: `get${name}`, set: `set${name}` } } };
}

const enable: Parameter = { ...yesNo('Enable', 'yes'), isOptional: false };
const settings = { group: 'Body settings', icon };

/** The action that switches something, and its condition. */
const flag = (name: string, fullName: string, help: string, state: string): Section => ({
  ...settings,
  conditions: {
    [`Is${name}`]: {
      name: fullName,
      help: `Check if the object ${state}.`,
      sentence: `{object} ${state}`,
      call: `is${name}`,
    },
  },
  actions: {
    [`Set${name}`]: {
      name: fullName,
      help,
      sentence: `${fullName} for {object}: {enable}`,
      parameters: { enable },
      call: `set${name}`,
    },
  },
});

const filter = (name: 'Layer' | 'Mask', meaning: string): Section => {
  const noun = name.toLowerCase();
  const which = number(`${name} (1 to 16)`);
  return {
    group: 'Collision filtering',
    icon,
    conditions: {
      [`Is${name}Enabled`]: {
        name: `${name} enabled`,
        help: `Check if the object ${meaning}.`,
        sentence: `{object} has ${noun} {which} enabled`,
        parameters: { which },
        call: `is${name}Enabled`,
      },
    },
    actions: {
      [`Enable${name}`]: {
        name: `Enable a ${noun}`,
        help: `Choose whether the object ${meaning}.`,
        sentence: `Enable ${noun} {which} for {object}: {enable}`,
        parameters: { which, enable },
        call: `enable${name}`,
      },
    },
  };
};

const bodyTypeConditions: Record<string, Condition> = Object.fromEntries(
  bodyTypes.map((type) => {
    const word = type.toLowerCase();
    const texts = { name: `Is ${word}`, help: `Check if the object is ${word}.` };
    return [`Is${type}`, { ...texts, sentence: `{object} is ${word}`, call: `is${type}` }];
  }),
);

const worldAndBody: Section[] = [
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
  {
    group: 'World',
    icon,
    numbers: {
      WorldScale: {
        name: 'World scale',
        help: 'Return the number of pixels in a meter.',
        call: 'getWorldScale',
      },
    },
  },
  {
    ...settings,
    conditions: bodyTypeConditions,
    actions: {
      SetBodyType: {
        name: 'Body type',
        help: 'Make the object static, dynamic or kinematic.',
        sentence: 'Make {object} a {type} body',
        parameters: { type: choice('Type', bodyTypes) },
        call: 'setBodyType',
      },
    },
  },
  flag(
    'Bullet',
    'Treat as a bullet',
    'Detect the collisions of a fast object more accurately, so that it does not go through other moving objects.',
    'is treated as a bullet',
  ),
  flag(
    'RotationFixed',
    'Fixed rotation',
    'Keep collisions and torques from rotating the object.',
    'has a fixed rotation',
  ),
  flag(
    'SleepingAllowed',
    'Allow sleeping',
    'Let the engine stop simulating the object while it rests.',
    'is allowed to sleep',
  ),
  {
    ...settings,
    conditions: {
      IsSleeping: {
        name: 'Is sleeping',
        help: 'Check if the object rests, and is no longer simulated.',
        sentence: '{object} is sleeping',
        call: 'isSleeping',
      },
    },
  },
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
  filter('Layer', 'is on a collision layer'),
  filter('Mask', 'collides with the objects of a collision layer'),
];

const velocity = { group: 'Velocity', icon };
const velocities: Section[] = [
  ...['X', 'Y'].map((axis) =>
    value('Velocity', `LinearVelocity${axis}`, `Linear velocity ${axis}`, 'pixels per second'),
  ),
  {
    ...velocity,
    isUnscoped: true,
    conditions: {
      LinearVelocity: {
        name: 'Linear velocity',
        help: 'Compare how fast an object moves. After a collision, it has already slowed down: to know how hard it hit, keep its velocity in a variable at the end of each frame.',
        sentence: 'the linear velocity',
        compares: { type: 'number', label: 'Speed to compare to (in pixels per second)' },
        call: 'getLinearVelocityLength',
      },
      LinearVelocityAngle: {
        name: 'Linear velocity angle',
        help: 'Test an object linear velocity angle.',
        sentence: 'the linear velocity angle',
        compares: { type: 'number', label: 'Angle to compare to (in degrees)' },
        isHidden: true,
        call: 'getLinearVelocityAngle',
      },
    },
  },
  {
    ...velocity,
    conditions: {
      IsLinearVelocityAngleAround: {
        name: 'Linear velocity angle',
        help: 'Compare the linear velocity angle of the object.',
        sentence: 'Angle of movement of {object} is {angle} ± {tolerance}°',
        parameters: { angle: number('Angle (in degrees)'), tolerance: number('Tolerance (in degrees)') },
        call: 'isLinearVelocityAngleAround',
      },
    },
  },
  {
    ...velocity,
    isUnscoped: true,
    conditions: {
      AngularVelocity: {
        name: 'Angular velocity',
        help: 'Test an object angular velocity.',
        sentence: 'the angular velocity',
        compares: { type: 'number', label: 'Angular speed to compare to (in degrees per second)' },
        call: 'getAngularVelocity',
      },
    },
    actions: {
      LinearVelocityAngle: {
        name: 'Linear velocity towards an angle',
        help: 'Set the linear velocity towards an angle.',
        sentence:
          'Set the linear velocity of {object} towards angle: {angle} degrees, speed: {speed} pixels per second',
        parameters: { angle: number('Angle'), speed: number('Speed (in pixels per second)') },
        get: 'getLinearVelocityAngle',
        call: 'setLinearVelocityAngle',
      },
      AngularVelocity: {
        name: 'Angular velocity',
        help: 'Modify an object angular velocity.',
        sentence: 'the angular velocity',
        changes: { type: 'number', label: 'Angular speed (in degrees per second)' },
        get: 'getAngularVelocity',
        call: 'setAngularVelocity',
      },
    },
    numbers: {
      LinearVelocity: {
        name: 'Linear velocity',
        help: 'Get the linear velocity of an object.',
        call: 'getLinearVelocityLength',
      },
      LinearVelocityAngle: {
        name: 'Linear velocity angle',
        help: 'Get the linear velocity angle of an object.',
        call: 'getLinearVelocityAngle',
      },
      AngularVelocity: {
        name: 'Angular velocity',
        help: 'Get the angular velocity of an object.',
        call: 'getAngularVelocity',
      },
    },
  },
];

const force = 'A force is like an acceleration but depends on the mass.';
const impulse = 'An impulse is like a speed addition but depends on the mass.';
const point = {
  pointX: number('Application point on X axis'),
  pointY: number(
    'Application point on Y axis',
    'Use `MassCenterX` and `MassCenterY` expressions to avoid any rotation.',
  ),
};
const target = { targetX: number('X position'), targetY: number('Y position') };
const push = (
  name: string,
  help: string,
  sentence: string,
  parameters: Parameters,
  call: string,
): Action => ({
  name,
  help,
  sentence,
  parameters,
  call,
});
const impulseUnit = '(N·s or kg·m·s⁻¹)';
const forces: Section = {
  group: 'Forces & impulses',
  icon,
  isUnscoped: true,
  actions: {
    ApplyForce: push(
      'Apply force',
      'Apply a force to the object over time. It "accelerates" an object and must be used every frame during a time period.',
      'Apply to {object} a force of {x};{y}',
      { x: number('X component (N)'), y: number('Y component (N)', force), ...point },
      'applyForce',
    ),
    ApplyPolarForce: push(
      'Apply force (angle)',
      'Apply a force to the object over time using polar coordinates. It "accelerates" an object and must be used every frame during a time period.',
      'Apply to {object} a force of angle {angle} and length {length}',
      { angle: number('Angle'), length: number('Length (N)', force), ...point },
      'applyPolarForce',
    ),
    ApplyForceTowardPosition: push(
      'Apply force toward position',
      'Apply a force to the object over time to move it toward a position. It "accelerates" an object and must be used every frame during a time period.',
      'Apply to {object} a force of length {length} towards {targetX};{targetY}',
      { length: number('Length (N)', force), ...target, ...point },
      'applyForceTowardPosition',
    ),
    ApplyImpulse: push(
      'Apply impulse',
      'Apply an impulse to the object. It instantly changes the speed, to give an initial speed for instance.',
      'Apply to {object} an impulse of {x};{y}',
      {
        x: number(`X component ${impulseUnit}`),
        y: number(`Y component ${impulseUnit}`, impulse),
        ...point,
      },
      'applyImpulse',
    ),
    ApplyPolarImpulse: push(
      'Apply impulse (angle)',
      'Apply an impulse to the object using polar coordinates. It instantly changes the speed, to give an initial speed for instance.',
      'Apply to {object} an impulse of angle {angle} and length {length} (applied at {pointX};{pointY})',
      { angle: number('Angle'), length: number(`Length ${impulseUnit}`, impulse), ...point },
      'applyPolarImpulse',
    ),
    ApplyImpulseTowardPosition: push(
      'Apply impulse toward position',
      'Apply an impulse to the object to move it toward a position. It instantly changes the speed, to give an initial speed for instance.',
      'Apply to {object} an impulse of length {length} towards {targetX};{targetY} (applied at {pointX};{pointY})',
      { length: number(`Length ${impulseUnit}`, impulse), ...target, ...point },
      'applyImpulseTowardPosition',
    ),
    ApplyTorque: push(
      'Apply torque (rotational force)',
      'Apply a torque (also called "rotational force") to the object. It "accelerates" an object rotation and must be used every frame during a time period.',
      'Apply to {object} a torque of {torque}',
      {
        torque: number('Torque (N·m)', 'A torque is like a rotation acceleration but depends on the mass.'),
      },
      'applyTorque',
    ),
    ApplyAngularImpulse: push(
      'Apply angular impulse (rotational impulse)',
      'Apply an angular impulse (also called a "rotational impulse") to the object. It instantly changes the rotation speed, to give an initial speed for instance.',
      'Apply to {object} an angular impulse of {impulse}',
      {
        impulse: number(
          'Angular impulse (N·m·s)',
          'An impulse is like a rotation speed addition but depends on the mass.',
        ),
      },
      'applyAngularImpulse',
    ),
  },
};

const masses: Section = {
  icon,
  numbers: {
    Mass: { name: 'Mass', help: 'Return the mass of the object (in kilograms)', call: 'getMass' },
    Inertia: {
      name: 'Inertia',
      help: 'Return the rotational inertia of the object (in kilograms · meters²)',
      call: 'getInertia',
    },
    MassCenterX: { name: 'Mass center X', help: 'Mass center X', call: 'getMassCenterX' },
    MassCenterY: { name: 'Mass center Y', help: 'Mass center Y', call: 'getMassCenterY' },
  },
};

export const bodyInstructions = [...worldAndBody, ...velocities, forces, masses];

const collision = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  parameters: {
    object: { type: 'objectList', label: 'Object' },
    behavior: { type: 'behavior', label: 'Behavior', extraInfo: 'Physics2Behavior' },
    other: { type: 'objectList', label: 'Object' },
  },
  picks: true,
  call: `vnrt.physics2.${call}`,
});

/** These pick instances of two lists, which methods of a behavior can't do. */
export const collisionConditions: Section[] = [
  {
    icon,
    context: 'none',
    conditions: {
      Collision: collision(
        'Collision',
        'Check if two objects collide.',
        '{object} is colliding with {other}',
        'areObjectsColliding',
      ),
    },
  },
  {
    group: 'Collision',
    icon,
    context: 'none',
    conditions: {
      CollisionStarted: collision(
        'Collision started',
        'Check if two objects just started colliding during this frame.',
        '{object} started colliding with {other}',
        'haveObjectsStartedColliding',
      ),
      CollisionStopped: collision(
        'Collision stopped',
        'Check if two objects just stopped colliding at this frame.',
        '{object} stopped colliding with {other}',
        'haveObjectsStoppedColliding',
      ),
    },
  },
];
