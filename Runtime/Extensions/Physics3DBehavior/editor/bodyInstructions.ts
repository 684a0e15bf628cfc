/*
 * Describes, as plain data, the conditions, actions and values that a 3D physics body offers in
 * events, plus the conditions that pick from two lists of objects. Small builders turn a name, a
 * label and a unit into a section and derive the methods to call from that same name.
 * `bodyInstructions` gathers the sections whose calls are methods of the behavior, while
 * `pickingConditions` stays apart because its entries call functions by full path and declare
 * their object and behavior themselves. Everything is built once, from top to bottom, when the
 * module loads, so a helper held in a `const` must stand above the constants that call it.
 */
import { choice, objects, type Parameter, type Parameters, yesNo } from '@core/tables/parameters';
import type { Action, Condition, Section, Value } from '@core/tables/sections';
import { bodyTypes } from '../internal/bodyProperties';

/**
 * Shared by the sections below, except the platform condition at the end, which sets its own.
 */
export const icon = 'JsPlatform/Extensions/physics3d.svg';

/**
 * The capital letters end up in instruction names and so in method names: `X` gives `GravityX`,
 * then `getGravityX`. Changing the case here would break those calls.
 */
const axes = ['X', 'Y', 'Z'] as const;
const number = (label: string): Parameter => ({ type: 'expression', label });
/**
 * The keys match the `{x}`, `{y}` and `{z}` placeholders of the sentences. The caller supplies the
 * label for an axis, so `Around X (in N·m)` and `X of the axis` come from the same helper.
 */
const vector = (label: (axis: string) => string) => ({
  x: number(label('X')),
  y: number(label('Y')),
  z: number(label('Z')),
});
/**
 * The keys differ from those of `vector`, so that both can be spread into one `parameters` object
 * without one overwriting the other, as the push at a point and the hinge joint do.
 */
const position = (subject: string) => ({
  positionX: number(`${subject} X (in pixels)`),
  positionY: number(`${subject} Y (in pixels)`),
  positionZ: number(`${subject} Z (in pixels)`),
});

/** An expression, a condition and an action, implemented by `get<name>` and `set<name>`. */
function value(group: string, name: string, fullName: string, unit: string, help = ''): Section {
  // The name is used three times: as the key, after `get` and after `set`. `Density` therefore
  // needs both `getDensity` and `setDensity` on the behavior, and renaming it here renames the
  // methods that are looked for.
  return { group, icon, values: { [name]: { ...describe(name, fullName, unit, help), set: `set${name}` } } };
}
/**
 * Same as `value` but without `set`, for results that can be read and not assigned, such as the
 * mass.
 */
const readOnlyValue = (group: string, name: string, fullName: string, unit: string, help = ''): Section => ({
  group,
  icon,
  values: { [name]: describe(name, fullName, unit, help) },
});
/**
 * Builds the part that `value` and `readOnlyValue` share. For `MassOverride`, the label becomes
 * `Mass override (in kilograms)`, the subject `the mass override. At 0, the mass comes from the
 * density` and the getter `getMassOverride`. An empty unit leaves the label without parentheses,
 * and an empty help leaves the subject equal to the sentence.
 */
function describe(name: string, fullName: string, unit: string, help: string): Value {
  // Lowers just the first letter, so that an axis keeps its capital: `Linear velocity X` becomes
  // `the linear velocity X`. The name must not be empty, since its first character would then be
  // undefined and the call would throw.
  const sentence = `the ${fullName[0]!.toLowerCase()}${fullName.slice(1)}`;
  return {
    name: fullName,
    subject: help ? `${sentence}. ${help}` : sentence,
    sentence,
    value: { type: 'number', label: unit ? `${fullName} (in ${unit})` : fullName },
    get: `get${name}`,
  };
}

/**
 * Gravity belongs to the scene, although it is set through the behavior of one object. It is in
 * newtons per kilogram, which equals meters per second squared, whereas the velocities below are
 * in pixels; the world scale is the ratio between the two.
 */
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

/**
 * `isOptional` comes after the spread so that it overrides whatever `yesNo` returns. The bullet,
 * fixed rotation, layer and mask actions share this one object.
 */
const enable: Parameter = { ...yesNo('Enable', 'yes'), isOptional: false };
/**
 * Derived from the list that also fills the choice of `SetBodyType`, so a type added there appears
 * in both places and needs a matching `is` method on the behavior.
 */
const bodyTypeConditions: Record<string, Condition> = Object.fromEntries(
  bodyTypes.map((type) => {
    const word = type.toLowerCase();
    const texts = { name: `Is ${word}`, help: `Check if the object is ${word}.` };
    // A type `Static` gives the key `IsStatic` and the call `isStatic`: these keep the capital,
    // while the texts use the lowered word.
    return [`Is${type}`, { ...texts, sentence: `{object} is ${word}`, call: `is${type}` }];
  }),
);
const settings: Section[] = [
  {
    group: 'Body settings',
    icon,
    conditions: {
      ...bodyTypeConditions,
      IsBullet: {
        name: 'Is treated as a bullet',
        help: 'Check if the object is treated as a bullet.',
        sentence: '{object} is a bullet',
        call: 'isBullet',
      },
      HasFixedRotation: {
        name: 'Has fixed rotation',
        help: 'Check if the rotation of the object is fixed.',
        sentence: '{object} has a fixed rotation',
        call: 'hasFixedRotation',
      },
    },
    actions: {
      SetBodyType: {
        name: 'Body type',
        help: 'Make the object static, dynamic or kinematic. A mesh always stays static.',
        sentence: 'Make {object} a {type} body',
        parameters: { type: choice('Type', bodyTypes) },
        call: 'setBodyType',
      },
      SetBullet: {
        name: 'Treat as a bullet',
        help: 'Detect the collisions of a fast object more accurately, so that it does not go through thin walls.',
        sentence: 'Treat {object} as a bullet: {enable}',
        parameters: { enable },
        call: 'setBullet',
      },
      SetFixedRotation: {
        name: 'Fixed rotation',
        help: 'Keep collisions and torques from rotating the object.',
        sentence: 'Fix the rotation of {object}: {enable}',
        parameters: { enable },
        call: 'setFixedRotation',
      },
    },
  },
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

/**
 * The label alone states the range here. Numbering starts at 1, not 0, and the two conditions and
 * two actions on layers and masks share this parameter.
 */
const layer = number('Layer (1 to 8)');
/**
 * A layer says what the object belongs to, a mask what it collides with. Layers 5 to 8 are the
 * ones for moving bodies, in line with the upper four bits of `layers` that the property panel
 * shows separately.
 */
const filtering: Section = {
  group: 'Filtering',
  icon,
  conditions: {
    IsLayerEnabled: {
      name: 'Layer enabled',
      help: 'Check if the object belongs to a layer.',
      sentence: '{object} belongs to the layer {layer}',
      parameters: { layer },
      call: 'isLayerEnabled',
    },
    IsMaskEnabled: {
      name: 'Mask enabled',
      help: 'Check if the object collides with the objects of a layer.',
      sentence: '{object} collides with the layer {layer}',
      parameters: { layer },
      call: 'isMaskEnabled',
    },
  },
  actions: {
    EnableLayer: {
      name: 'Enable a layer',
      help: 'Add the object to a layer, or remove it. Layers 1 to 4 count while it is static, 5 to 8 while it is dynamic or kinematic.',
      sentence: 'Enable the layer {layer} of {object}: {enable}',
      parameters: { layer, enable },
      call: 'enableLayer',
    },
    EnableMask: {
      name: 'Enable a mask',
      help: 'Choose whether the object collides with the objects of a layer.',
      sentence: 'Make {object} collide with the layer {layer}: {enable}',
      parameters: { layer, enable },
      call: 'enableMask',
    },
  },
};

/**
 * The speed is the length of the linear velocity. It has no setter, as a length gives no direction
 * to move in.
 */
const velocities = [
  ...axes.map((axis) =>
    value('Velocity', `LinearVelocity${axis}`, `Linear velocity ${axis}`, 'pixels per second'),
  ),
  readOnlyValue('Velocity', 'LinearVelocityLength', 'Speed', 'pixels per second'),
  ...axes.map((axis) =>
    value('Velocity', `AngularVelocity${axis}`, `Angular velocity ${axis}`, 'degrees per second'),
  ),
];

/**
 * This text and the next also serve the torque and the angular impulse. An impulse is a force
 * multiplied by a time: 60 N kept up for one second changes the velocity as much as a single
 * impulse of 60 N·s.
 */
const forceHelp = 'It lasts one frame: apply it in each frame for as long as it should act.';
const impulseHelp = 'It changes the velocity at once, like a hit: apply it only once.';
/**
 * Makes three actions from one name. `Force` gives `ApplyForceAtCenter`, `ApplyForce` and
 * `ApplyForceTowardPosition`, with calls that differ by a lower-case `a`. Since the results are
 * spread into one object, two calls with the same `name` would overwrite each other. The `subject`
 * brings its own article.
 */
const pushes = (name: string, subject: string, unit: string, help: string): Record<string, Action> => {
  const components = vector((axis) => `${axis} component (in ${unit})`);
  // Braces without a dollar sign stay in the text as placeholders: this gives `Apply a force of
  // {x} ; {y} ; {z} to {object}`, which the action at a point then extends.
  const sentence = `Apply ${subject} of {x} ; {y} ; {z} to {object}`;
  return {
    [`Apply${name}AtCenter`]: {
      name: `Apply ${subject}`,
      help: `Push the object at its center of mass. ${help}`,
      sentence,
      parameters: components,
      call: `apply${name}AtCenter`,
    },
    [`Apply${name}`]: {
      name: `Apply ${subject} at a point`,
      help: `Push the object at a point of the scene, which also makes it spin. ${help}`,
      sentence: `${sentence} at {positionX} ; {positionY} ; {positionZ}`,
      parameters: { ...components, ...position('Point') },
      call: `apply${name}`,
    },
    [`Apply${name}TowardPosition`]: {
      name: `Apply ${subject} toward a position`,
      help: `Push the object toward a position, or away from it with a negative strength. ${help}`,
      sentence: `Apply ${subject} of {strength} to {object} toward {positionX} ; {positionY} ; {positionZ}`,
      parameters: { strength: number(`Strength (in ${unit})`), ...position('Position') },
      call: `apply${name}TowardPosition`,
    },
  };
};
const forces: Section = {
  group: 'Forces & impulses',
  icon,
  actions: {
    ...pushes('Force', 'a force', 'N', forceHelp),
    ...pushes('Impulse', 'an impulse', 'N·s', impulseHelp),
    ApplyTorque: {
      name: 'Apply a torque',
      help: `Make the object spin. ${forceHelp}`,
      sentence: 'Apply a torque of {x} ; {y} ; {z} to {object}',
      parameters: vector((axis) => `Around ${axis} (in N·m)`),
      call: 'applyTorque',
    },
    ApplyAngularImpulse: {
      name: 'Apply an angular impulse',
      help: `Make the object spin. ${impulseHelp}`,
      sentence: 'Apply an angular impulse of {x} ; {y} ; {z} to {object}',
      parameters: vector((axis) => `Around ${axis} (in N·m·s)`),
      call: 'applyAngularImpulse',
    },
  },
};

/**
 * The label is what tells the user that the other object needs the behavior too, as no behavior
 * parameter goes with it.
 */
const other: Parameter = { type: 'objectPtr', label: 'Other object (with the 3D physics behavior)' };
/**
 * Follows a verb in the ball and hinge sentences. Its placeholders must keep the names of `other`
 * and of the keys made by `position`.
 */
const atAnchor = '{object} to {other} at {positionX} ; {positionY} ; {positionZ}';
const joints: Section = {
  group: 'Joints',
  icon,
  actions: {
    AddFixedJoint: {
      name: 'Add a fixed joint',
      help: 'Weld two objects together, as they are placed now.',
      sentence: 'Weld {object} to {other}',
      parameters: { other },
      call: 'addFixedJoint',
    },
    AddBallJoint: {
      name: 'Add a ball joint',
      help: 'Pin two objects together at a point, around which they turn freely (chains, pendulums).',
      sentence: `Pin ${atAnchor}`,
      parameters: { other, ...position('Anchor') },
      call: 'addBallJoint',
    },
    AddHingeJoint: {
      name: 'Add a hinge joint',
      help: 'Join two objects so that they only turn around an axis (doors, seesaws).',
      sentence: `Hinge ${atAnchor}, around the axis {x} ; {y} ; {z}`,
      parameters: { other, ...position('Anchor'), ...vector((axis) => `${axis} of the axis`) },
      call: 'addHingeJoint',
    },
    RemoveJoints: {
      name: 'Remove the joints',
      help: 'Remove all the joints that hold the object.',
      sentence: 'Remove the joints of {object}',
      call: 'removeJoints',
    },
  },
};

/**
 * A builder makes one section per value, so several sections carry the same `group` text.
 */
export const bodyInstructions: Section[] = [...world, ...settings, filtering, ...velocities, forces, joints];

/**
 * The keys `object` and `behavior` are spelled out because these conditions have no behavior as
 * context. `behavior` is the type that the listed objects must have, such as `PhysicsCharacter3D`
 * for the platform condition.
 */
const listWith = (label: string, behavior: string): Parameters => ({
  object: objects(label),
  behavior: { type: 'behavior', label: 'Behavior', extraInfo: behavior },
});
const collision = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  parameters: { ...listWith('Object', 'Physics3DBehavior'), other: objects('Other object') },
  picks: true,
  call: `vnrt.physics3d.${call}`,
});

/** These pick instances of two lists, which methods of a behavior can't do. */
export const pickingConditions: Section[] = [
  {
    group: 'Collision',
    icon,
    context: 'none',
    conditions: {
      Collision: collision(
        'Collision',
        'Check if the physics shapes of two objects touch.',
        '{object} is colliding with {other}',
        'areColliding',
      ),
      CollisionStarted: collision(
        'Collision started',
        'Check if two objects have started to touch in this frame.',
        '{object} started colliding with {other}',
        'haveStartedColliding',
      ),
      CollisionStopped: collision(
        'Collision stopped',
        'Check if two objects have stopped touching in this frame.',
        '{object} stopped colliding with {other}',
        'haveStoppedColliding',
      ),
    },
  },
  {
    group: 'Collision',
    icon: 'JsPlatform/Extensions/physics_car3d.svg',
    context: 'none',
    conditions: {
      IsObjectOnGivenFloor: {
        name: 'Character is on given platform',
        help: 'Check if a 3D physics character is on a given platform.',
        sentence: '{object} is on platform {platforms}',
        parameters: {
          ...listWith('Object', 'PhysicsCharacter3D'),
          platforms: objects('Platforms'),
          platformBehavior: { type: 'behavior', label: 'Behavior', extraInfo: 'Physics3DBehavior' },
        },
        picks: true,
        call: 'vnrt.physics3d.isOnPlatform',
      },
    },
  },
];
