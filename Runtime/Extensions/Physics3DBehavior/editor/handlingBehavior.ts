import type { BehaviorRow } from '@core/tables/extensionTable';
import { expression } from '@core/tables/parameters';
import { handlingProperties } from '../internal/handlingProperties';
import { getIncludeFiles } from './includeFiles';

const icon = 'JsPlatform/Extensions/physics_car3d.svg';
const place = { group: 'Car handling', icon };

export const handlingBehavior: BehaviorRow = {
  name: 'CarHandling',
  fullName: 'Car handling',
  description:
    'Make a "3D physics car" feel right and look alive: suspension travel and stiffness, tyre grip, drifts with the handbrake or the throttle, calmer steering at speed, downforce, control in the air. The 4 wheels of the 3D model steer, spin and move with the suspension. Gives the speed, drift angle, air time, landings, impacts and tyre skid to the events (for scores, smoke, sounds), and actions to put the car back on its wheels.',
  icon,
  includeFiles: getIncludeFiles('PhysicsCar3DRuntimeBehavior', 'CarHandling3DRuntimeBehavior'),
  properties: handlingProperties,
  sections: [
    {
      ...place,
      conditions: {
        IsDrifting: {
          name: 'Is drifting',
          help: 'Check if the car slides sideways while moving forward.',
          sentence:
            '{object} is drifting (angle of at least {minimumDriftAngle}°, speed of at least {minimumSpeed})',
          parameters: {
            minimumDriftAngle: expression('Minimum drift angle (degrees, e.g. 15)'),
            minimumSpeed: expression('Minimum speed (pixels per second, e.g. 600)'),
          },
          call: 'isDrifting',
        },
        IsInTheAir: {
          name: 'Is in the air',
          help: 'Check if no wheel and no part of the car touches anything.',
          sentence: '{object} is in the air',
          call: 'isInTheAir',
        },
        HasJustLanded: {
          name: 'Has just landed',
          help: 'Check if the car has just landed from a jump (use the "last air time" expression for its duration).',
          sentence: '{object} has just landed',
          call: 'hasJustLanded',
        },
        HasJustHit: {
          name: 'Has just hit something',
          help: 'Check if the car was hit (or landed hard) during this frame.',
          sentence: '{object} has just taken a hit of at least {minimumStrength}',
          parameters: {
            minimumStrength: expression('Minimum strength (speed change in pixels per second, e.g. 150)'),
          },
          call: 'hasJustHit',
        },
        IsBraking: {
          name: 'Is braking',
          help: 'Check if the brake or the handbrake is used (for brake lights).',
          sentence: '{object} is braking',
          call: 'isBraking',
        },
        IsReversing: {
          name: 'Is reversing',
          help: 'Check if the car is driven backward (for reversing lights).',
          sentence: '{object} is reversing',
          call: 'isReversing',
        },
        IsFlipped: {
          name: 'Is flipped',
          help: 'Check if the car lies on its side or on its roof.',
          sentence: '{object} is flipped',
          call: 'isFlipped',
        },
      },
      actions: {
        PutBackOnWheels: {
          name: 'Put back on its wheels',
          help: 'Stand the car on its wheels where it is, facing the same way, stopped.',
          sentence: 'Put {object} back on its wheels (lifted by {lift} pixels)',
          parameters: { lift: expression('Lift (pixels, e.g. 40)') },
          call: 'putBackOnWheels',
        },
        Teleport: {
          name: 'Move the car to a position',
          help: 'Put the car somewhere, on its wheels, stopped (X and Y of its center, Z of its bottom).',
          sentence: 'Move {object} to {x} ; {y} ; {z}, facing {angle}°',
          parameters: {
            x: expression('X (center)'),
            y: expression('Y (center)'),
            z: expression('Z (bottom)'),
            angle: expression('Angle (degrees)'),
          },
          call: 'teleport',
        },
        SetGripScale: {
          name: 'Grip scale',
          help: 'Change the grip of all tyres, e.g. 0.6 on grass or sand, 0.3 on ice, 1 on tarmac.',
          sentence: 'Set the grip scale of {object} to {gripScale}',
          parameters: { gripScale: expression('Grip scale (1 = normal)') },
          call: 'setGripScale',
        },
      },
      numbers: {
        Speed: {
          name: 'Speed',
          help: 'Speed of the car in any direction (pixels per second).',
          call: 'getSpeed',
        },
        ForwardSpeed: {
          name: 'Forward speed',
          help: 'Speed toward the front of the car (pixels per second, negative when it rolls backward).',
          call: 'getForwardSpeed',
        },
        SidewaysSpeed: {
          name: 'Sideways speed',
          help: 'Speed toward the right side of the car (pixels per second): how much it slides.',
          call: 'getSidewaysSpeed',
        },
        DriftAngle: {
          name: 'Drift angle',
          help: 'Angle between where the car points and where it goes (degrees, 0 to 90).',
          call: 'getDriftAngle',
        },
        AirTime: {
          name: 'Air time',
          help: 'Seconds since the car left the ground (0 on the ground).',
          call: 'getAirTime',
        },
        LastAirTime: {
          name: 'Last air time',
          help: 'Duration of the last jump (seconds).',
          call: 'getLastAirTime',
        },
        WheelsOnGround: {
          name: 'Wheels on the ground',
          help: 'Number of wheels touching the ground (0 to 4).',
          call: 'getWheelsOnGround',
        },
        ImpactStrength: {
          name: 'Impact strength',
          help: 'Speed lost or gained in a hit during this frame (pixels per second, 0 without a hit).',
          call: 'getImpactStrength',
        },
        SkidIntensity: {
          name: 'Skid intensity',
          help: 'How much the tyres slide or spin (0 = rolling, 1 = fully sliding). For squeal sounds and smoke.',
          call: 'getSkidIntensity',
        },
        Throttle: {
          name: 'Throttle',
          help: 'Accelerator (1 = forward, -1 = backward, 0 = released).',
          call: 'getThrottle',
        },
        GripScale: {
          name: 'Grip scale',
          help: 'Grip scale of the surface under the car (1 = normal).',
          call: 'getGripScale',
        },
      },
    },
  ],
};
