import type { BehaviorRow } from '@core/tables/extensionTable';
import { color, expression } from '@core/tables/parameters';
import {
  cameraZoneProperties,
  flashProperties,
  smoothCameraProperties,
  squashStretchProperties,
  trailProperties,
} from '../internal/properties';

const flashGroup = {
  group: 'Flash on hit',
  icon: 'res/actions/color24.png',
  smallIcon: 'res/actions/color.png',
};
const squashStretchGroup = {
  group: 'Squash & stretch',
  icon: 'res/actions/scale24_black.png',
  smallIcon: 'res/actions/scale_black.png',
};
const trailGroup = {
  group: 'Trail (afterimages)',
  icon: 'res/actions/opacity24.png',
  smallIcon: 'res/actions/opacity.png',
};
const smoothCameraGroup = {
  group: 'Smooth camera',
  icon: 'res/actions/camera24.png',
  smallIcon: 'res/actions/camera.png',
};

export const behaviors: Omit<BehaviorRow, 'includeFiles'>[] = [
  {
    name: 'Flash',
    fullName: 'Flash on hit',
    description:
      'The object can flash with a color (white when hit, red when hurt) and blink (invincibility frames). Works on any 2D object.',
    icon: flashGroup.icon,
    properties: flashProperties,
    sections: [
      {
        ...flashGroup,
        conditions: {
          IsFlashing: {
            name: 'Is flashing',
            help: 'Checks if the object is flashing.',
            sentence: '{object} is flashing',
            call: 'isFlashing',
          },
          IsBlinking: {
            name: 'Is blinking',
            help: 'Checks if the object is blinking.',
            sentence: '{object} is blinking',
            call: 'isBlinking',
          },
        },
        actions: {
          Flash: {
            name: 'Flash',
            help: 'Fills the object with a color for a short time, then fades back (white for a hit, red for damage).',
            sentence: 'Flash {object} with {color} for {duration} s',
            parameters: {
              color: color('Color', '"255;255;255"'),
              duration: expression('Duration (seconds)', '0.12'),
            },
            call: 'flash',
          },
          Blink: {
            name: 'Blink',
            help: 'Makes the object blink (for example during invincibility after a hit). The object stays visible for the game: only its look blinks.',
            sentence: 'Blink {object} for {duration} s ({blinksPerSecond} blinks per second)',
            parameters: {
              duration: expression('Duration (seconds)', '1'),
              blinksPerSecond: expression('Blinks per second', '10'),
            },
            call: 'blink',
          },
          StopFlash: {
            name: 'Stop flashing and blinking',
            help: 'Stops the flash and the blink at once.',
            sentence: 'Stop the flash and blink of {object}',
            call: 'stopFlash',
          },
        },
        numbers: {
          FlashAmount: { name: 'Flash amount', help: 'Current flash amount (0 to 1).', call: 'flashAmount' },
        },
      },
    ],
  },
  {
    name: 'SquashStretch',
    fullName: 'Squash & stretch',
    description:
      'Squash when landing or hit, stretch when jumping, bounce when picked or clicked, with an elastic spring back. Visual only: the size, hitboxes and collisions of the object never change.',
    icon: squashStretchGroup.icon,
    properties: squashStretchProperties,
    sections: [
      {
        ...squashStretchGroup,
        conditions: {
          IsDeforming: {
            name: 'Is squashed or stretched',
            help: 'Checks if a squash, stretch or bounce is playing.',
            sentence: '{object} is squashed or stretched',
            call: 'isDeforming',
          },
        },
        actions: {
          Squash: {
            name: 'Squash',
            help: 'Squashes the object (wider and flatter), then it springs back. For landings and hits.',
            sentence: 'Squash {object} by {amount} for {duration} s',
            parameters: {
              amount: expression('Amount (0.3 = 30% flatter)', '0.3'),
              duration: expression('Duration (seconds)', '0.35'),
            },
            call: 'squash',
          },
          Stretch: {
            name: 'Stretch',
            help: 'Stretches the object (taller and thinner), then it springs back. For jumps and dashes.',
            sentence: 'Stretch {object} by {amount} for {duration} s',
            parameters: {
              amount: expression('Amount (0.3 = 30% taller)', '0.3'),
              duration: expression('Duration (seconds)', '0.35'),
            },
            call: 'stretch',
          },
          Bounce: {
            name: 'Bounce',
            help: 'Pops the object bigger (or smaller with a negative amount), then it springs back. For pickups, buttons and hits.',
            sentence: 'Bounce {object} by {amount} for {duration} s',
            parameters: {
              amount: expression('Amount (0.25 = 25% bigger)', '0.25'),
              duration: expression('Duration (seconds)', '0.4'),
            },
            call: 'bounce',
          },
          StopSquash: {
            name: 'Stop squash & stretch',
            help: 'Puts the object back to its normal look at once.',
            sentence: 'Stop the squash & stretch of {object}',
            call: 'stopSquash',
          },
          SetBounciness: {
            name: 'Squash bounciness',
            help: 'Changes the bounciness of the spring back.',
            sentence: 'Set the squash bounciness of {object} to {bounciness}',
            parameters: { bounciness: expression('Bounciness (0 = smooth return, 1 = jelly)') },
            call: 'setBounciness',
          },
        },
        numbers: {
          VisualScaleX: {
            name: 'Visual scale X',
            help: 'Current horizontal squash/stretch factor (1 = normal).',
            call: 'visualScaleX',
          },
          VisualScaleY: {
            name: 'Visual scale Y',
            help: 'Current vertical squash/stretch factor (1 = normal).',
            call: 'visualScaleY',
          },
        },
      },
    ],
  },
  {
    name: 'Trail',
    fullName: 'Trail (afterimages)',
    description:
      'Leaves ghost copies of the sprite that fade behind it while it moves: dashes, fast attacks, speed boosts.',
    icon: trailGroup.icon,
    objectType: 'Sprite',
    properties: trailProperties,
    sections: [
      {
        ...trailGroup,
        conditions: {
          IsEmitting: {
            name: 'Is leaving a trail',
            help: 'Checks if the object is leaving a trail.',
            sentence: '{object} is leaving a trail',
            call: 'isEmitting',
          },
        },
        actions: {
          StartTrail: {
            name: 'Start the trail',
            help: 'The object starts leaving ghost copies behind it when it moves.',
            sentence: 'Start the trail of {object} for {duration} s',
            parameters: { duration: expression('Duration (seconds, 0 = until stopped)', '0') },
            call: 'startTrail',
          },
          StopTrail: {
            name: 'Stop the trail',
            help: 'No new ghosts; the existing ones fade away.',
            sentence: 'Stop the trail of {object}',
            call: 'stopTrail',
          },
          ClearTrail: {
            name: 'Clear the trail',
            help: 'Stops the trail and removes the ghosts at once.',
            sentence: 'Clear the trail of {object}',
            call: 'clearTrail',
          },
          SetTrailColor: {
            name: 'Trail color',
            help: 'Changes the tint color of new ghosts.',
            sentence: 'Set the trail color of {object} to {color}',
            parameters: { color: color('Color') },
            call: 'setTrailColor',
          },
        },
        numbers: {
          GhostCount: { name: 'Ghost count', help: 'Number of ghosts currently shown.', call: 'ghostCount' },
        },
      },
    ],
  },
  {
    name: 'SmoothCamera',
    fullName: 'Smooth camera',
    description:
      'The camera follows this object smoothly: it looks ahead where the object goes, ignores small moves (dead zone) and stays inside the level bounds or inside "Camera zone" objects.',
    icon: smoothCameraGroup.icon,
    properties: smoothCameraProperties,
    sections: [
      {
        ...smoothCameraGroup,
        conditions: {
          IsInCameraZone: {
            name: 'Is in a camera zone',
            help: 'Checks if the object is inside a "Camera zone" object.',
            sentence: '{object} is in a camera zone',
            call: 'isInCameraZone',
          },
        },
        actions: {
          SetBounds: {
            name: 'Camera level bounds',
            help: 'The camera stays inside this rectangle (outside of camera zones).',
            sentence: 'Keep the camera of {object} inside {left};{top} - {right};{bottom}',
            parameters: {
              left: expression('Left'),
              top: expression('Top'),
              right: expression('Right'),
              bottom: expression('Bottom'),
            },
            call: 'setBounds',
          },
          RemoveBounds: {
            name: 'Remove the camera level bounds',
            help: 'The camera can go anywhere (camera zones still apply).',
            sentence: 'Remove the camera bounds of {object}',
            call: 'removeBounds',
          },
          Snap: {
            name: 'Center the camera at once',
            help: 'Moves the camera on the object without smoothing (after a teleport or a respawn).',
            sentence: 'Center the camera on {object} at once',
            call: 'snap',
          },
          SetLookAhead: {
            name: 'Camera look-ahead',
            help: 'Changes how far the camera looks ahead of the object.',
            sentence: 'Set the camera look-ahead of {object} to {horizontal};{vertical} px',
            parameters: {
              horizontal: expression('Horizontal (pixels)'),
              vertical: expression('Vertical (pixels)', '0'),
            },
            call: 'setLookAhead',
          },
          SetOffset: {
            name: 'Camera offset',
            help: 'Moves the camera target relative to the object.',
            sentence: 'Set the camera offset of {object} to {horizontal};{vertical} px',
            parameters: {
              horizontal: expression('Horizontal (pixels)'),
              vertical: expression('Vertical (pixels)'),
            },
            call: 'setOffset',
          },
          SetSmoothing: {
            name: 'Camera smoothing',
            help: 'Changes how smoothly the camera catches up (0 = locked, 0.95 = very smooth).',
            sentence:
              'Set the camera smoothing of {object} to {horizontalSmoothing} (horizontal), {verticalSmoothing} (vertical)',
            parameters: {
              horizontalSmoothing: expression('Horizontal smoothing'),
              verticalSmoothing: expression('Vertical smoothing'),
            },
            call: 'setSmoothing',
          },
          SetDeadZone: {
            name: 'Camera dead zone',
            help: 'Changes the size of the zone where the object moves without moving the camera.',
            sentence: 'Set the camera dead zone of {object} to {width} x {height} px',
            parameters: { width: expression('Width (pixels)'), height: expression('Height (pixels)') },
            call: 'setDeadZone',
          },
          SetLayer: {
            name: 'Camera layer',
            help: 'Changes the layer whose camera follows the object.',
            sentence: 'Make the camera of layer {layer} follow {object}',
            parameters: { layer: { type: 'layer', label: 'Layer', default: '""' } },
            call: 'setLayer',
          },
        },
        numbers: {
          TargetX: {
            name: 'Camera target X',
            help: 'Where the camera is going (X), after look-ahead and bounds.',
            call: 'targetX',
          },
          TargetY: {
            name: 'Camera target Y',
            help: 'Where the camera is going (Y), after look-ahead and bounds.',
            call: 'targetY',
          },
        },
      },
    ],
  },
  {
    name: 'CameraZone',
    fullName: 'Camera zone',
    description:
      'Put this behavior on a rectangle object (a sprite or tiled sprite stretched over a room). While an object with "Smooth camera" is inside it, the camera stays inside the rectangle. The smallest zone wins when zones overlap.',
    icon: smoothCameraGroup.icon,
    properties: cameraZoneProperties,
  },
];
