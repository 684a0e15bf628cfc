import { declareBehavior, makeExtension } from '@core/tables/extensionTable';
import { declareInstructions, type InstructionRow, type ParameterRow } from '@core/tables/instructionTable';
import type { JsExtension } from '../JsExtension';
import { controllerInstructions, icon } from './editor/controllerInstructions';
import { controllerProperties, surfaceNames, surfaceProperties } from './internal/properties';

const toolsFile = 'Extensions/FirstPerson/A_firstpersontools';
const includeFiles = [toolsFile, 'Extensions/FirstPerson/firstpersonbehavior'];

const freeInstructions: InstructionRow[] = [
  {
    kind: 'condition',
    name: 'PointerLocked',
    fullName: 'Pointer is locked',
    description:
      'Checks if the mouse pointer is locked by the game (it is hidden and only turns the view). Esc releases it.',
    sentence: 'The mouse pointer is locked',
    group: 'Pointer lock',
    icon,
    call: 'vnrt.evtTools.firstPerson.isPointerLocked',
  },
  {
    kind: 'action',
    name: 'LockPointer',
    fullName: 'Lock the pointer',
    description:
      'Locks the mouse pointer: it is hidden and its movement turns the view. Browsers only accept it right after a click or a key press, so the first-person controller already does it when the game is clicked.',
    sentence: 'Lock the mouse pointer',
    group: 'Pointer lock',
    icon,
    call: 'vnrt.evtTools.firstPerson.lockPointer',
  },
  {
    kind: 'action',
    name: 'ReleasePointer',
    fullName: 'Release the pointer',
    description: 'Shows the mouse pointer again (for a pause menu, for example).',
    sentence: 'Release the mouse pointer',
    group: 'Pointer lock',
    icon,
    call: 'vnrt.evtTools.firstPerson.releasePointer',
  },
  {
    kind: 'text',
    name: 'SurfaceOf',
    fullName: 'Surface of an object',
    description: 'Surface type of an object: from its "Surface" behavior, or its "Surface" text variable.',
    group: 'Surfaces',
    icon,
    parameters: [{ type: 'objectList', label: 'Object' }],
    call: 'vnrt.evtTools.firstPerson.surfaceOf',
  },
];

const place = { group: 'Surface', icon };
const surface: ParameterRow = {
  type: 'stringWithSelector',
  label: 'Surface',
  extraInfo: JSON.stringify(surfaceNames),
  default: '"Concrete"',
};
const surfaceInstructions: InstructionRow[] = [
  {
    kind: 'scopedAction',
    name: 'SetSurface',
    fullName: 'Surface type',
    description: 'Changes what the object is made of.',
    sentence: 'Make _PARAM0_ a _PARAM2_ surface',
    ...place,
    parameters: [surface],
    call: 'setSurface',
  },
  {
    kind: 'scopedCondition',
    name: 'IsSurface',
    fullName: 'Surface type',
    description: 'Checks what the object is made of.',
    sentence: '_PARAM0_ is a _PARAM2_ surface',
    ...place,
    parameters: [surface],
    call: 'isSurface',
  },
  {
    kind: 'text',
    name: 'Surface',
    fullName: 'Surface type',
    description: 'What the object is made of.',
    ...place,
    call: 'getSurface',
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
  declareInstructions(extension, vn, translate, {
    before: [{ type: 'currentScene' }],
    includeFile: toolsFile,
    rows: freeInstructions,
  });
  declareBehavior(extension, vn, translate, {
    name: 'FirstPersonController',
    fullName: 'First-person controller',
    defaultName: 'FirstPerson',
    description:
      'The camera of a layer is at the eye height of this object and follows it. The mouse turns the view (the pointer is locked when the game is clicked, Esc releases it), WASD or the arrows move relative to the view, Shift sprints, C or Ctrl crouches, Space jumps. Add the "3D physics character" behavior too for collisions, slopes and stairs.',
    icon,
    includeFiles,
    properties: controllerProperties,
    instructions: controllerInstructions,
  });
  declareBehavior(extension, vn, translate, {
    name: 'Surface',
    fullName: 'Surface (footsteps and impacts)',
    description:
      'Tells what this floor or wall is made of: footsteps of the first-person controller and bullet impacts of the Weapons extension sound and look like it.',
    icon,
    includeFiles,
    properties: surfaceProperties,
    instructions: surfaceInstructions,
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
