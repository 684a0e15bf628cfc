/*
 * Describes how events save, load, check and delete values that outlast a run of the game. A value
 * is found by two texts, the storage name and a group inside it, and small helpers build the
 * entries around that pair. Loading writes into a variable passed as a parameter. Two older
 * loading actions are derived from the current ones.
 */
import { number, type Parameter, text, variable } from '../tables/parameters';
import type { Action, Condition } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

/**
 * Spread first, so that storage and group come before the value or the variable. The check helper
 * and DeleteGroupFromStorage use this very object without a copy, so changing it in place would
 * change them too.
 */
const place = {
  storage: text('Storage name'),
  group: text('Group'),
};
/**
 * Takes the value as a whole Parameter, so that one helper serves both kinds: writeNumber goes
 * with a number parameter and writeString with a text.
 */
const saved = (name: string, help: string, value: Parameter, call: string): Action => ({
  name,
  help,
  sentence: 'Save {value} in {group} of storage {storage}',
  parameters: { ...place, value },
  call,
});
const loaded = (name: string, help: string, call: string): Action => ({
  name,
  help,
  sentence: 'Load {group} of storage {storage} into {variable}',
  parameters: { ...place, variable: variable('Variable to load it into') },
  call,
});
/** Kept for events that pass a variable of the scene. */
const older = (action: Action): Action => ({
  ...action,
  parameters: { ...place, variable: { type: 'scenevar', label: 'Scene variable to load it into' } },
  isHidden: true,
});
const check = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  parameters: place,
  call,
});

/**
 * Held in a constant because it is used twice: as ReadNumberFromStorage, and through older as
 * LireFichierExp, a copy that takes a scenevar and is hidden but still calls readNumber.
 */
const loadNumber = loaded(
  'Load a number',
  'Load a saved number into a variable. If nothing was saved, the variable stays as it is.',
  'readNumber',
);
const loadText = loaded(
  'Load a text',
  'Load a saved text into a variable. If nothing was saved, the variable stays as it is.',
  'readString',
);

/**
 * ClearStorage asks for the storage name alone and empties all of it. DeleteGroupFromStorage needs
 * the group as well, and takes the groups inside it along: deleting 'player' also removes
 * 'player/score'.
 */
export const storage: ExtensionDeclaration = {
  name: 'BuiltinStorage',
  fullName: 'Storage',
  help: "Keep numbers and texts on the player's device, such as progress and high scores.",
  category: 'General',
  icon: 'res/actions/saveDown.svg',
  helpPath: '/all-features/storage',
  sections: [
    {
      group: '',
      icon: 'res/actions/saveDown.svg',
      tools: 'storage',
      context: 'none',
      conditions: {
        GroupExists: check(
          'Group exists',
          'Check if anything was saved under this name.',
          'Something is saved in {group} of storage {storage}',
          'hasGroup',
        ),
      },
      actions: {
        EcrireFichierExp: saved(
          'Save a number',
          'Save a number, so that it is still there the next time the game starts. The group is the name to load it by; "/" makes groups inside others.',
          number('Number to save'),
          'writeNumber',
        ),
        EcrireFichierTxt: saved(
          'Save a text',
          'Save a text, so that it is still there the next time the game starts. The group is the name to load it by; "/" makes groups inside others.',
          text('Text to save'),
          'writeString',
        ),
        ReadNumberFromStorage: loadNumber,
        ReadStringFromStorage: loadText,
        LireFichierExp: older(loadNumber),
        LireFichierTxt: older(loadText),
        DeleteGroupFromStorage: {
          name: 'Delete a group',
          help: 'Delete what was saved in a group, and in the groups inside it.',
          sentence: 'Delete the group {group} from storage {storage}',
          parameters: place,
          call: 'deleteGroup',
        },
        ClearStorage: {
          name: 'Clear a storage',
          help: 'Delete everything that was saved in a storage.',
          sentence: 'Clear the storage {storage}',
          parameters: { storage: text('Storage name') },
          call: 'clear',
        },
      },
    },
  ],
};
