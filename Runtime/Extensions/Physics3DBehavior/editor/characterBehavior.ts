/*
 * Declares the 3D physics character as one row of data: its texts, its properties, the files it
 * includes and its instructions. Events can simulate its keys or a stick, query and change its
 * movement, and tune its speeds, accelerations and jump. The entries hold names of methods of the
 * runtime behavior in `call`, `get` and `set`, and the movement itself is computed there. The
 * sections go back and forth between the state and configuration groups, so the settings of one
 * kind of movement follow its current speed.
 */
import type { BehaviorRow } from '@core/tables/extensionTable';
import { expression, yesNo } from '@core/tables/parameters';
import { characterProperties } from '../internal/characterProperties';
import { getIncludeFiles } from './includeFiles';

/**
 * Shared by the three groups below and by the behavior itself, so one change here updates them
 * together.
 */
const icon = 'JsPlatform/Extensions/physics_character3d.svg';
/**
 * The keys take no parameter, while the stick takes an angle and a force. An angle of 0° moves the
 * object to the right, 90° backward, and -90° or 270° forward. The angle already gives the
 * direction, so the force goes from 0 to 1, unlike the sticks of the car, which go from -1 to 1.
 * For example, an angle of 90 with a force of 0.5 asks for a backward move at half force.
 */
const controls = { group: 'Character controls', icon };
/**
 * What the character is doing now, spread over several sections. The forward and sideways speeds
 * are signed, with negative values for backward and left, whereas the fall and jump speeds stay
 * positive and are two separate values. That is why jumping and falling can both be true: near the
 * end of a jump, a fall speed of 250 against a jump speed of 200 already takes the object down.
 * Code that reads these conditions must not treat them as exclusive. Allowing a jump in the air is
 * not permanent and has to be repeated for another one.
 */
const state = { group: 'Character state', icon };
/**
 * Settings that last, as opposed to the current speeds. Most are values with `get` and `set`, but
 * the maximum falling speed has `get` alone, and its change is a separate action under the same
 * key. That action carries the extra `ifJumpingTry` option, so adding `set` to the value would
 * offer the same change twice. Its methods are `getMaxFallingSpeed` and `setMaxFallingSpeed`, not
 * the key with a prefix, so method names can't be derived from the keys here. Keeping the object
 * angle and the forward angle the same is a yes or no setting, hence a condition and an action in
 * place of a value.
 */
const configuration = { group: 'Character configuration', icon };

/**
 * The name is repeated as the behavior type of the platform condition in `bodyInstructions.ts`, so
 * the two strings must change together. That condition is declared there because it picks from two
 * lists, the characters and the platforms. The forward angle is also written as separate entries:
 * its condition takes a tolerance, so 90 ± 5 covers 85 to 95, where an exact comparison would
 * rarely hold for an angle that changes smoothly. Its action and its expression both read
 * `getForwardAngle`, and the action writes through `setForwardAngle`.
 */
export const characterBehavior: BehaviorRow = {
  name: 'PhysicsCharacter3D',
  fullName: '3D physics character',
  description:
    'Allow an object to jump and run on platforms that have the 3D physics behavior(and which are generally set to "Static" as type, unless the platform is animated/moved in events).\n\nThis behavior is usually used with one or more "mapper" behavior to let the player move it.',
  icon,
  includeFiles: getIncludeFiles('PhysicsCharacter3DRuntimeBehavior'),
  properties: characterProperties,
  sections: [
    {
      ...controls,
      actions: {
        SimulateForwardKey: {
          name: 'Simulate move forward key press',
          help: 'Simulate a press of the move forward key.',
          sentence: 'Simulate pressing Forward key for {object}',
          call: 'simulateForwardKey',
        },
        SimulateBackwardKey: {
          name: 'Simulate move backward key press',
          help: 'Simulate a press of the move backward key.',
          sentence: 'Simulate pressing Backward key for {object}',
          call: 'simulateBackwardKey',
        },
        SimulateRightKey: {
          name: 'Simulate move right key press',
          help: 'Simulate a press of the move right key.',
          sentence: 'Simulate pressing Right key for {object}',
          call: 'simulateRightKey',
        },
        SimulateLeftKey: {
          name: 'Simulate move left key press',
          help: 'Simulate a press of the move left key.',
          sentence: 'Simulate pressing Left key for {object}',
          call: 'simulateLeftKey',
        },
        SimulateJumpKey: {
          name: 'Simulate jump key press',
          help: 'Simulate a press of the jump key.',
          sentence: 'Simulate pressing Jump key for {object}',
          call: 'simulateJumpKey',
        },
        SimulateStick: {
          name: 'Simulate stick control',
          help: 'Simulate a stick control.',
          sentence:
            'Simulate a stick control for {object} with a {stickAngle} angle and a {stickForce} force',
          parameters: {
            stickAngle: {
              ...expression('Stick angle (in degrees)'),
              longDescription:
                'A stick angle for a 3D Physics character of 0° means the object will move to the right, 90° backward and -90° (or 270°) forward.',
            },
            stickForce: expression('Stick force (between 0 and 1)'),
          },
          isAdvanced: true,
          hint: "Simulating a stick control is usually used for connecting gamepads. For NPCs, it's usually better to rotate them toward target & simulate forward key instead.",
          call: 'simulateStick',
        },
      },
    },
    {
      ...state,
      conditions: {
        CanJump: {
          name: 'Can jump',
          help: 'Check if the object can jump.',
          sentence: '{object} can jump',
          isSimple: true,
          call: 'canJump',
        },
        IsMovingEvenALittle: {
          name: 'Is moving',
          help: 'Check if the object is moving (whether it is on the floor or in the air).',
          sentence: '{object} is moving',
          isSimple: true,
          call: 'isMovingEvenALittle',
        },
        IsOnFloor: {
          name: 'Is on floor',
          help: 'Check if the object is on a platform.',
          sentence: '{object} is on floor',
          isSimple: true,
          call: 'isOnFloor',
        },
        IsJumping: {
          name: 'Is jumping',
          help: 'Check if the object is jumping.',
          sentence: '{object} is jumping',
          isSimple: true,
          call: 'isJumping',
        },
      },
      actions: {
        SetCanJump: {
          name: 'Allow jumping again',
          help: "When this action is executed, the object is able to jump again, even if it is in the air: this can be useful to allow a double jump for example. This is not a permanent effect: you must call again this action every time you want to allow the object to jump (apart if it's on the floor).",
          sentence: 'Allow {object} to jump again',
          isSimple: true,
          call: 'setCanJump',
        },
        SetCanNotAirJump: {
          name: 'Forbid jumping again in the air',
          help: 'This revokes the effect of "Allow jumping again". The object is made unable to jump while in mid air. This has no effect if the object is not in the air.',
          sentence: 'Forbid {object} to air jump',
          call: 'setCanNotAirJump',
        },
        AbortJump: {
          name: 'Abort jump',
          help: "Abort the current jump and stop the object vertically. This action doesn't have any effect when the character is not jumping.",
          sentence: 'Abort the current jump of {object}',
          call: 'abortJump',
        },
      },
    },
    {
      ...configuration,
      conditions: {
        ShouldBindObjectAndForwardAngle: {
          name: 'Should bind object and forward angle',
          help: 'Check if the object angle and forward angle should be kept the same.',
          sentence: 'Keep {object} angle and forward angle the same',
          call: 'shouldBindObjectAndForwardAngle',
        },
      },
    },
    {
      ...state,
      conditions: {
        IsFalling: {
          name: 'Is falling',
          help: 'Check if the object is falling.\nNote that the object can be flagged as jumping and falling at the same time: at the end of a jump, the fall speed becomes higher than the jump speed.',
          sentence: '{object} is falling',
          call: 'isFalling',
        },
        IsForwardAngleAround: {
          name: 'Forward angle',
          help: 'Compare the angle used by the character to go forward.',
          sentence: 'Forward angle of {object} is {angle} ± {tolerance}°',
          parameters: {
            angle: expression('Angle (in degrees)'),
            tolerance: expression('Tolerance (in degrees)'),
          },
          call: 'isForwardAngleAround',
        },
      },
      actions: {
        SetForwardAngle: {
          name: 'Forward angle',
          help: 'Change the angle used by the character to go forward.',
          sentence: 'the forward angle',
          changes: { type: 'number', label: 'Angle (in degrees)' },
          get: 'getForwardAngle',
          call: 'setForwardAngle',
        },
      },
      numbers: {
        ForwardAngle: {
          name: 'Forward angle of the character',
          help: 'Return the angle used by the character to go forward.',
          call: 'getForwardAngle',
        },
      },
    },
    {
      ...configuration,
      actions: {
        SetShouldBindObjectAndForwardAngle: {
          name: 'Should bind object and forward angle',
          help: 'Enable or disable keeping the object angle and forward angle the same.',
          sentence: 'Should bind {object} angle and forward angle: {keepObjectAngle}',
          parameters: {
            keepObjectAngle: {
              ...yesNo('Keep object angle and forward direction the same', 'false'),
              isOptional: false,
            },
          },
          call: 'setShouldBindObjectAndForwardAngle',
        },
      },
    },
    {
      ...state,
      values: {
        CurrentForwardSpeed: {
          name: 'Current forward speed',
          subject:
            'the current forward speed of the object. The object moves backward with negative values and forward with positive ones',
          sentence: 'the current forward speed',
          value: { type: 'number', label: 'Speed (in pixels per second)' },
          get: 'getCurrentForwardSpeed',
          set: 'setCurrentForwardSpeed',
        },
      },
    },
    {
      ...configuration,
      values: {
        ForwardAcceleration: {
          name: 'Forward acceleration',
          subject: 'the forward acceleration of an object',
          sentence: 'the forward acceleration',
          value: { type: 'number', label: 'Acceleration (in pixels per second per second)' },
          isAdvanced: true,
          get: 'getForwardAcceleration',
          set: 'setForwardAcceleration',
        },
        ForwardDeceleration: {
          name: 'Forward deceleration',
          subject: 'the forward deceleration of an object',
          sentence: 'the forward deceleration',
          value: { type: 'number', label: 'Deceleration (in pixels per second per second)' },
          isAdvanced: true,
          get: 'getForwardDeceleration',
          set: 'setForwardDeceleration',
        },
        ForwardSpeedMax: {
          name: 'Forward max speed',
          subject: 'the forward max speed of the object',
          sentence: 'the forward max speed',
          value: { type: 'number', label: 'Speed (in pixels per second)' },
          get: 'getForwardSpeedMax',
          set: 'setForwardSpeedMax',
        },
      },
    },
    {
      ...state,
      values: {
        CurrentSidewaysSpeed: {
          name: 'Current sideways speed',
          subject:
            'the current sideways speed of the object. The object moves to the left with negative values and to the right with positive ones',
          sentence: 'the current sideways speed',
          value: { type: 'number', label: 'Speed (in pixels per second)' },
          get: 'getCurrentSidewaysSpeed',
          set: 'setCurrentSidewaysSpeed',
        },
      },
    },
    {
      ...configuration,
      values: {
        SidewaysAcceleration: {
          name: 'Sideways acceleration',
          subject: 'the sideways acceleration of an object',
          sentence: 'the sideways acceleration',
          value: { type: 'number', label: 'Acceleration (in pixels per second per second)' },
          isAdvanced: true,
          get: 'getSidewaysAcceleration',
          set: 'setSidewaysAcceleration',
        },
        SidewaysDeceleration: {
          name: 'Sideways deceleration',
          subject: 'the sideways deceleration of an object',
          sentence: 'the sideways deceleration',
          value: { type: 'number', label: 'Deceleration (in pixels per second per second)' },
          isAdvanced: true,
          get: 'getSidewaysDeceleration',
          set: 'setSidewaysDeceleration',
        },
        SidewaysSpeedMax: {
          name: 'Sideways max speed',
          subject: 'the sideways max speed of the object',
          sentence: 'the sideways max speed',
          value: { type: 'number', label: 'Speed (in pixels per second)' },
          get: 'getSidewaysSpeedMax',
          set: 'setSidewaysSpeedMax',
        },
      },
    },
    {
      ...state,
      values: {
        CurrentFallSpeed: {
          name: 'Current falling speed',
          subject: 'the current falling speed of the object. Its value is always positive.',
          sentence: 'the current falling speed',
          value: { type: 'number', label: 'Speed to compare to (in pixels per second)' },
          isAdvanced: true,
          get: 'getCurrentFallSpeed',
          set: 'setCurrentFallSpeed',
        },
        CurrentJumpSpeed: {
          name: 'Current jump speed',
          subject: 'the current jump speed of the object. Its value is always positive.',
          sentence: 'the current jump speed',
          value: { type: 'number', label: 'Speed to compare to (in pixels per second)' },
          isAdvanced: true,
          get: 'getCurrentJumpSpeed',
          set: 'setCurrentJumpSpeed',
        },
      },
    },
    {
      ...configuration,
      values: {
        JumpSpeed: {
          name: 'Jump speed',
          subject: 'the jump speed of an object. Its value is always positive',
          sentence: 'the jump speed',
          value: { type: 'number', label: 'Speed (in pixels per second)' },
          get: 'getJumpSpeed',
          set: 'setJumpSpeed',
        },
        JumpSustainTime: {
          name: 'Jump sustain time',
          subject:
            'the jump sustain time of an object. This is the time during which keeping the jump button held allow the initial jump speed to be maintained',
          sentence: 'the jump sustain time',
          value: { type: 'number', label: 'Duration (in seconds)' },
          get: 'getJumpSustainTime',
          set: 'setJumpSustainTime',
        },
        Gravity: {
          name: 'Gravity',
          subject: 'the gravity applied on an object',
          sentence: 'the gravity',
          value: { type: 'number', label: 'Gravity (in pixels per second per second)' },
          isAdvanced: true,
          get: 'getGravity',
          set: 'setGravity',
        },
        FallingSpeedMax: {
          name: 'Maximum falling speed',
          subject: 'the maximum falling speed of an object',
          sentence: 'the maximum falling speed',
          value: { type: 'number', label: 'Max speed (in pixels per second)' },
          isAdvanced: true,
          get: 'getMaxFallingSpeed',
        },
      },
      actions: {
        FallingSpeedMax: {
          name: 'Maximum falling speed',
          help: 'Change the maximum falling speed of an object.',
          sentence: 'the maximum falling speed',
          changes: { type: 'number', label: 'Max speed (in pixels per second)' },
          options: { ifJumpingTry: yesNo('If jumping, try to preserve the current speed in the air') },
          isAdvanced: true,
          get: 'getMaxFallingSpeed',
          call: 'setMaxFallingSpeed',
        },
      },
    },
  ],
};
