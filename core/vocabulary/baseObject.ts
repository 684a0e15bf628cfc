import { force, layer, number, oneObject, text, yesNo } from '../tables/parameters';
import type { Section } from '../tables/sections';
import { objectVariableSections, olderObjectVariables } from './variables';

const position: Section = {
  group: 'Position',
  icon: 'res/actions/position_black.svg',
  values: {
    X: { name: 'X position', subject: 'the X position', get: 'getX', set: 'setX' },
    Y: { name: 'Y position', subject: 'the Y position', get: 'getY', set: 'setY' },
    CenterX: {
      name: 'Center X position',
      subject: 'the X position of the center',
      get: 'getCenterXInScene',
      set: 'setCenterXInScene',
      isAdvanced: true,
    },
    CenterY: {
      name: 'Center Y position',
      subject: 'the Y position of the center',
      get: 'getCenterYInScene',
      set: 'setCenterYInScene',
      isAdvanced: true,
    },
  },
  conditions: {
    IsPointInside: {
      name: 'Contains a point',
      help: 'Check if a point is inside the collision mask of an object.',
      sentence: '{object} contains the point {x}; {y}',
      parameters: { x: number('X position'), y: number('Y position') },
      call: 'isPointInside',
    },
  },
  actions: {
    SetPosition: {
      name: 'Position',
      help: 'Put an object at a position.',
      sentence: 'Put {object} at {x}; {y}',
      parameters: { x: number('X position'), y: number('Y position') },
      call: 'setPosition',
    },
    SetCenterPosition: {
      name: 'Center position',
      help: 'Put the center of an object at a position.',
      sentence: 'Put the center of {object} at {x}; {y}',
      parameters: { x: number('X position'), y: number('Y position') },
      call: 'setCenterPositionInScene',
    },
    PutAround: {
      name: 'Position at a distance',
      help: 'Put the center of an object at a certain distance from a position, such as a moon that circles a planet.',
      sentence: 'Put {object} {distance} pixels away from {x}; {y}, at {angle}°',
      parameters: {
        x: number('X position'),
        y: number('Y position'),
        distance: number('Distance (in pixels)'),
        angle: number('Angle (in degrees)'),
      },
      call: 'putAround',
    },
  },
  numbers: {
    Distance: {
      name: 'Distance between two objects (2D)',
      help: 'Return the distance between the centers of two objects, on the X and Y axes.',
      parameters: { other: oneObject('Other object') },
      call: 'getDistanceToObject',
    },
    DistanceToPosition: {
      name: 'Distance between an object and a position (2D)',
      help: 'Return the distance between the center of the object and a position, on the X and Y axes.',
      parameters: { x: number('X position'), y: number('Y position') },
      call: 'getDistanceToPosition',
    },
    AngleToObject: {
      name: 'Angle toward another object',
      help: 'Return the angle, in degrees, from the center of the object to the center of another one.',
      parameters: { other: oneObject('Other object') },
      call: 'getAngleToObject',
    },
    AngleToPosition: {
      name: 'Angle toward a position',
      help: 'Return the angle, in degrees, from the center of the object to a position.',
      parameters: { x: number('X position'), y: number('Y position') },
      call: 'getAngleToPosition',
    },
  },
};

const angle: Section = {
  group: 'Angle',
  icon: 'res/actions/rotate24_black.png',
  values: {
    Angle: {
      name: 'Angle',
      subject: 'the angle',
      value: number('Angle (in degrees)'),
      get: 'getAngle',
      set: 'setAngle',
    },
  },
  actions: {
    Rotate: {
      name: 'Rotate',
      help: 'Keep turning an object, clockwise when the speed is positive.',
      sentence: 'Rotate {object} at {speed}° per second',
      parameters: { speed: number('Speed (in degrees per second)') },
      call: 'rotate',
    },
    RotateTowardAngle: {
      name: 'Rotate toward an angle',
      help: 'Turn an object toward an angle, the shorter way round.',
      sentence: 'Rotate {object} toward {angle}° at {speed}° per second',
      parameters: {
        angle: number('Angle (in degrees)'),
        speed: number('Speed (in degrees per second, 0 to turn at once)', '0'),
      },
      call: 'rotateTowardAngle',
    },
    RotateTowardPosition: {
      name: 'Rotate toward a position',
      help: 'Turn an object toward a position, the shorter way round.',
      sentence: 'Rotate {object} toward {x}; {y} at {speed}° per second',
      parameters: {
        x: number('X position'),
        y: number('Y position'),
        speed: number('Speed (in degrees per second, 0 to turn at once)', '0'),
      },
      call: 'rotateTowardPosition',
    },
  },
};

/** Objects that can be resized also have the actions. */
const size: Section = {
  group: 'Size',
  icon: 'res/actions/scale24_black.png',
  numbers: {
    Width: { name: 'Width', help: 'Return the width of the object, in pixels.', call: 'getWidth' },
    Height: { name: 'Height', help: 'Return the height of the object, in pixels.', call: 'getHeight' },
  },
};

const layers: Section = {
  group: 'Layer',
  icon: 'res/actions/layer_black.svg',
  values: {
    ZOrder: {
      name: 'Z order',
      subject: 'the Z order',
      get: 'getZOrder',
      set: 'setZOrder',
    },
  },
  conditions: {
    IsOnLayer: {
      name: 'Layer',
      help: 'Check if an object is on a layer.',
      sentence: '{object} is on layer {layer}',
      parameters: { layer: layer() },
      call: 'isOnLayer',
    },
  },
  actions: {
    SetLayer: {
      name: 'Layer',
      help: 'Move an object to another layer.',
      sentence: 'Move {object} to the layer {layer}',
      parameters: { layer: layer('New layer') },
      call: 'setLayer',
    },
  },
  texts: {
    Layer: { name: 'Layer', help: 'Return the name of the layer that the object is on.', call: 'getLayer' },
  },
};

const visibility: Section = {
  group: 'Visibility',
  icon: 'res/actions/visibility_black.svg',
  conditions: {
    IsVisible: {
      name: 'Visibility',
      help: 'Check if an object is shown. An object that is outside the screen or fully transparent still counts as shown.',
      sentence: '{object} is visible',
      call: 'isVisible',
    },
  },
  actions: {
    Show: {
      name: 'Show',
      help: 'Show an object that was hidden.',
      sentence: 'Show {object}',
      call: 'show',
    },
    Hide: {
      name: 'Hide',
      help: 'Hide an object. It stays where it is, collides as before, and can still be clicked.',
      sentence: 'Hide {object}',
      call: 'hide',
    },
  },
};

const movement: Section = {
  group: 'Movement using forces',
  icon: 'res/actions/force_black.svg',
  conditions: {
    IsStopped: {
      name: 'Not moved by forces',
      help: 'Check that no force moves an object.',
      sentence: 'No force moves {object}',
      call: 'hasNoForces',
    },
  },
  actions: {
    AddForce: {
      name: 'Add a force',
      help: 'Push an object. A permanent force keeps pushing until the object is stopped; an instant one lasts for one frame only.',
      sentence: 'Push {object} with {multiplier} force of {x} px/s on X and {y} px/s on Y',
      parameters: {
        x: number('Speed on X axis (in pixels per second)'),
        y: number('Speed on Y axis (in pixels per second)'),
        multiplier: force('Force', '0'),
      },
      call: 'addForce',
    },
    AddForceAngle: {
      name: 'Add a force at an angle',
      help: 'Push an object in the direction of an angle.',
      sentence: 'Push {object} with {multiplier} force of {speed} px/s at {angle}°',
      parameters: {
        angle: number('Angle (in degrees)'),
        speed: number('Speed (in pixels per second)'),
        multiplier: force('Force', '0'),
      },
      call: 'addPolarForce',
    },
    AddForceTowardPosition: {
      name: 'Add a force toward a position',
      help: 'Push an object toward a position.',
      sentence: 'Push {object} toward {x}; {y} with {multiplier} force of {speed} px/s',
      parameters: {
        x: number('X position'),
        y: number('Y position'),
        speed: number('Speed (in pixels per second)'),
        multiplier: force('Force', '0'),
      },
      call: 'addForceTowardPosition',
    },
    Stop: {
      name: 'Stop the object',
      help: 'Take all forces away from an object.',
      sentence: 'Stop {object}',
      call: 'clearForces',
    },
  },
  numbers: {
    ForceX: {
      name: 'Speed of the forces on X axis',
      help: 'Return how fast forces move the object on the X axis, in pixels per second.',
      call: 'getForceX',
    },
    ForceY: {
      name: 'Speed of the forces on Y axis',
      help: 'Return how fast forces move the object on the Y axis, in pixels per second.',
      call: 'getForceY',
    },
    ForceAngle: {
      name: 'Angle of the forces',
      help: 'Return the direction in which forces move the object, in degrees.',
      call: 'getForceAngle',
    },
    ForceLength: {
      name: 'Speed of the forces',
      help: 'Return how fast forces move the object, in pixels per second.',
      call: 'getForceLength',
    },
  },
};

const timerName = text("Timer's name");

const timers: Section = {
  group: 'Timers',
  icon: 'res/actions/time24.png',
  conditions: {
    ObjectTimerPaused: {
      name: 'Object timer paused',
      help: 'Check if a timer of an object is paused.',
      sentence: 'The timer {timer} of {object} is paused',
      parameters: { timer: timerName },
      call: 'isTimerPaused',
    },
  },
  values: {
    ObjectTimer: {
      name: 'Value of an object timer',
      subject: 'the value of an object timer',
      sentence: 'the timer {timer} of {object}',
      value: { type: 'time', label: 'Time (seconds)' },
      parameters: { timer: timerName },
      get: 'getTimerElapsedTime',
    },
  },
  actions: {
    ResetObjectTimer: {
      name: 'Start (or reset) an object timer',
      help: 'Start a timer of an object at 0. One that is already running starts again: after a condition has found that its time is over, with what is over, so that events that repeat keep their pace.',
      sentence: 'Start (or reset) the timer {timer} of {object}',
      parameters: { timer: timerName },
      call: 'resetTimer',
    },
    PauseObjectTimer: {
      name: 'Pause an object timer',
      help: 'Pause a timer of an object.',
      sentence: 'Pause the timer {timer} of {object}',
      parameters: { timer: timerName },
      call: 'pauseTimer',
    },
    ResumeObjectTimer: {
      name: 'Resume an object timer',
      help: 'Let a paused timer of an object continue.',
      sentence: 'Resume the timer {timer} of {object}',
      parameters: { timer: timerName },
      call: 'resumeTimer',
    },
    RemoveObjectTimer: {
      name: 'Delete an object timer',
      help: 'Delete a timer that an object no longer needs.',
      sentence: 'Delete the timer {timer} of {object}',
      parameters: { timer: timerName },
      call: 'removeTimer',
    },
  },
};

const behaviors: Section = {
  group: 'Behaviors',
  icon: 'res/types/behavior.png',
  conditions: {
    IsBehaviorActivated: {
      name: 'Behavior activated',
      help: 'Check if a behavior of an object is activated.',
      sentence: 'The behavior {behavior} of {object} is activated',
      parameters: { behavior: { type: 'behavior', label: 'Behavior' } },
      call: 'behaviorActivated',
    },
  },
  actions: {
    ActivateBehavior: {
      name: 'Activate a behavior',
      help: 'Activate or deactivate a behavior of an object. A deactivated behavior does nothing until it is activated again.',
      sentence: 'Activate the behavior {behavior} of {object}: {activate}',
      parameters: {
        behavior: { type: 'behavior', label: 'Behavior' },
        activate: yesNo('Activate?'),
      },
      call: 'activateBehavior',
    },
  },
};

const life: Section = {
  group: 'Objects',
  icon: 'res/actions/delete_black.svg',
  actions: {
    Delete: {
      name: 'Delete the object',
      help: 'Remove an object from the scene. The actions and sub-events that follow still know where it was and what its variables were, until they wait for something.',
      sentence: 'Delete {object}',
      call: 'deleteFromScene',
    },
  },
  texts: {
    ObjectName: { name: 'Object name', help: 'Return the name of the object.', call: 'getName' },
  },
};

/** What every object can do, whatever its type. */
export const baseObjectSections: readonly Section[] = [
  life,
  position,
  angle,
  size,
  layers,
  visibility,
  movement,
  ...objectVariableSections,
  olderObjectVariables,
  timers,
  behaviors,
];
