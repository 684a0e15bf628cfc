/*
 * Describes platform game movement as two behaviors: a character that runs, jumps and climbs, and
 * the platform that it stands on. Small helpers turn a few strings into conditions, key
 * simulations and number properties, which keeps the wording and the units alike across the
 * tables. The properties of both behaviors come from the shared behaviorProperties tables, while
 * the sections here hold what events can check and change. Runtime methods are named by plain
 * strings, so the type checker does not notice a misspelled one.
 */
import { platformerProperties, platformProperties } from '../tables/behaviorProperties';
import { choice, yesNo } from '../tables/parameters';
import type { Action, Condition } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';
import { advanced, numberProperty } from './entries';

const icon = 'CppPlatform/Extensions/platformerobjecticon.png';

/**
 * Fits checks that need no parameters beyond the object itself. Since all four arguments are
 * strings, swapping two of them still compiles, so keep the order name, help, sentence, call.
 */
const state = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  call,
});
/**
 * Derives the method name from the key by raising its first letter: 'left' gives the label
 * 'Simulate left key press' and the call 'simulateLeftKey'. The key must not be empty, because
 * key[0] would then be undefined and the template would spell that out as 'simulateundefinedKey'.
 * The effect lands in the middle of the help text, after a colon and before a full stop, so it
 * starts in lower case and has no full stop of its own.
 */
const simulatedKey = (key: string, effect: string): Action => ({
  name: `Simulate ${key} key press`,
  help: `Act as if the ${key} key were held down: ${effect}. Use this for other keys, for buttons on the screen, or to steer enemies.`,
  sentence: `Simulate pressing ${key} for {object}`,
  call: `simulate${key[0]?.toUpperCase()}${key.slice(1)}Key`,
});
/**
 * For values in pixels per second, such as JumpSpeed. The first argument is the property name,
 * which the tables below keep equal to the key.
 */
const speed = (property: string, name: string) =>
  numberProperty(property, name, 'Speed (in pixels per second)', advanced);
/**
 * For rates at which a speed changes, which is why Gravity uses this helper and MaxFallingSpeed
 * uses speed. By these units, a gravity of 1000 stands for 500 more pixels per second after half a
 * second.
 */
const acceleration = (property: string, name: string) =>
  numberProperty(property, name, 'Acceleration (in pixels per second, per second)', advanced);

/**
 * CurrentSpeed spreads the helper's result before its own subject and sentence, so that these win;
 * its subject tells that values below 0 mean movement to the left. The platform type is one of the
 * exact strings Platform, JumpThru and Ladder, so a change to that list has to agree with what
 * setPlatformType accepts. The extension and the character share the icon above, while the
 * platform behavior names its own.
 */
export const platformer: ExtensionDeclaration = {
  name: 'PlatformBehavior',
  fullName: 'Platformer',
  help: 'Characters that run, jump, fall and climb ladders, and the platforms that they stand on.',
  category: 'Movement',
  icon,
  helpPath: '/behaviors/platformer',
  hasPrefix: true,
  behaviors: {
    PlatformerObjectBehavior: {
      name: 'Platformer character',
      defaultName: 'PlatformerObject',
      help: 'Let an object run and jump on platforms. The arrow keys move it, and Space or Left Shift makes it jump.',
      icon,
      category: 'Movement',
      helpPath: '/behaviors/platformer',
      properties: platformerProperties,
      sections: [
        {
          group: 'Platformer state',
          icon,
          isUnscoped: true,
          conditions: {
            IsOnFloor: state(
              'Is on floor',
              'Check if the character stands on a platform.',
              '{object} is on floor',
              'isOnFloor',
            ),
            IsMoving: state(
              'Is moving',
              'Check if the character moves by itself, on the ground, in the air or on a ladder.',
              '{object} is moving',
              'isMovingEvenALittle',
            ),
            IsJumping: state(
              'Is jumping',
              'Check if the character is in the rising part of a jump.',
              '{object} is jumping',
              'isJumping',
            ),
            IsFalling: state(
              'Is falling',
              'Check if the character is falling.',
              '{object} is falling',
              'isFalling',
            ),
            IsOnLadder: state(
              'Is on ladder',
              'Check if the character holds on to a ladder.',
              '{object} is on ladder',
              'isOnLadder',
            ),
            CanJump: state(
              'Can jump',
              'Check if the character would jump if the jump key were pressed now.',
              '{object} can jump',
              'canJump',
            ),
          },
          actions: {
            SetCanJump: {
              name: 'Allow jumping again',
              help: 'Let the character jump again while it is in the air. Use this for double jumps.',
              sentence: 'Allow {object} to jump again',
              call: 'setCanJump',
            },
            AbortJump: {
              name: 'Cut the jump short',
              help: 'Stop rising, so that the character falls from where it is.',
              sentence: 'Cut the jump of {object} short',
              call: 'abortJump',
            },
          },
        },
        {
          group: 'Platformer controls',
          icon,
          isUnscoped: true,
          actions: {
            SimulateLeftKey: simulatedKey('left', 'the character goes left'),
            SimulateRightKey: simulatedKey('right', 'the character goes right'),
            SimulateJumpKey: simulatedKey('jump', 'the character jumps'),
            SimulateUpKey: simulatedKey('up', 'the character climbs the ladder that it touches'),
            SimulateDownKey: simulatedKey(
              'down',
              'the character climbs down, or drops through a platform that can be jumped through',
            ),
            UseDefaultControls: {
              name: 'Default controls',
              help: 'Turn the default controls of a character on or off.',
              sentence: 'Use the default controls for {object}: {use}',
              parameters: { use: yesNo('Use default controls') },
              call: 'useDefaultControls',
            },
          },
        },
        {
          group: 'Platformer configuration',
          icon,
          values: {
            CurrentSpeed: {
              ...speed('CurrentSpeed', 'Current horizontal speed'),
              subject: 'the current horizontal speed (below 0 to the left)',
              sentence: 'the current horizontal speed',
            },
            CurrentFallSpeed: speed('CurrentFallSpeed', 'Current falling speed'),
            MaxSpeed: speed('MaxSpeed', 'Maximum horizontal speed'),
            Acceleration: acceleration('Acceleration', 'Horizontal acceleration'),
            Deceleration: acceleration('Deceleration', 'Horizontal deceleration'),
            JumpSpeed: speed('JumpSpeed', 'Jump speed'),
            Gravity: acceleration('Gravity', 'Gravity'),
            MaxFallingSpeed: speed('MaxFallingSpeed', 'Maximum falling speed'),
            LadderClimbingSpeed: speed('LadderClimbingSpeed', 'Ladder climbing speed'),
          },
        },
      ],
    },
    PlatformBehavior: {
      name: 'Platform',
      defaultName: 'Platform',
      help: 'Make an object a platform that platformer characters can stand on, jump through or climb.',
      icon: 'CppPlatform/Extensions/platformicon.png',
      category: 'Movement',
      helpPath: '/behaviors/platformer',
      properties: platformProperties,
      sections: [
        {
          group: 'Platforms',
          icon: 'CppPlatform/Extensions/platformicon.png',
          isUnscoped: true,
          actions: {
            ChangePlatformType: {
              name: 'Platform type',
              help: 'Change a platform to another type.',
              sentence: 'Change the platform type of {object} to {type}',
              parameters: { type: choice('Platform type', ['Platform', 'JumpThru', 'Ladder']) },
              call: 'setPlatformType',
            },
          },
        },
      ],
    },
  },
};
