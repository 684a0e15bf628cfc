/*
 * Declares the 3D physics car as one row of data: its texts, its properties, the files it includes
 * and its instructions. The instructions form three groups, which simulate the controls, read the
 * state of the car, and read or change its engine settings. No simulation happens here: `call`,
 * `get` and `set` hold the names of methods of the runtime behavior, so renaming one of those
 * methods means changing the string here as well.
 */
import type { BehaviorRow } from '@core/tables/extensionTable';
import { expression } from '@core/tables/parameters';
import { carProperties } from '../internal/carProperties';
import { getIncludeFiles } from './includeFiles';

const icon = 'JsPlatform/Extensions/physics_car3d.svg';
/**
 * The keys take no parameter, while the two sticks take a force from -1 to 1. One stick covers one
 * axis, so the sign of the force chooses between its two directions and no angle is needed.
 */
const controls = { group: 'Car controls', icon };
/**
 * These values have `get` without `set`, as they result from driving. Signs carry meaning: a
 * negative steer angle is a turn to the left, and gear -1 is reverse while 0 is neutral.
 */
const state = { group: 'Car state', icon };
/**
 * These values have both `get` and `set`, so events can tune the engine during the game. Torque
 * and inertia pull in opposite ways: more torque helps on steep slopes, more inertia slows down
 * the acceleration.
 */
const configuration = { group: 'Car configuration', icon };

/**
 * The texts of a value are written by hand in the form that `describe` builds for the body.
 * `sentence` is a bare phrase such as `the engine speed`, while `subject` may add a unit and a
 * second sentence. Both start with a lower-case `the`, so a new value should follow the same
 * pattern to read well beside the others. The keys of `sections` entries identify instructions and
 * differ from the method names: `EngineSpeed` is the key, `getEngineSpeed` the method.
 */
export const carBehavior: BehaviorRow = {
  name: 'PhysicsCar3D',
  fullName: '3D physics car',
  description:
    'Simulate a realistic car using the 3D physics engine. This is mostly useful for the car controlled by the player (it\'s usually too complex for other cars in a game).\n\nThis behavior is usually used with one or more "mapper" behavior to let the player move it.',
  icon,
  includeFiles: getIncludeFiles('PhysicsCar3DRuntimeBehavior'),
  properties: carProperties,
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
        SimulateHandBrakeKey: {
          name: 'Simulate hand brake key press',
          help: 'Simulate a press of the hand brake key.',
          sentence: 'Simulate pressing hand brake key for {object}',
          call: 'simulateHandBrakeKey',
        },
        SimulateAcceleratorStick: {
          name: 'Simulate accelerator stick control',
          help: 'Simulate an accelerator stick control.',
          sentence: 'Simulate an accelerator stick control for {object} with a {stickForce} force',
          parameters: { stickForce: expression('Stick force (between -1 and 1)') },
          isAdvanced: true,
          call: 'simulateAcceleratorStick',
        },
        SimulateSteeringStick: {
          name: 'Simulate steering stick control',
          help: 'Simulate a steering stick control.',
          sentence: 'Simulate a steering stick control for {object} with a {stickForce} force',
          parameters: { stickForce: expression('Stick force (between -1 and 1)') },
          isAdvanced: true,
          call: 'simulateSteeringStick',
        },
      },
    },
    {
      ...state,
      values: {
        SteerAngle: {
          name: 'Steer angle',
          subject: 'the current steer angle (in degree). The value is negative when cars turn left',
          sentence: 'the steer angle',
          value: { type: 'number', label: 'Steer angle (in degree)' },
          get: 'getSteerAngle',
        },
        EngineSpeed: {
          name: 'Engine speed',
          subject: 'the current engine speed (RPM)',
          sentence: 'the engine speed',
          value: { type: 'number', label: 'Engine speed (RPM)' },
          get: 'getEngineSpeed',
        },
        CurrentGear: {
          name: 'Current gear',
          subject: 'the current gear (-1 = reverse, 0 = neutral, 1 = 1st gear)',
          sentence: 'the current gear',
          value: { type: 'number', label: 'Current gear' },
          get: 'getCurrentGear',
        },
      },
      conditions: {
        IsOnFloor: {
          name: 'Is on floor',
          help: 'Check if any wheel is in contact with the ground.',
          sentence: '{object} is on floor',
          isSimple: true,
          call: 'isOnFloor',
        },
      },
    },
    {
      ...configuration,
      values: {
        EngineTorqueMax: {
          name: 'Engine max torque',
          subject:
            'the engine max torque (N·m). It allows cars to climb steep slopes and push heavy obstacles',
          sentence: 'the engine max torque',
          value: { type: 'number', label: 'Engine max torque (N·m)' },
          get: 'getEngineTorqueMax',
          set: 'setEngineTorqueMax',
        },
        EngineSpeedMax: {
          name: 'Engine max speed',
          subject: 'the engine max speed (RPM)',
          sentence: 'the engine max speed',
          value: { type: 'number', label: 'Engine max speed (RPM)' },
          get: 'getEngineSpeedMax',
          set: 'setEngineSpeedMax',
        },
        EngineInertia: {
          name: 'Engine inertia',
          subject: 'the engine inertia (kg·m²). It slows down car acceleration',
          sentence: 'the engine inertia',
          value: { type: 'number', label: 'Engine inertia (kg·m²)' },
          get: 'getEngineInertia',
          set: 'setEngineInertia',
        },
      },
    },
  ],
};
