import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { objects, type Parameter } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { surfaceNames } from '../internal/surfaces';
import type { JsExtension } from '../JsExtension';
import { controllerInstructions, icon } from './editor/controllerInstructions';
import { controllerProperties, surfaceProperties } from './internal/properties';

const toolsFile = 'Extensions/FirstPerson/A_firstpersontools';
const includeFiles = [toolsFile, 'Extensions/FirstPerson/firstpersonbehavior'];

const freeInstructions: Section[] = [
  {
    group: 'Pointer lock',
    icon,
    tools: 'firstPerson',
    conditions: {
      PointerLocked: {
        name: 'Pointer is locked',
        help: 'Checks if the mouse pointer is locked by the game (it is hidden and only turns the view). Esc releases it.',
        sentence: 'The mouse pointer is locked',
        call: 'isPointerLocked',
      },
    },
    actions: {
      LockPointer: {
        name: 'Lock the pointer',
        help: 'Locks the mouse pointer: it is hidden and its movement turns the view. Browsers only accept it right after a click or a key press, so the first-person controller already does it when the game is clicked.',
        sentence: 'Lock the mouse pointer',
        call: 'lockPointer',
      },
      ReleasePointer: {
        name: 'Release the pointer',
        help: 'Shows the mouse pointer again (for a pause menu, for example).',
        sentence: 'Release the mouse pointer',
        call: 'releasePointer',
      },
    },
  },
  {
    group: 'Surfaces',
    icon,
    tools: 'firstPerson',
    texts: {
      SurfaceOf: {
        name: 'Surface of an object',
        help: 'Surface type of an object: from its "Surface" behavior, or its "Surface" text variable.',
        parameters: { object: objects('Object') },
        call: 'surfaceOf',
      },
    },
  },
];

const place = { group: 'Surface', icon };
const surface: Parameter = {
  type: 'stringWithSelector',
  label: 'Surface',
  extraInfo: JSON.stringify(surfaceNames),
  default: '"Concrete"',
};
const surfaceInstructions: Section[] = [
  {
    ...place,
    conditions: {
      IsSurface: {
        name: 'Surface type',
        help: 'Checks what the object is made of.',
        sentence: '{object} is a {surface} surface',
        parameters: { surface },
        call: 'isSurface',
      },
    },
    actions: {
      SetSurface: {
        name: 'Surface type',
        help: 'Changes what the object is made of.',
        sentence: 'Make {object} a {surface} surface',
        parameters: { surface },
        call: 'setSurface',
      },
    },
    texts: {
      Surface: { name: 'Surface type', help: 'What the object is made of.', call: 'getSurface' },
    },
  },
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'FirstPerson',
    fullName: 'First-person controller',
    description:
      'Turns a 3D object into a first-person player in one click. The mouse turns the view (the pointer is locked on click, Esc releases it), WASD or the arrows move relative to the view, Shift sprints, C or Ctrl crouches and Space jumps, with head bob, landing dip, strafe tilt and footsteps by surface. Add the "3D physics character" behavior to the same object for collisions, slopes and stairs: without it, the player moves freely on the floor below.',
    shortDescription: 'Mouse look, WASD movement, sprint, crouch, jump, head bob and footsteps for 3D games.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Movement',
    dimension: '3D',
    groupIcon: icon,
  });
  declareSections(extension, vn, translate, freeInstructions, { includeFiles: [toolsFile] });
  declareBehavior(extension, vn, translate, {
    name: 'FirstPersonController',
    fullName: 'First-person controller',
    defaultName: 'FirstPerson',
    description:
      'The camera of a layer is at the eye height of this object and follows it. The mouse turns the view (the pointer is locked when the game is clicked, Esc releases it), WASD or the arrows move relative to the view, Shift sprints, C or Ctrl crouches, Space jumps. Add the "3D physics character" behavior too for collisions, slopes and stairs.',
    icon,
    includeFiles,
    properties: controllerProperties,
    sections: controllerInstructions,
  }).markAsIrrelevantForChildObjects();
  declareBehavior(extension, vn, translate, {
    name: 'Surface',
    fullName: 'Surface (footsteps and impacts)',
    description:
      'Tells what this floor or wall is made of: footsteps of the first-person controller and bullet impacts of the Weapons extension sound and look like it.',
    icon,
    includeFiles,
    properties: surfaceProperties,
    sections: surfaceInstructions,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
