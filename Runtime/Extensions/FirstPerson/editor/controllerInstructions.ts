import { expression, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

export const icon = 'JsPlatform/Extensions/physics_character3d.svg';
const cameraIcon = 'res/conditions/camera24.png';
const look = { group: 'Look', icon: cameraIcon };
const cameraFeel = { group: 'Camera feel', icon: cameraIcon };
const movement = { group: 'Movement', icon };
const controls = { group: 'Controls', icon };
const state = { group: 'State', icon };

export const controllerInstructions: Section[] = [
  {
    ...look,
    actions: {
      RotateView: {
        name: 'Rotate the view',
        help: 'Turns the view by some degrees, like moving the mouse. Use it for touch controls, gamepads, cutscenes or tests (it works without the pointer lock).',
        sentence: 'Rotate the view of {object} by {horizontal}° horizontally and {vertical}° vertically',
        parameters: {
          horizontal: expression('Horizontal (degrees, positive = to the right)'),
          vertical: expression('Vertical (degrees, positive = up)', '0'),
        },
        call: 'rotateView',
      },
      SetViewAngles: {
        name: 'Look in a direction',
        help: 'Look in a direction.',
        sentence: 'Make {object} look at angle {horizontalAngle}° (vertical {verticalAngle}°)',
        parameters: {
          horizontalAngle: expression('Horizontal angle (degrees, like the object angle)'),
          verticalAngle: expression('Vertical angle (degrees, positive = up)', '0'),
        },
        call: 'setViewAngles',
      },
      LookAtPosition: {
        name: 'Look at a position',
        help: 'Look at a position.',
        sentence: 'Make {object} look at {x};{y};{z}',
        parameters: { x: expression('X'), y: expression('Y'), z: expression('Z') },
        call: 'lookAtPosition',
      },
      EnableLook: {
        name: 'Enable looking around',
        help: 'Enables or disables turning the view with the mouse or touch.',
        sentence: 'Allow {object} to look around: {enable}',
        parameters: { enable: yesNo('Enable', 'yes') },
        call: 'enableLook',
      },
      SetSensitivity: {
        name: 'Mouse sensitivity',
        help: 'Changes the mouse sensitivity.',
        sentence: 'Set the mouse sensitivity of {object} to {sensitivity}',
        parameters: { sensitivity: expression('Sensitivity (degrees per pixel, 0.12 by default)') },
        call: 'setSensitivity',
      },
      SetInvertY: {
        name: 'Invert the vertical look',
        help: 'Invert the vertical look.',
        sentence: 'Invert the vertical look of {object}: {invert}',
        parameters: { invert: yesNo('Invert', 'yes') },
        call: 'setInvertY',
      },
      SetFieldOfView: {
        name: 'Field of view',
        help: 'Changes the field of view.',
        sentence: 'Set the field of view of {object} to {fieldOfView}°',
        parameters: { fieldOfView: expression('Field of view (degrees)') },
        call: 'setFieldOfView',
      },
      SetEyeHeight: {
        name: 'Eye height',
        help: 'Changes the height of the camera above the feet (0 = 88% of the object height).',
        sentence: 'Set the eye height of {object} to {eyeHeight}',
        parameters: { eyeHeight: expression('Eye height (pixels)') },
        call: 'setEyeHeight',
      },
    },
  },
  {
    ...movement,
    actions: {
      EnableMovement: {
        name: 'Enable movement',
        help: 'Enables or disables moving and jumping (the view can still turn).',
        sentence: 'Allow {object} to move: {enable}',
        parameters: { enable: yesNo('Enable', 'yes') },
        call: 'enableMovement',
      },
      SetWalkSpeed: {
        name: 'Walk speed',
        help: 'Changes the walk speed.',
        sentence: 'Set the walk speed of {object} to {speed}',
        parameters: { speed: expression('Speed (pixels per second)') },
        call: 'setWalkSpeed',
      },
      SetSprintSpeed: {
        name: 'Sprint speed',
        help: 'Changes the sprint speed.',
        sentence: 'Set the sprint speed of {object} to {speed}',
        parameters: { speed: expression('Speed (pixels per second)') },
        call: 'setSprintSpeed',
      },
      SetCrouchSpeed: {
        name: 'Crouch speed',
        help: 'Changes the crouch speed.',
        sentence: 'Set the crouch speed of {object} to {speed}',
        parameters: { speed: expression('Speed (pixels per second)') },
        call: 'setCrouchSpeed',
      },
      SetJumpHeight: {
        name: 'Jump height',
        help: 'Changes the jump height.',
        sentence: 'Set the jump height of {object} to {height}',
        parameters: { height: expression('Height (pixels)') },
        call: 'setJumpHeight',
      },
      Push: {
        name: 'Push the player',
        help: 'Adds a speed to the player, for explosions or jump pads. It fades with the friction on the floor and keeps going in the air.',
        sentence: 'Push {object} by {speedOnX};{speedOnY};{speedOnZ} pixels per second',
        parameters: {
          speedOnX: expression('Speed on X'),
          speedOnY: expression('Speed on Y'),
          speedOnZ: expression('Speed on Z (up)', '0'),
        },
        call: 'push',
      },
    },
  },
  {
    ...controls,
    actions: {
      SimulateForward: {
        name: 'Simulate moving forward',
        help: 'Moves forward this frame, like holding W (for touch buttons or AI).',
        sentence: 'Simulate moving {object} forward',
        call: 'simulateForward',
      },
      SimulateBack: {
        name: 'Simulate moving back',
        help: 'Moves back this frame, like holding S (for touch buttons or AI).',
        sentence: 'Simulate moving {object} back',
        call: 'simulateBack',
      },
      SimulateLeft: {
        name: 'Simulate moving left',
        help: 'Moves left this frame, like holding A (for touch buttons or AI).',
        sentence: 'Simulate moving {object} left',
        call: 'simulateLeft',
      },
      SimulateRight: {
        name: 'Simulate moving right',
        help: 'Moves right this frame, like holding D (for touch buttons or AI).',
        sentence: 'Simulate moving {object} right',
        call: 'simulateRight',
      },
      SimulateJump: {
        name: 'Simulate jump key',
        help: 'Jumps (if possible), like pressing Space. Keep it pressed for several frames only once per jump.',
        sentence: 'Simulate the jump key for {object}',
        call: 'simulateJump',
      },
      SimulateSprint: {
        name: 'Simulate sprint key',
        help: 'Sprints this frame (when moving forward), like holding Shift.',
        sentence: 'Simulate the sprint key for {object}',
        call: 'simulateSprint',
      },
      SimulateCrouch: {
        name: 'Simulate crouch key',
        help: 'Crouches this frame, like holding C (for touch buttons or AI).',
        sentence: 'Simulate the crouch key for {object}',
        call: 'simulateCrouch',
      },
      SimulateStick: {
        name: 'Simulate a joystick',
        help: 'Moves this frame with a joystick (for touch screens): angle 0 = right, 270 = forward, like the multitouch joystick.',
        sentence: 'Simulate a joystick for {object}: angle {stickAngle}°, force {stickForce}',
        parameters: {
          stickAngle: expression('Stick angle (degrees, 270 = forward)'),
          stickForce: expression('Stick force (0 to 1)'),
        },
        call: 'simulateStick',
      },
    },
  },
  {
    ...cameraFeel,
    actions: {
      Shake: {
        name: 'Shake the view',
        help: 'Shakes the camera (trauma adds up: 0.3 light hit, 0.6 heavy hit, 1 explosion).',
        sentence: 'Shake the view of {object} by {strength}',
        parameters: { strength: expression('Strength (0 to 1)', '0.5') },
        call: 'shake',
      },
    },
  },
  {
    ...state,
    conditions: {
      IsMoving: {
        name: 'Is moving',
        help: 'Checks if the player is moving on the floor or in the air.',
        sentence: '{object} is moving',
        call: 'isMoving',
      },
      IsSprinting: {
        name: 'Is sprinting',
        help: 'Checks if the player is sprinting.',
        sentence: '{object} is sprinting',
        call: 'isSprinting',
      },
      IsCrouching: {
        name: 'Is crouching',
        help: 'Checks if the player is crouching.',
        sentence: '{object} is crouching',
        call: 'isCrouching',
      },
      IsOnFloor: {
        name: 'Is on the floor',
        help: 'Checks if the player is on the floor.',
        sentence: '{object} is on the floor',
        call: 'isOnFloor',
      },
      IsJumping: {
        name: 'Is jumping',
        help: 'Checks if the player is going up in the air.',
        sentence: '{object} is jumping',
        call: 'isJumping',
      },
      IsFalling: {
        name: 'Is falling',
        help: 'Checks if the player is going down in the air.',
        sentence: '{object} is falling',
        call: 'isFalling',
      },
      JustLanded: {
        name: 'Just landed',
        help: 'Checks if the player has just landed.',
        sentence: '{object} has just landed',
        call: 'hasJustLanded',
      },
      JustJumped: {
        name: 'Just jumped',
        help: 'Checks if the player has just jumped.',
        sentence: '{object} has just jumped',
        call: 'hasJustJumped',
      },
      Footstep: {
        name: 'Made a footstep',
        help: 'Checks if the player has just made a footstep (to add dust or your own sounds).',
        sentence: '{object} has just made a footstep',
        call: 'hasMadeFootstep',
      },
    },
  },
  {
    ...look,
    conditions: {
      IsLookEnabled: {
        name: 'Looking around is enabled',
        help: 'Checks if the player can look around.',
        sentence: '{object} can look around',
        call: 'isLookEnabled',
      },
    },
  },
  {
    ...movement,
    conditions: {
      IsMovementEnabled: {
        name: 'Movement is enabled',
        help: 'Checks if the player can move.',
        sentence: '{object} can move',
        call: 'isMovementEnabled',
      },
    },
  },
  {
    ...state,
    conditions: {
      UsesPhysics: {
        name: 'Uses the 3D physics character',
        help: 'Checks if the player moves with the 3D physics character (collisions, slopes, stairs).',
        sentence: '{object} uses the 3D physics character',
        call: 'usesPhysics',
      },
    },
    texts: {
      SurfaceUnder: {
        name: 'Surface under the player',
        help: 'Surface type of the floor under the player (empty in the air).',
        call: 'getSurfaceUnder',
      },
      LastFootstepSurface: {
        name: 'Surface of the last footstep',
        help: 'Surface type of the floor at the last footstep.',
        call: 'getLastFootstepSurface',
      },
    },
  },
  {
    group: 'Look',
    icon,
    numbers: {
      Yaw: {
        name: 'Horizontal look angle',
        help: 'Direction the player looks, in degrees (like the object angle).',
        call: 'getYaw',
      },
      Pitch: {
        name: 'Vertical look angle',
        help: 'Vertical angle of the view, in degrees (positive = up).',
        call: 'getPitch',
      },
      ForwardX: {
        name: 'View direction X',
        help: 'X of the direction the camera looks (unit vector, includes recoil).',
        call: 'getForwardX',
      },
      ForwardY: {
        name: 'View direction Y',
        help: 'Y of the direction the camera looks (unit vector, includes recoil).',
        call: 'getForwardY',
      },
      ForwardZ: {
        name: 'View direction Z',
        help: 'Z of the direction the camera looks (unit vector, includes recoil).',
        call: 'getForwardZ',
      },
      EyeX: { name: 'Eye X position', help: 'Eye X position.', call: 'getEyeX' },
      EyeY: { name: 'Eye Y position', help: 'Eye Y position.', call: 'getEyeY' },
      EyeZ: { name: 'Eye Z position', help: 'Eye Z position.', call: 'getEyeZ' },
      EyeHeight: {
        name: 'Current eye height',
        help: 'Height of the camera above the feet (smaller when crouching).',
        call: 'getCurrentEyeHeight',
      },
      FieldOfView: {
        name: 'Current field of view',
        help: 'Field of view of the camera, with the sprint kick and the zoom of weapons.',
        call: 'getFieldOfView',
      },
      Sensitivity: { name: 'Mouse sensitivity', help: 'Mouse sensitivity.', call: 'getSensitivity' },
    },
  },
  {
    ...movement,
    numbers: {
      Speed: { name: 'Speed', help: 'Horizontal speed of the player (pixels per second).', call: 'getSpeed' },
      VerticalSpeed: {
        name: 'Vertical speed',
        help: 'Vertical speed (pixels per second, positive = going up).',
        call: 'getVerticalSpeed',
      },
      WalkSpeed: { name: 'Walk speed', help: 'Walk speed.', call: 'getWalkSpeed' },
      SprintSpeed: { name: 'Sprint speed', help: 'Sprint speed.', call: 'getSprintSpeed' },
      CrouchSpeed: { name: 'Crouch speed', help: 'Crouch speed.', call: 'getCrouchSpeed' },
    },
  },
];
