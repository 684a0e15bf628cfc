/*
 * Describes, as data for `declareSections`, what events can do with a voxel world and ask of it.
 * Each entry joins the texts shown in the editor with the name of the method to call, or with a
 * `get` and `set` pair under `values`, and names its parameters after the words in braces in its
 * sentence. `inGroup` gives the sections of one topic their group and icon. The topics are then
 * joined in `worldInstructions`, while `mouseInstructions` stays apart because it involves no
 * world object.
 */
import { expression, objects, type Parameters, text, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { blockNames } from '../internal/blocks';

/**
 * Also the icon of the extension and of its object, and of the topics here that have none of their
 * own.
 */
export const icon = 'JsPlatform/Extensions/3d_box.svg';
/**
 * For sections that write or delete a save. An icon belongs to a whole section, which is why
 * `saves` is cut into several: each change between this icon and `loadIcon` needs a new one.
 */
const saveIcon = 'res/actions/saveDown.svg';
/**
 * For sections that read a save, or check that one exists.
 */
const loadIcon = 'res/actions/saveUp.svg';

/**
 * The selector takes its choices as one string, so the names are written as a JSON array, in the
 * form `["air","stone"]`. They come from `blockNames`, so a block added there can be chosen here
 * without another change.
 */
const allBlocks = JSON.stringify(blockNames);
/**
 * Leaves out air, because placing it would add nothing; removing the aimed block is the work of
 * `BreakAimedBlock`. From the names `air` and `stone`, this makes `["stone"]`.
 */
const placedBlocks = JSON.stringify(blockNames.filter((name) => name !== 'air'));
/**
 * Shared by `IsBlockOfType` and `SetBlock`, whose sentences use these keys in braces; rename a key
 * and both sentences must follow. The default type has quotes inside the string because the field
 * holds an expression, in which a text needs its own quotes. Z counts layers from the water level:
 * 0 is the first layer above it, so -1 is the first one below.
 */
const blockAndType: Parameters = {
  x: expression('X (blocks)'),
  y: expression('Y (blocks)'),
  z: expression('Z (blocks, 0 = water level)'),
  blockType: {
    type: 'stringWithSelector',
    label: 'Block type',
    extraInfo: allBlocks,
    default: '"stone"',
    isOptional: false,
  },
};

/**
 * The row is spread last, so its own `icon` wins over the one of the group. In `saves`, the first
 * row brings `saveIcon` and keeps it, while the last row has none and gets `icon`. A row should
 * leave the key out rather than set it to undefined, since the spread would copy that over the
 * group icon as well. The rows themselves aren't changed.
 */
const inGroup = (
  group: string,
  groupIcon: string,
  rows: (Omit<Section, 'icon'> & { icon?: string })[],
): Section[] => rows.map((row) => ({ group, icon: groupIcon, ...row }));

/**
 * Two units meet here: most parameters count blocks, while `GroundZ` takes scene positions and
 * gives one back. The `ToBlock` and `ToScene` expressions convert between them, the latter to the
 * corner of a block: with blocks of 50 pixels and the world at X 0, block X 3 starts at scene X
 * 150. `SetBlock` and `FillBlocks` offer air, since that is how they remove blocks. A fill
 * includes both corners, so from 0;0;0 to 31;31;31 it covers 32 × 32 × 32 = 32768 blocks, exactly
 * the limit given in its help; one more layer goes over it.
 */
const blocks = inGroup('Voxel world ❯ Blocks', icon, [
  {
    conditions: {
      IsBlockOfType: {
        name: 'Block type at a position',
        help: 'Checks the type of the block at a position (in blocks).',
        sentence: 'The block at {x};{y};{z} of {object} is {blockType}',
        parameters: blockAndType,
        call: 'isBlockOfType',
      },
    },
    actions: {
      BreakAimedBlock: {
        name: 'Break the aimed block',
        help: 'Removes the block aimed by the player (within reach). The floor of the world cannot be broken.',
        sentence: 'Break the block aimed in {object}',
        call: 'breakAimedBlock',
      },
      PlaceAimedBlock: {
        name: 'Place a block at the aim',
        help: 'Places a block against the face of the aimed block (within reach). Nothing is placed inside the given objects (the player).',
        sentence:
          'Place a {blockType} block against the block aimed in {object} (not inside {doNotPlaceInside})',
        parameters: {
          blockType: {
            type: 'stringWithSelector',
            label: 'Block type',
            extraInfo: placedBlocks,
            default: '"planks"',
            isOptional: false,
          },
          doNotPlaceInside: { ...objects('Do not place inside (the player)'), isOptional: true },
        },
        call: 'placeAimedBlock',
      },
      SetBlock: {
        name: 'Set a block',
        help: 'Changes the block at a position (in blocks). Use "air" to remove a block. Z = 0 is the first layer above the water level.',
        sentence: 'Set the block at {x};{y};{z} of {object} to {blockType}',
        parameters: blockAndType,
        call: 'setBlock',
      },
      FillBlocks: {
        name: 'Fill a box of blocks',
        help: 'Fills all the blocks between two corners (included), for floors, walls or clearing an area with "air". At most 32768 blocks at once.',
        sentence:
          'Fill the blocks from {firstCornerX};{firstCornerY};{firstCornerZ} to {secondCornerX};{secondCornerY};{secondCornerZ} of {object} with {blockType}',
        parameters: {
          firstCornerX: expression('First corner X (blocks)'),
          firstCornerY: expression('First corner Y (blocks)'),
          firstCornerZ: expression('First corner Z (blocks)'),
          secondCornerX: expression('Second corner X (blocks)'),
          secondCornerY: expression('Second corner Y (blocks)'),
          secondCornerZ: expression('Second corner Z (blocks)'),
          blockType: {
            type: 'stringWithSelector',
            label: 'Block type',
            extraInfo: allBlocks,
            default: '"stone"',
            isOptional: false,
          },
        },
        call: 'fillBlocks',
      },
    },
    numbers: {
      GroundZ: {
        name: 'Ground Z at a position',
        help: 'Z position (in the scene) of the top of the highest solid block at a scene position. Use it to put the player on the ground.',
        parameters: {
          xPosition: expression('X position in the scene'),
          yPosition: expression('Y position in the scene'),
        },
        call: 'getGroundZ',
      },
      ToBlockX: {
        name: 'Block X from a scene X',
        help: 'Converts a scene X position to a block X.',
        parameters: { value: expression('Value') },
        call: 'toBlockX',
      },
      ToBlockY: {
        name: 'Block Y from a scene Y',
        help: 'Converts a scene Y position to a block Y.',
        parameters: { value: expression('Value') },
        call: 'toBlockY',
      },
      ToBlockZ: {
        name: 'Block Z from a scene Z',
        help: 'Converts a scene Z position to a block Z.',
        parameters: { value: expression('Value') },
        call: 'toBlockZ',
      },
      ToSceneX: {
        name: 'Scene X of a block X',
        help: 'Converts a block X to a scene X position (block corner).',
        parameters: { value: expression('Value') },
        call: 'toSceneX',
      },
      ToSceneY: {
        name: 'Scene Y of a block Y',
        help: 'Converts a block Y to a scene Y position (block corner).',
        parameters: { value: expression('Value') },
        call: 'toSceneY',
      },
      ToSceneZ: {
        name: 'Scene Z of a block Z',
        help: 'Converts a block Z to a scene Z position (block bottom).',
        parameters: { value: expression('Value') },
        call: 'toSceneZ',
      },
      BlockSize: { name: 'Block size', help: 'Size of a block in the scene (pixels).', call: 'getBlockSize' },
    },
    texts: {
      BlockAt: {
        name: 'Block type at a position',
        help: 'Name of the block at a position (in blocks), like "stone" or "air".',
        parameters: { x: expression('X (blocks)'), y: expression('Y (blocks)'), z: expression('Z (blocks)') },
        call: 'getBlockAt',
      },
    },
  },
]);

/**
 * Tells the aimed block from the place position, which is the cell against the aimed face. If the
 * player aims at the top of block 4;2;0, a new block would go to 4;2;1. The type is "" when
 * nothing is aimed at, but a number has no such sign, so events should ask `IsAimingAtBlock`
 * before they use a position or the distance. The reach sits under `values` because it can be both
 * read and set; the entries under `numbers` can only be read. In `ShowOutline`, `isOptional`
 * follows the spread so that it overrides what `yesNo` returns.
 */
const aim = inGroup('Voxel world ❯ Aim', icon, [
  {
    conditions: {
      IsAimingAtBlock: {
        name: 'Aiming at a block',
        help: 'Checks if the player aims at a block within reach (from the camera center, or the mouse cursor).',
        sentence: '{object} is aimed at a block',
        call: 'isAimingAtBlock',
      },
    },
    numbers: {
      AimedBlockX: { name: 'Aimed block X', help: 'X of the aimed block (blocks).', call: 'getAimedBlockX' },
      AimedBlockY: { name: 'Aimed block Y', help: 'Y of the aimed block (blocks).', call: 'getAimedBlockY' },
      AimedBlockZ: {
        name: 'Aimed block Z',
        help: 'Z of the aimed block (blocks, 0 = water level).',
        call: 'getAimedBlockZ',
      },
      PlaceBlockX: {
        name: 'Place position X',
        help: 'X where "Place a block at the aim" would put a block.',
        call: 'getPlaceBlockX',
      },
      PlaceBlockY: {
        name: 'Place position Y',
        help: 'Y where "Place a block at the aim" would put a block.',
        call: 'getPlaceBlockY',
      },
      PlaceBlockZ: {
        name: 'Place position Z',
        help: 'Z where "Place a block at the aim" would put a block.',
        call: 'getPlaceBlockZ',
      },
      AimedBlockDistance: {
        name: 'Aimed block distance',
        help: 'Distance to the aimed block (blocks).',
        call: 'getAimedBlockDistance',
      },
    },
    texts: {
      AimedBlockType: {
        name: 'Aimed block type',
        help: 'Name of the aimed block, or "" if none.',
        call: 'getAimedBlockType',
      },
    },
  },
  {
    values: {
      AimDistance: {
        name: 'Reach',
        subject: 'the reach of the player (blocks)',
        sentence: 'the reach',
        get: 'getAimDistance',
        set: 'setAimDistance',
      },
    },
    actions: {
      ShowOutline: {
        name: 'Outline the aimed block',
        help: 'Shows or hides the outline around the aimed block.',
        sentence: 'Outline the aimed block of {object}: {showTheOutline}',
        parameters: { showTheOutline: { ...yesNo('Show the outline', 'yes'), isOptional: false } },
        call: 'setOutlineVisible',
      },
    },
  },
]);

/**
 * A second object takes part here: `{object}` is the world, and `{other}` or `{objectToMove}` is
 * what stands or moves in it. Both conditions set `picks`, as their question is about the objects
 * passed in and not about the world. The movement is in pixels for one frame, but the step height
 * is in blocks. At 300 pixels per second and 60 frames per second, each call should move by 300 /
 * 60 = 5 pixels. The default step height of 0 turns climbing off.
 */
const collisions = inGroup('Voxel world ❯ Collisions', 'res/conditions/collision24.png', [
  {
    conditions: {
      IsOnGround: {
        name: 'Object is on the ground',
        help: 'Checks if a 3D object stands on a solid block (to allow jumping, stop falling).',
        sentence: '{other} stands on a block of {object}',
        parameters: { other: objects('Object') },
        picks: true,
        call: 'isObjectOnGround',
      },
      IsTouchingCeiling: {
        name: 'Object touches a block above',
        help: 'Checks if a 3D object touches a solid block above it (to stop a jump).',
        sentence: '{other} touches a block above in {object}',
        parameters: { other: objects('Object') },
        picks: true,
        call: 'isObjectTouchingCeiling',
      },
    },
    actions: {
      MoveWithCollisions: {
        name: 'Move an object with block collisions',
        help: 'Moves 3D objects (like an invisible player box), stopping at solid blocks. Call it every frame with the movement of the frame (speed × TimeDelta()). With a step height, walking into a low step climbs it.',
        sentence:
          'Move {objectToMove} by {movementOnX};{movementOnY};{movementOnZ} with collisions against the blocks of {object} (climb steps up to {climbStepsUp} blocks)',
        parameters: {
          objectToMove: objects('Object to move'),
          movementOnX: expression('Movement on X (pixels)'),
          movementOnY: expression('Movement on Y (pixels)'),
          movementOnZ: expression('Movement on Z (pixels)'),
          climbStepsUp: expression('Climb steps up to (blocks, 0 = no)', '0'),
        },
        call: 'moveObjectsWithCollisions',
      },
    },
  },
]);

/**
 * The seed has no setter of its own, because a new one means building the world again: `Seed`
 * reads it and `Regenerate` takes the next one. Keeping the changes is "no" by default, which
 * suits a new world; with "yes", blocks changed on the old terrain are carried over to the new
 * one. The view distance counts chunks of 16 blocks, so 6 reaches 96 blocks. `IsReady` is there
 * for the start of a game: a player who falls before the ground is built has nothing to land on.
 */
const world = inGroup('Voxel world', icon, [
  {
    actions: {
      Regenerate: {
        name: 'Generate the world again',
        help: 'Builds the world again from a seed (for a "new world" button).',
        sentence: 'Generate {object} again with the seed {seed} (keep the changes: {keepTheBlocksChanged})',
        parameters: {
          seed: expression('Seed'),
          keepTheBlocksChanged: {
            ...yesNo('Keep the blocks changed by the player', 'no'),
            isOptional: false,
          },
        },
        call: 'regenerate',
      },
    },
    numbers: {
      Seed: { name: 'Seed', help: 'Seed of the world.', call: 'getSeed' },
    },
  },
  {
    values: {
      ViewDistance: {
        name: 'View distance',
        subject: 'the view distance (chunks of 16 blocks)',
        sentence: 'the view distance',
        get: 'getViewDistance',
        set: 'setViewDistance',
      },
    },
    conditions: {
      IsReady: {
        name: 'World is ready around the camera',
        help: 'Checks if the blocks around the camera are built (wait for it before letting the player fall).',
        sentence: '{object} is ready around the camera',
        call: 'isReadyAroundCamera',
      },
    },
  },
]);

/**
 * Changes can be kept in two ways: in the browser storage under a name, or as a text that the game
 * stores itself, made by `SaveToVariable` or `EditsAsText` and read by `LoadFromText`. What is
 * saved is the changed blocks and not the terrain around them. Both ways of loading therefore use
 * the saved seed by default, since the same changes on other terrain could float or be buried. The
 * default name "world" is repeated in four entries and must stay the same in all of them, or a
 * save made with the default would not be found, loaded or deleted with it.
 */
const saves = inGroup('Voxel world ❯ Save and load', icon, [
  {
    icon: saveIcon,
    actions: {
      SaveToStorage: {
        name: 'Save the changes in the browser',
        help: 'Saves the blocks changed by the player in the browser storage (stays after closing the game).',
        sentence: 'Save the changes of {object} under the name {saveName}',
        parameters: { saveName: { ...text('Save name', '"world"'), isOptional: false } },
        call: 'saveToStorage',
      },
    },
  },
  {
    icon: loadIcon,
    conditions: {
      HasSave: {
        name: 'Save exists in the browser',
        help: 'Checks if changes were saved in the browser storage under a name.',
        sentence: 'Changes of {object} are saved under the name {saveName}',
        parameters: { saveName: { ...text('Save name', '"world"'), isOptional: false } },
        call: 'hasSaveInStorage',
      },
    },
    actions: {
      LoadFromStorage: {
        name: 'Load the changes from the browser',
        help: 'Loads blocks changes saved in the browser storage.',
        sentence:
          'Load the changes of {object} saved under the name {saveName} (use the saved seed: {useTheSeed})',
        parameters: {
          saveName: { ...text('Save name', '"world"'), isOptional: false },
          useTheSeed: { ...yesNo('Use the seed of the save', 'yes'), isOptional: false },
        },
        call: 'loadFromStorage',
      },
    },
  },
  {
    icon: saveIcon,
    actions: {
      DeleteSave: {
        name: 'Delete a save from the browser',
        help: 'Deletes changes saved in the browser storage.',
        sentence: 'Delete the save {saveName} of {object}',
        parameters: { saveName: { ...text('Save name', '"world"'), isOptional: false } },
        call: 'deleteSaveFromStorage',
      },
      SaveToVariable: {
        name: 'Save the changes in a variable',
        help: 'Writes the blocks changed by the player as a text in a variable (to store with your own save system).',
        sentence: 'Save the changes of {object} in {variable}',
        parameters: { variable: { type: 'scenevar', label: 'Variable' } },
        call: 'saveToVariable',
      },
    },
  },
  {
    icon: loadIcon,
    actions: {
      LoadFromText: {
        name: 'Load the changes from a text',
        help: 'Loads blocks changes from a text made by "Save the changes in a variable" (for example a variable).',
        sentence: 'Load the changes of {object} from {savedText} (use the saved seed: {useTheSeed})',
        parameters: {
          savedText: text('Saved text'),
          useTheSeed: { ...yesNo('Use the seed of the save', 'yes'), isOptional: false },
        },
        call: 'loadFromText',
      },
    },
  },
  {
    actions: {
      ClearEdits: {
        name: 'Undo all changes',
        help: 'Brings back the generated world, without the blocks changed by the player.',
        sentence: 'Undo all the changes of {object}',
        call: 'clearEdits',
      },
    },
    texts: {
      EditsAsText: {
        name: 'Changes as text',
        help: 'The blocks changed by the player, as a text to save.',
        call: 'getEditsAsText',
      },
    },
  },
]);

/**
 * Both entries are `values`, so each can be read and set. The day length is in real minutes and
 * the time of day in hours of the world: with a length of 10, an hour passes in 600 / 24 = 25
 * seconds. A length of 0 is a case of its own. Shorter days pass faster, but 0 stops the time,
 * which lets a game hold the hour it has set.
 */
const dayAndNight = inGroup('Voxel world ❯ Day and night', 'res/actions/time24.png', [
  {
    values: {
      TimeOfDay: {
        name: 'Time of day',
        subject: 'the time of day (0 to 24, 12 = noon)',
        sentence: 'the time of day',
        get: 'getTimeOfDay',
        set: 'setTimeOfDay',
      },
      DayLength: {
        name: 'Day length',
        subject: 'the length of a full day (minutes, 0 = the time does not pass)',
        sentence: 'the day length',
        get: 'getDayLength',
        set: 'setDayLength',
      },
    },
  },
]);

/**
 * Read-only figures, for finding out why a world is slow. Built chunks and triangles measure what
 * is shown: 100 chunks cover 100 × 16 × 16 = 25600 columns. The other two measure work behind it.
 * Meshing time is an average for one chunk in background threads, so it isn't time taken from each
 * frame.
 */
const statistics = inGroup('Voxel world ❯ Statistics', icon, [
  {
    numbers: {
      LoadedChunks: {
        name: 'Built chunks',
        help: 'Number of chunks shown (16 x 16 columns each).',
        call: 'getLoadedChunkCount',
      },
      PendingJobs: {
        name: 'Chunks being built',
        help: 'Number of chunks being generated or meshed.',
        call: 'getPendingJobCount',
      },
      MeshTime: {
        name: 'Meshing time',
        help: 'Average time to mesh a chunk (milliseconds, in background threads).',
        call: 'getAverageMeshTime',
      },
      Triangles: {
        name: 'Triangles',
        help: 'Number of triangles of the shown chunks.',
        call: 'getTriangleCount',
      },
    },
  },
]);

/**
 * The list that the extension declares on the world object; a new topic must be added here to
 * appear in the editor. The mouse section stays out, because everything in this list gets the
 * world as its leading parameter.
 */
export const worldInstructions = [
  ...blocks,
  ...aim,
  ...collisions,
  ...world,
  ...saves,
  ...dayAndNight,
  ...statistics,
];

/**
 * No sentence here mentions `{object}`, and this is the one section that sets `tools`. The
 * movements cover a single frame and work while the pointer is locked, so a game locks it after a
 * click and then reads them in every frame. At 0.1 degrees per pixel, a movement of 40 turns the
 * camera by 4 degrees. The browser can refuse the lock, and players can leave it with Escape, so
 * events should ask `IsPointerLocked` rather than remember that they locked it.
 */
export const mouseInstructions = inGroup('Voxel world ❯ Mouse look', 'res/actions/mouse24.png', [
  {
    tools: 'voxel',
    conditions: {
      IsPointerLocked: {
        name: 'Mouse pointer is locked',
        help: 'Checks if the mouse pointer is locked (looking around with the mouse).',
        sentence: 'The mouse pointer is locked',
        call: 'isPointerLocked',
      },
    },
    actions: {
      LockPointer: {
        name: 'Lock the mouse pointer',
        help: 'Hides the mouse pointer and captures its movements, for looking around with the mouse. The browser only allows it after a click.',
        sentence: 'Lock the mouse pointer: {lock}',
        parameters: { lock: { ...yesNo('Lock', 'yes'), isOptional: false } },
        call: 'lockPointer',
      },
    },
    numbers: {
      MouseMovementX: {
        name: 'Mouse movement X',
        help: 'Horizontal mouse movement since the last frame (pixels). Works when the pointer is locked.',
        call: 'getMouseMovementX',
      },
      MouseMovementY: {
        name: 'Mouse movement Y',
        help: 'Vertical mouse movement since the last frame (pixels). Works when the pointer is locked.',
        call: 'getMouseMovementY',
      },
    },
  },
]);
