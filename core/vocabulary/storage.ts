import type { Action, Condition, ExtensionDeclaration } from './declarations';
import { number, type Parameter, text, variable } from './parameters';

const place = {
  storage: text('Storage name'),
  group: text('Group'),
};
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
  sentence: 'Load {group} from storage {storage} and store value in {variable}',
  parameters: { ...place, variable: variable('Variable to store the value in') },
  call,
});
/** Kept for events that hand over a variable of the scene. */
const older = (action: Action): Action => ({
  ...action,
  parameters: { ...place, variable: { type: 'scenevar', label: 'Scene variable to store the value in' } },
  isHidden: true,
});
const check = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  parameters: place,
  call,
});

const loadNumber = loaded(
  'Load a value',
  'Load a number that was saved in a storage. When there is none, the variable stays as it is.',
  'readNumber',
);
const loadText = loaded(
  'Load a text',
  'Load a text that was saved in a storage. When there is none, the variable stays as it is.',
  'readString',
);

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
          'Existence of a group',
          'Check if something was saved in a group of a storage.',
          'The group {group} exists in storage {storage}',
          'hasGroup',
        ),
      },
      actions: {
        EcrireFichierExp: saved(
          'Save a value',
          'Save a number in a group of a storage. Groups inside others are separated by "/".',
          number('Number to save'),
          'writeNumber',
        ),
        EcrireFichierTxt: saved(
          'Save a text',
          'Save a text in a group of a storage. Groups inside others are separated by "/".',
          text('Text to save'),
          'writeString',
        ),
        ReadNumberFromStorage: loadNumber,
        ReadStringFromStorage: loadText,
        LireFichierExp: older(loadNumber),
        LireFichierTxt: older(loadText),
        DeleteGroupFromStorage: {
          name: 'Delete a group',
          help: 'Delete a group from a storage, with everything in it.',
          sentence: 'Delete the group {group} from storage {storage}',
          parameters: place,
          call: 'deleteGroup',
        },
        ClearStorage: {
          name: 'Clear a storage',
          help: 'Delete everything that a storage holds.',
          sentence: 'Clear the storage {storage}',
          parameters: { storage: text('Storage name') },
          call: 'clear',
        },
      },
    },
  ],
};
