import { layer, number, objects, text, variable } from '../tables/parameters';
import type { Section } from '../tables/sections';
import { baseObjectSections } from './baseObject';
import type { ExtensionDeclaration } from './declarations';

/** How the objects to create are named: those made by the action are the picked ones afterwards. */
const createdObjects = (label: string) => ({ type: 'objectListOrEmptyIfJustDeclared', label });

const creation: Section = {
  group: '',
  icon: 'res/actions/create_black.svg',
  tools: 'objects',
  context: 'objectsContext',
  actions: {
    Create: {
      name: 'Create an object',
      help: 'Create an instance of an object at a position. The actions and sub-events that follow change it, together with all instances of the object that are already picked. To change only the new one, create it outside of events that pick or create others.',
      sentence: 'Create object {object} at {x}; {y} (layer: {layer})',
      parameters: {
        object: createdObjects('Object'),
        x: number('X position'),
        y: number('Y position'),
        layer: layer(),
      },
      call: 'create',
    },
    CreateByName: {
      name: 'Create an object by its name',
      help: 'Create an instance of one object of a group: the one whose name you give.',
      sentence: 'Create the one of {group} that is named {name} at {x}; {y} (layer: {layer})',
      parameters: {
        group: createdObjects('Group of the objects that can be created'),
        name: text('Name of the object to create'),
        x: number('X position'),
        y: number('Y position'),
        layer: layer(),
      },
      call: 'createByName',
      isAdvanced: true,
    },
    PreloadObject: {
      name: 'Preload an object',
      help: 'Load the images, sounds and everything else that an object needs, before it is created. Only for objects that are set to be preloaded with an action.',
      sentence: 'Preload what {object} needs',
      parameters: { object: { type: 'objectListOrEmptyWithoutPicking', label: 'Object' } },
      context: 'currentScene',
      call: 'preload',
      waits: 'optionally',
      isAdvanced: true,
    },
  },
};

const collisions: Section = {
  group: 'Collision',
  icon: 'res/conditions/collision24.png',
  tools: 'objects',
  context: 'none',
  conditions: {
    Collision: {
      name: 'Collision',
      help: 'Check if two objects touch. Both are then picked. In a sub-event, only the instances that are still picked count, on both sides. A platformer character touches the platforms that it stands on or runs into. The height of 3D objects is ignored: the "Collision" condition of the 3D physics engine considers it.',
      sentence: '{first} is in collision with {second}',
      parameters: { first: objects('Object 1'), second: objects('Object 2') },
      call: 'collide',
      picks: true,
    },
    Raycast: {
      name: 'Raycast',
      help: 'Send out a ray, and pick the first object that it hits. Use it to find out what an enemy sees, or what a shot hits.',
      sentence:
        'A ray from {x}; {y} at {angle}° hits {object} within {length} pixels (save where in {hitX}, {hitY})',
      parameters: {
        object: objects('Objects that the ray can hit'),
        x: number('X position of the start'),
        y: number('Y position of the start'),
        angle: number('Angle (in degrees)'),
        length: number('Length of the ray (in pixels)'),
        hitX: variable('Variable to save the X position of the hit'),
        hitY: variable('Variable to save the Y position of the hit'),
      },
      call: 'raycast',
      picks: true,
      isAdvanced: true,
    },
  },
  actions: {
    Separate: {
      name: 'Separate objects',
      help: 'Push objects out of others that they overlap, such as a player out of a wall. The others stay where they are. Afterwards, they no longer collide: check for collisions before this action. For walls and crates, choose a group of both, or a crate could push the player into a wall.',
      sentence: 'Push {object} out of {others}',
      parameters: { object: objects('Objects to push out'), others: objects('Objects that stay in place') },
      call: 'separate',
    },
  },
};

const distances: Section = {
  group: 'Position',
  icon: 'res/actions/position_black.svg',
  tools: 'objects',
  context: 'none',
  conditions: {
    Distance: {
      name: 'Distance between two objects',
      help: 'Check if the centers of two objects are closer than a distance. Both are then picked.',
      sentence: '{first} is less than {distance} pixels away from {second}',
      parameters: {
        first: objects('Object 1'),
        second: objects('Object 2'),
        distance: number('Distance (in pixels)'),
      },
      call: 'areNear',
      picks: true,
    },
    IsTurnedToward: {
      name: 'Facing another object',
      help: 'Check if an object is turned toward another one. Both are then picked.',
      sentence: '{first} faces {second}, give or take {tolerance}°',
      parameters: {
        first: objects('Object that is turned'),
        second: objects('Object that it faces'),
        tolerance: number('How far off it may be (in degrees)'),
      },
      call: 'areTurnedToward',
      picks: true,
      isAdvanced: true,
    },
  },
};

const allObjects = { type: 'objectListOrEmptyIfJustDeclared', label: 'Object' };

const picking: Section = {
  group: 'Picking',
  icon: 'res/actions/pick_black.svg',
  tools: 'objects',
  context: 'none',
  conditions: {
    AjoutObjConcern: {
      name: 'Pick all instances',
      help: 'Pick all instances of an object again, even those that earlier conditions left out.',
      sentence: 'Pick all instances of {object}',
      parameters: { object: allObjects },
      context: 'objectsContext',
      call: 'pickAll',
    },
    AjoutHasard: {
      name: 'Pick a random instance',
      help: 'Pick just one of the instances, at random.',
      sentence: 'Pick a random {object}',
      parameters: { object: objects('Object') },
      call: 'pickRandom',
    },
    PickNearest: {
      name: 'Pick the nearest instance',
      help: 'Pick the one instance that is nearest to a position. Inverted, the condition picks the farthest.',
      sentence: 'Pick the {object} that is nearest to {x}; {y}',
      parameters: { object: objects('Object'), x: number('X position'), y: number('Y position') },
      call: 'pickNearest',
      picks: true,
    },
  },
  actions: {
    AjoutObjConcern: {
      name: 'Pick all instances',
      help: 'Pick all instances of an object for the actions that follow.',
      sentence: 'Pick all instances of {object}',
      parameters: { object: allObjects },
      context: 'objectsContext',
      call: 'pickAll',
    },
    AjoutHasard: {
      name: 'Pick a random instance',
      help: 'Pick just one of the instances, at random, for the actions that follow.',
      sentence: 'Pick a random {object}',
      parameters: { object: objects('Object') },
      call: 'pickRandom',
    },
  },
};

const counting: Section = {
  group: 'Number of instances',
  icon: 'res/actions/count_black.svg',
  tools: 'objects',
  context: 'none',
  values: {
    PickedInstancesCount: {
      name: 'Number of picked instances',
      subject: 'the number of instances that are picked',
      sentence: 'the number of picked {object}',
      parameters: { object: objects('Object') },
      get: 'countPicked',
    },
    SceneInstancesCount: {
      name: 'Number of instances on the scene',
      subject: 'the number of instances of an object on the scene',
      sentence: 'the number of {object} on the scene',
      parameters: { object: { type: 'objectListOrEmptyWithoutPicking', label: 'Object' } },
      context: 'objectsContext',
      get: 'countOnScene',
    },
  },
};

/** What every object can do, and what concerns several at once. */
export const builtinObject: ExtensionDeclaration = {
  name: 'BuiltinObject',
  fullName: 'Objects',
  help: 'Create, move, turn, show, pick and delete objects.',
  category: 'General',
  icon: 'res/types/object.png',
  helpPath: '/objects',
  objects: {
    '': {
      name: 'Base object',
      help: 'What all objects have in common.',
      icon: 'res/types/object.png',
      isHidden: true,
      sections: baseObjectSections,
    },
  },
  sections: [creation, collisions, distances, picking, counting],
};
