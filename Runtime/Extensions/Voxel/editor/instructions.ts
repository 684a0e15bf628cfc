import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';
import { blockNames } from '../internal/blocks';

export const icon = 'JsPlatform/Extensions/3d_box.svg';
const saveIcon = 'res/actions/saveDown.svg';
const loadIcon = 'res/actions/saveUp.svg';

const allBlocks = JSON.stringify(blockNames);
const placedBlocks = JSON.stringify(blockNames.filter((name) => name !== 'air'));
const blockAndType: ParameterRow[] = [
  { type: 'expression', label: 'X (blocks)' },
  { type: 'expression', label: 'Y (blocks)' },
  { type: 'expression', label: 'Z (blocks, 0 = water level)' },
  {
    type: 'stringWithSelector',
    label: 'Block type',
    extraInfo: allBlocks,
    default: '"stone"',
    isOptional: false,
  },
];

const inGroup = (
  group: string,
  groupIcon: string,
  rows: (Omit<InstructionRow, 'icon'> & { icon?: string })[],
): InstructionRow[] => rows.map((row) => ({ group, icon: groupIcon, ...row }));

const blocks = inGroup('Voxel world ❯ Blocks', icon, [
  {
    kind: 'scopedAction',
    name: 'BreakAimedBlock',
    fullName: 'Break the aimed block',
    description:
      'Removes the block aimed by the player (within reach). The floor of the world cannot be broken.',
    sentence: 'Break the block aimed in _PARAM0_',
    call: 'breakAimedBlock',
  },
  {
    kind: 'scopedAction',
    name: 'PlaceAimedBlock',
    fullName: 'Place a block at the aim',
    description:
      'Places a block against the face of the aimed block (within reach). Nothing is placed inside the given objects (the player).',
    sentence: 'Place a _PARAM1_ block against the block aimed in _PARAM0_ (not inside _PARAM2_)',
    parameters: [
      {
        type: 'stringWithSelector',
        label: 'Block type',
        extraInfo: placedBlocks,
        default: '"planks"',
        isOptional: false,
      },
      { type: 'objectList', label: 'Do not place inside (the player)', isOptional: true },
    ],
    call: 'placeAimedBlock',
  },
  {
    kind: 'scopedAction',
    name: 'SetBlock',
    fullName: 'Set a block',
    description:
      'Changes the block at a position (in blocks). Use "air" to remove a block. Z = 0 is the first layer above the water level.',
    sentence: 'Set the block at _PARAM1_;_PARAM2_;_PARAM3_ of _PARAM0_ to _PARAM4_',
    parameters: blockAndType,
    call: 'setBlock',
  },
  {
    kind: 'scopedAction',
    name: 'FillBlocks',
    fullName: 'Fill a box of blocks',
    description:
      'Fills all the blocks between two corners (included), for floors, walls or clearing an area with "air". At most 32768 blocks at once.',
    sentence:
      'Fill the blocks from _PARAM1_;_PARAM2_;_PARAM3_ to _PARAM4_;_PARAM5_;_PARAM6_ of _PARAM0_ with _PARAM7_',
    parameters: [
      { type: 'expression', label: 'First corner X (blocks)' },
      { type: 'expression', label: 'First corner Y (blocks)' },
      { type: 'expression', label: 'First corner Z (blocks)' },
      { type: 'expression', label: 'Second corner X (blocks)' },
      { type: 'expression', label: 'Second corner Y (blocks)' },
      { type: 'expression', label: 'Second corner Z (blocks)' },
      {
        type: 'stringWithSelector',
        label: 'Block type',
        extraInfo: allBlocks,
        default: '"stone"',
        isOptional: false,
      },
    ],
    call: 'fillBlocks',
  },
  {
    kind: 'scopedCondition',
    name: 'IsBlockOfType',
    fullName: 'Block type at a position',
    description: 'Checks the type of the block at a position (in blocks).',
    sentence: 'The block at _PARAM1_;_PARAM2_;_PARAM3_ of _PARAM0_ is _PARAM4_',
    parameters: blockAndType,
    call: 'isBlockOfType',
  },
  {
    kind: 'text',
    name: 'BlockAt',
    fullName: 'Block type at a position',
    description: 'Name of the block at a position (in blocks), like "stone" or "air".',
    parameters: [
      { type: 'expression', label: 'X (blocks)' },
      { type: 'expression', label: 'Y (blocks)' },
      { type: 'expression', label: 'Z (blocks)' },
    ],
    call: 'getBlockAt',
  },
  {
    kind: 'number',
    name: 'GroundZ',
    fullName: 'Ground Z at a position',
    description:
      'Z position (in the scene) of the top of the highest solid block at a scene position. Use it to put the player on the ground.',
    parameters: [
      { type: 'expression', label: 'X position in the scene' },
      { type: 'expression', label: 'Y position in the scene' },
    ],
    call: 'getGroundZ',
  },
  {
    kind: 'number',
    name: 'ToBlockX',
    fullName: 'Block X from a scene X',
    description: 'Converts a scene X position to a block X.',
    parameters: [{ type: 'expression', label: 'Value' }],
    call: 'toBlockX',
  },
  {
    kind: 'number',
    name: 'ToBlockY',
    fullName: 'Block Y from a scene Y',
    description: 'Converts a scene Y position to a block Y.',
    parameters: [{ type: 'expression', label: 'Value' }],
    call: 'toBlockY',
  },
  {
    kind: 'number',
    name: 'ToBlockZ',
    fullName: 'Block Z from a scene Z',
    description: 'Converts a scene Z position to a block Z.',
    parameters: [{ type: 'expression', label: 'Value' }],
    call: 'toBlockZ',
  },
  {
    kind: 'number',
    name: 'ToSceneX',
    fullName: 'Scene X of a block X',
    description: 'Converts a block X to a scene X position (block corner).',
    parameters: [{ type: 'expression', label: 'Value' }],
    call: 'toSceneX',
  },
  {
    kind: 'number',
    name: 'ToSceneY',
    fullName: 'Scene Y of a block Y',
    description: 'Converts a block Y to a scene Y position (block corner).',
    parameters: [{ type: 'expression', label: 'Value' }],
    call: 'toSceneY',
  },
  {
    kind: 'number',
    name: 'ToSceneZ',
    fullName: 'Scene Z of a block Z',
    description: 'Converts a block Z to a scene Z position (block bottom).',
    parameters: [{ type: 'expression', label: 'Value' }],
    call: 'toSceneZ',
  },
  {
    kind: 'number',
    name: 'BlockSize',
    fullName: 'Block size',
    description: 'Size of a block in the scene (pixels).',
    call: 'getBlockSize',
  },
]);

const aim = inGroup('Voxel world ❯ Aim', icon, [
  {
    kind: 'scopedCondition',
    name: 'IsAimingAtBlock',
    fullName: 'Aiming at a block',
    description:
      'Checks if the player aims at a block within reach (from the camera center, or the mouse cursor).',
    sentence: '_PARAM0_ is aimed at a block',
    call: 'isAimingAtBlock',
  },
  {
    kind: 'number',
    name: 'AimedBlockX',
    fullName: 'Aimed block X',
    description: 'X of the aimed block (blocks).',
    call: 'getAimedBlockX',
  },
  {
    kind: 'number',
    name: 'AimedBlockY',
    fullName: 'Aimed block Y',
    description: 'Y of the aimed block (blocks).',
    call: 'getAimedBlockY',
  },
  {
    kind: 'number',
    name: 'AimedBlockZ',
    fullName: 'Aimed block Z',
    description: 'Z of the aimed block (blocks, 0 = water level).',
    call: 'getAimedBlockZ',
  },
  {
    kind: 'number',
    name: 'PlaceBlockX',
    fullName: 'Place position X',
    description: 'X where "Place a block at the aim" would put a block.',
    call: 'getPlaceBlockX',
  },
  {
    kind: 'number',
    name: 'PlaceBlockY',
    fullName: 'Place position Y',
    description: 'Y where "Place a block at the aim" would put a block.',
    call: 'getPlaceBlockY',
  },
  {
    kind: 'number',
    name: 'PlaceBlockZ',
    fullName: 'Place position Z',
    description: 'Z where "Place a block at the aim" would put a block.',
    call: 'getPlaceBlockZ',
  },
  {
    kind: 'number',
    name: 'AimedBlockDistance',
    fullName: 'Aimed block distance',
    description: 'Distance to the aimed block (blocks).',
    call: 'getAimedBlockDistance',
  },
  {
    kind: 'text',
    name: 'AimedBlockType',
    fullName: 'Aimed block type',
    description: 'Name of the aimed block, or "" if none.',
    call: 'getAimedBlockType',
  },
  {
    kind: 'value',
    name: 'AimDistance',
    fullName: 'Reach',
    description: 'the reach of the player (blocks)',
    sentence: 'the reach',
    call: 'setAimDistance',
    getter: 'getAimDistance',
  },
  {
    kind: 'scopedAction',
    name: 'ShowOutline',
    fullName: 'Outline the aimed block',
    description: 'Shows or hides the outline around the aimed block.',
    sentence: 'Outline the aimed block of _PARAM0_: _PARAM1_',
    parameters: [{ type: 'yesorno', label: 'Show the outline', default: 'yes', isOptional: false }],
    call: 'setOutlineVisible',
  },
]);

const collisions = inGroup('Voxel world ❯ Collisions', 'res/conditions/collision24.png', [
  {
    kind: 'scopedAction',
    name: 'MoveWithCollisions',
    fullName: 'Move an object with block collisions',
    description:
      'Moves 3D objects (like an invisible player box), stopping at solid blocks. Call it every frame with the movement of the frame (speed × TimeDelta()). With a step height, walking into a low step climbs it.',
    sentence:
      'Move _PARAM1_ by _PARAM2_;_PARAM3_;_PARAM4_ with collisions against the blocks of _PARAM0_ (climb steps up to _PARAM5_ blocks)',
    parameters: [
      { type: 'objectList', label: 'Object to move' },
      { type: 'expression', label: 'Movement on X (pixels)' },
      { type: 'expression', label: 'Movement on Y (pixels)' },
      { type: 'expression', label: 'Movement on Z (pixels)' },
      { type: 'expression', label: 'Climb steps up to (blocks, 0 = no)', default: '0' },
    ],
    call: 'moveObjectsWithCollisions',
  },
  {
    kind: 'scopedCondition',
    name: 'IsOnGround',
    fullName: 'Object is on the ground',
    description: 'Checks if a 3D object stands on a solid block (to allow jumping, stop falling).',
    sentence: '_PARAM1_ stands on a block of _PARAM0_',
    parameters: [{ type: 'objectList', label: 'Object' }, { type: 'conditionInverted' }],
    call: 'isObjectOnGround',
  },
  {
    kind: 'scopedCondition',
    name: 'IsTouchingCeiling',
    fullName: 'Object touches a block above',
    description: 'Checks if a 3D object touches a solid block above it (to stop a jump).',
    sentence: '_PARAM1_ touches a block above in _PARAM0_',
    parameters: [{ type: 'objectList', label: 'Object' }, { type: 'conditionInverted' }],
    call: 'isObjectTouchingCeiling',
  },
]);

const world = inGroup('Voxel world', icon, [
  {
    kind: 'scopedAction',
    name: 'Regenerate',
    fullName: 'Generate the world again',
    description: 'Builds the world again from a seed (for a "new world" button).',
    sentence: 'Generate _PARAM0_ again with the seed _PARAM1_ (keep the changes: _PARAM2_)',
    parameters: [
      { type: 'expression', label: 'Seed' },
      { type: 'yesorno', label: 'Keep the blocks changed by the player', default: 'no', isOptional: false },
    ],
    call: 'regenerate',
  },
  { kind: 'number', name: 'Seed', fullName: 'Seed', description: 'Seed of the world.', call: 'getSeed' },
  {
    kind: 'value',
    name: 'ViewDistance',
    fullName: 'View distance',
    description: 'the view distance (chunks of 16 blocks)',
    sentence: 'the view distance',
    call: 'setViewDistance',
    getter: 'getViewDistance',
  },
  {
    kind: 'scopedCondition',
    name: 'IsReady',
    fullName: 'World is ready around the camera',
    description:
      'Checks if the blocks around the camera are built (wait for it before letting the player fall).',
    sentence: '_PARAM0_ is ready around the camera',
    call: 'isReadyAroundCamera',
  },
]);

const saves = inGroup('Voxel world ❯ Save and load', icon, [
  {
    kind: 'scopedAction',
    name: 'SaveToStorage',
    fullName: 'Save the changes in the browser',
    description:
      'Saves the blocks changed by the player in the browser storage (stays after closing the game).',
    sentence: 'Save the changes of _PARAM0_ under the name _PARAM1_',
    icon: saveIcon,
    parameters: [{ type: 'string', label: 'Save name', default: '"world"', isOptional: false }],
    call: 'saveToStorage',
  },
  {
    kind: 'scopedAction',
    name: 'LoadFromStorage',
    fullName: 'Load the changes from the browser',
    description: 'Loads blocks changes saved in the browser storage.',
    sentence: 'Load the changes of _PARAM0_ saved under the name _PARAM1_ (use the saved seed: _PARAM2_)',
    icon: loadIcon,
    parameters: [
      { type: 'string', label: 'Save name', default: '"world"', isOptional: false },
      { type: 'yesorno', label: 'Use the seed of the save', default: 'yes', isOptional: false },
    ],
    call: 'loadFromStorage',
  },
  {
    kind: 'scopedCondition',
    name: 'HasSave',
    fullName: 'Save exists in the browser',
    description: 'Checks if changes were saved in the browser storage under a name.',
    sentence: 'Changes of _PARAM0_ are saved under the name _PARAM1_',
    icon: loadIcon,
    parameters: [{ type: 'string', label: 'Save name', default: '"world"', isOptional: false }],
    call: 'hasSaveInStorage',
  },
  {
    kind: 'scopedAction',
    name: 'DeleteSave',
    fullName: 'Delete a save from the browser',
    description: 'Deletes changes saved in the browser storage.',
    sentence: 'Delete the save _PARAM1_ of _PARAM0_',
    icon: saveIcon,
    parameters: [{ type: 'string', label: 'Save name', default: '"world"', isOptional: false }],
    call: 'deleteSaveFromStorage',
  },
  {
    kind: 'scopedAction',
    name: 'SaveToVariable',
    fullName: 'Save the changes in a variable',
    description:
      'Writes the blocks changed by the player as a text in a variable (to store with your own save system).',
    sentence: 'Save the changes of _PARAM0_ in _PARAM1_',
    icon: saveIcon,
    parameters: [{ type: 'scenevar', label: 'Variable' }],
    call: 'saveToVariable',
  },
  {
    kind: 'scopedAction',
    name: 'LoadFromText',
    fullName: 'Load the changes from a text',
    description:
      'Loads blocks changes from a text made by "Save the changes in a variable" (for example a variable).',
    sentence: 'Load the changes of _PARAM0_ from _PARAM1_ (use the saved seed: _PARAM2_)',
    icon: loadIcon,
    parameters: [
      { type: 'string', label: 'Saved text' },
      { type: 'yesorno', label: 'Use the seed of the save', default: 'yes', isOptional: false },
    ],
    call: 'loadFromText',
  },
  {
    kind: 'scopedAction',
    name: 'ClearEdits',
    fullName: 'Undo all changes',
    description: 'Brings back the generated world, without the blocks changed by the player.',
    sentence: 'Undo all the changes of _PARAM0_',
    call: 'clearEdits',
  },
  {
    kind: 'text',
    name: 'EditsAsText',
    fullName: 'Changes as text',
    description: 'The blocks changed by the player, as a text to save.',
    call: 'getEditsAsText',
  },
]);

const dayAndNight = inGroup('Voxel world ❯ Day and night', 'res/actions/time24.png', [
  {
    kind: 'value',
    name: 'TimeOfDay',
    fullName: 'Time of day',
    description: 'the time of day (0 to 24, 12 = noon)',
    sentence: 'the time of day',
    call: 'setTimeOfDay',
    getter: 'getTimeOfDay',
  },
  {
    kind: 'value',
    name: 'DayLength',
    fullName: 'Day length',
    description: 'the length of a full day (minutes, 0 = the time does not pass)',
    sentence: 'the day length',
    call: 'setDayLength',
    getter: 'getDayLength',
  },
]);

const statistics = inGroup('Voxel world ❯ Statistics', icon, [
  {
    kind: 'number',
    name: 'LoadedChunks',
    fullName: 'Built chunks',
    description: 'Number of chunks shown (16 x 16 columns each).',
    call: 'getLoadedChunkCount',
  },
  {
    kind: 'number',
    name: 'PendingJobs',
    fullName: 'Chunks being built',
    description: 'Number of chunks being generated or meshed.',
    call: 'getPendingJobCount',
  },
  {
    kind: 'number',
    name: 'MeshTime',
    fullName: 'Meshing time',
    description: 'Average time to mesh a chunk (milliseconds, in background threads).',
    call: 'getAverageMeshTime',
  },
  {
    kind: 'number',
    name: 'Triangles',
    fullName: 'Triangles',
    description: 'Number of triangles of the shown chunks.',
    call: 'getTriangleCount',
  },
]);

export const worldInstructions = [
  ...blocks,
  ...aim,
  ...collisions,
  ...world,
  ...saves,
  ...dayAndNight,
  ...statistics,
];

export const mouseInstructions = inGroup('Voxel world ❯ Mouse look', 'res/actions/mouse24.png', [
  {
    kind: 'action',
    name: 'LockPointer',
    fullName: 'Lock the mouse pointer',
    description:
      'Hides the mouse pointer and captures its movements, for looking around with the mouse. The browser only allows it after a click.',
    sentence: 'Lock the mouse pointer: _PARAM1_',
    parameters: [{ type: 'yesorno', label: 'Lock', default: 'yes', isOptional: false }],
    call: 'vnrt.evtTools.voxel.lockPointer',
  },
  {
    kind: 'condition',
    name: 'IsPointerLocked',
    fullName: 'Mouse pointer is locked',
    description: 'Checks if the mouse pointer is locked (looking around with the mouse).',
    sentence: 'The mouse pointer is locked',
    call: 'vnrt.evtTools.voxel.isPointerLocked',
  },
  {
    kind: 'number',
    name: 'MouseMovementX',
    fullName: 'Mouse movement X',
    description: 'Horizontal mouse movement since the last frame (pixels). Works when the pointer is locked.',
    call: 'vnrt.evtTools.voxel.getMouseMovementX',
  },
  {
    kind: 'number',
    name: 'MouseMovementY',
    fullName: 'Mouse movement Y',
    description: 'Vertical mouse movement since the last frame (pixels). Works when the pointer is locked.',
    call: 'vnrt.evtTools.voxel.getMouseMovementY',
  },
]);
