import { topDownMovementProperties } from '../tables/behaviorProperties';
import { number, yesNo } from '../tables/parameters';
import type { Action } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';
import { advanced, numberProperty } from './entries';

const icon = 'CppPlatform/Extensions/topdownmovementicon.png';

const simulatedKey = (direction: string): Action => ({
  name: `Simulate ${direction} key press`,
  help: `Act as if the ${direction} key were held down. Use this for other keys, for buttons on the screen, or to steer enemies.`,
  sentence: `Simulate pressing ${direction} for {object}`,
  call: `simulate${direction[0]?.toUpperCase()}${direction.slice(1)}Key`,
});
const acceleration = 'Acceleration (in pixels per second, per second)';

export const topDownMovement: ExtensionDeclaration = {
  name: 'TopDownMovementBehavior',
  fullName: 'Top-down movement',
  help: 'Move an object in all directions, as seen from above.',
  category: 'Movement',
  icon,
  helpPath: '/behaviors/topdown',
  hasPrefix: true,
  behaviors: {
    TopDownMovementBehavior: {
      name: 'Top-down movement (4 or 8 directions)',
      defaultName: 'TopDownMovement',
      help: 'Let the player move an object up, down, left, right and, if wanted, diagonally, with the arrow keys. To stop it at walls, use the action "Separate objects".',
      icon,
      category: 'Movement',
      helpPath: '/behaviors/topdown',
      properties: topDownMovementProperties,
      sections: [
        {
          group: 'Top-down state',
          icon,
          isUnscoped: true,
          conditions: {
            IsMoving: {
              name: 'Is moving',
              help: 'Check if the object is moved by its top-down movement.',
              sentence: '{object} is moving',
              call: 'isMoving',
            },
          },
          numbers: {
            Speed: {
              name: 'Speed',
              help: 'Return the speed of the object, in pixels per second.',
              call: 'getSpeed',
            },
            MovementAngle: {
              name: 'Angle of movement',
              help: 'Return the direction in which the object moves, in degrees.',
              call: 'getMovementAngle',
            },
          },
        },
        {
          group: 'Top-down controls',
          icon,
          isUnscoped: true,
          actions: {
            SimulateLeftKey: simulatedKey('left'),
            SimulateRightKey: simulatedKey('right'),
            SimulateUpKey: simulatedKey('up'),
            SimulateDownKey: simulatedKey('down'),
            SimulateStick: {
              name: 'Simulate stick control',
              help: 'Act as if a joystick were pushed in a direction.',
              sentence: 'Simulate a joystick for {object}, pushed at {angle}° with a force of {force}',
              parameters: {
                angle: number('Stick angle (in degrees)'),
                force: number('Stick force (between 0 and 1)'),
              },
              call: 'simulateStick',
            },
            UseDefaultControls: {
              name: 'Default controls',
              help: 'Turn the default controls of an object on or off.',
              sentence: 'Use the default controls for {object}: {use}',
              parameters: { use: yesNo('Use default controls') },
              call: 'useDefaultControls',
            },
          },
        },
        {
          group: 'Top-down configuration',
          icon,
          values: {
            MaxSpeed: numberProperty('MaxSpeed', 'Maximum speed', 'Speed (in pixels per second)', advanced),
            Acceleration: numberProperty('Acceleration', 'Acceleration', acceleration, advanced),
            Deceleration: numberProperty('Deceleration', 'Deceleration', acceleration, advanced),
            AngularMaxSpeed: numberProperty(
              'AngularMaxSpeed',
              'Rotation speed',
              'Speed (in degrees per second)',
              advanced,
            ),
          },
        },
      ],
    },
  },
};
