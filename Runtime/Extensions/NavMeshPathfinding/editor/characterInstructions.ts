/*
 * Describes, as plain data, what the events of a game can ask of a navigation mesh character and
 * tell it to do. Nothing is computed here: each entry joins the texts for users to a method of the
 * behavior, given by name in call, or in get and set for a value that can be both read and
 * changed. Sections bundle entries under a group title. Parameters are declared next to the
 * sentence that mentions them, and the names in braces tie the two together.
 */
import { expression, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';

/**
 * Shared by every section below, so another path here changes the icon of them all at once.
 */
export const icon = 'JsPlatform/Extensions/nav-mesh-character.svg';
/**
 * Title of the first, third and last sections. They have to carry exactly the same text to belong
 * to one group, which the constant ensures when the wording changes.
 */
const movement = 'Movement on the path';
/**
 * Title of the second and fourth sections, which hold what tunes the movement, such as
 * acceleration, maximum speeds and rotation, rather than the state of the current path.
 */
const configuration = 'Pathfinding configuration';

/**
 * A name in braces must match a key of parameters, except for object, which is declared nowhere
 * here: renaming destinationXPosition means changing both the key and the sentence of MoveTo. The
 * parameters of MoveTo are listed as x, y, z, the order in which moveTo takes its arguments.
 * Sentences of values leave the object out and only name the property. Entries under numbers have
 * no sentence, only a name and a help text. Waypoint indexes start at 0, so on a path with a
 * NodeCount of 4 the last waypoint has index 3.
 */
export const characterInstructions: Section[] = [
  {
    group: movement,
    icon,
    isUnscoped: true,
    conditions: {
      PathFound: {
        name: 'Path found',
        help: 'Check if a path has been found.',
        sentence: 'A path has been found for {object}',
        call: 'pathFound',
      },
      DestinationReached: {
        name: 'Destination reached',
        help: 'Check if the destination was reached.',
        sentence: '{object} reached its destination',
        call: 'destinationReached',
      },
    },
    actions: {
      MoveTo: {
        name: 'Move to a position',
        help: 'Move the object to a position',
        sentence: 'Move {object} to {destinationXPosition} ; {destinationYPosition} ; {destinationZPosition}',
        parameters: {
          destinationXPosition: expression('Destination X position'),
          destinationYPosition: expression('Destination Y position'),
          destinationZPosition: expression('Destination Z position'),
        },
        call: 'moveTo',
      },
    },
  },
  {
    group: configuration,
    icon,
    values: {
      Acceleration: {
        name: 'Acceleration',
        subject: 'the acceleration when moving the object',
        sentence: 'the acceleration on the path',
        get: 'getAcceleration',
        set: 'setAcceleration',
      },
      MaxSpeed: {
        name: 'Maximum speed',
        subject: 'the maximum speed when moving the object',
        sentence: 'the max. speed on the path',
        value: { type: 'number', label: 'Max speed (in pixels per second)' },
        get: 'getMaxSpeed',
        set: 'setMaxSpeed',
      },
    },
  },
  {
    group: movement,
    icon,
    values: {
      Speed: {
        name: 'Speed',
        subject: 'Change the speed of the object on the path',
        sentence: 'the speed on the path',
        value: { type: 'number', label: 'Speed (in pixels per second)' },
        get: 'getSpeed',
        set: 'setSpeed',
      },
    },
    conditions: {
      MovementAngleIsAround: {
        name: 'Angle of movement on its path',
        help: 'Compare the angle of movement of an object on its path.',
        sentence: 'Angle of movement of {object} is {angleInDegrees} ± {toleranceInDegrees}°',
        parameters: {
          angleInDegrees: expression('Angle, in degrees'),
          toleranceInDegrees: expression('Tolerance, in degrees'),
        },
        call: 'isMovementAngleAround',
      },
    },
  },
  {
    group: configuration,
    icon,
    values: {
      AngularMaxSpeed: {
        name: 'Angular maximum speed',
        subject: 'the maximum angular speed when moving the object',
        sentence: 'the max. angular speed on the path',
        value: { type: 'number', label: 'Max angular speed (in degrees per second)' },
        get: 'getAngularMaxSpeed',
        set: 'setAngularMaxSpeed',
      },
      AngleOffset: {
        name: 'Rotation offset',
        subject: 'the rotation offset applied when moving the object',
        sentence: 'the rotation offset on the path',
        value: { type: 'number', label: 'Angle (in degrees)' },
        get: 'getAngleOffset',
        set: 'setAngleOffset',
      },
    },
    conditions: {
      ObjectRotated: {
        name: 'Object rotated',
        help: 'Check if the object is rotated when traveling on its path.',
        sentence: '{object} is rotated when traveling on its path',
        call: 'isObjectRotated',
      },
    },
    actions: {
      RotateObject: {
        name: 'Rotate the object',
        help: 'Enable or disable rotation of the object on the path',
        sentence: 'Enable rotation of {object} on the path: {rotateObject}',
        parameters: { rotateObject: yesNo('Rotate object?') },
        call: 'setRotateObject',
      },
    },
  },
  {
    group: movement,
    icon,
    numbers: {
      GetNodeX: {
        name: 'Get a waypoint X position',
        help: 'Get a waypoint X position',
        parameters: { nodeIndex: expression('Node index (start at 0!)') },
        call: 'getNodeX',
      },
      GetNodeY: {
        name: 'Get a waypoint Y position',
        help: 'Get a waypoint Y position',
        parameters: { nodeIndex: expression('Node index (start at 0!)') },
        call: 'getNodeY',
      },
      GetNodeZ: {
        name: 'Get a waypoint Z position',
        help: 'Get a waypoint Z position',
        parameters: { nodeIndex: expression('Node index (start at 0!)') },
        call: 'getNodeZ',
      },
      NextNodeIndex: {
        name: 'Index of the next waypoint',
        help: 'Get the index of the next waypoint to reach',
        call: 'getNextNodeIndex',
      },
      NodeCount: {
        name: 'Waypoint count',
        help: 'Get the number of waypoints on the path',
        call: 'getNodeCount',
      },
      NextNodeX: {
        name: 'Get next waypoint X position',
        help: 'Get next waypoint X position',
        call: 'getNextNodeX',
      },
      NextNodeY: {
        name: 'Get next waypoint Y position',
        help: 'Get next waypoint Y position',
        call: 'getNextNodeY',
      },
      NextNodeZ: {
        name: 'Get next waypoint Z position',
        help: 'Get next waypoint Z position',
        call: 'getNextNodeZ',
      },
      PreviousNodeX: {
        name: 'Previous waypoint X position',
        help: 'Previous waypoint X position',
        call: 'getPreviousNodeX',
      },
      PreviousNodeY: {
        name: 'Previous waypoint Y position',
        help: 'Previous waypoint Y position',
        call: 'getPreviousNodeY',
      },
      PreviousNodeZ: {
        name: 'Previous waypoint Z position',
        help: 'Previous waypoint Z position',
        call: 'getPreviousNodeZ',
      },
      DestinationX: {
        name: 'Destination X position',
        help: 'Destination X position of the path',
        call: 'getDestinationX',
      },
      DestinationY: {
        name: 'Destination Y position',
        help: 'Destination Y position of the path',
        call: 'getDestinationY',
      },
      DestinationZ: {
        name: 'Destination Z position',
        help: 'Destination Z position of the path',
        call: 'getDestinationZ',
      },
      MovementAngle: {
        name: 'Angle of movement on its path',
        help: 'Angle of movement on its path',
        call: 'getMovementAngle',
      },
    },
  },
];
