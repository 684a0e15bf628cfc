import { TextEntryObject } from '../model/objects/TextEntryObject';
import type { ExtensionDeclaration } from './declarations';
import { yesNo } from './parameters';

const icon = 'CppPlatform/Extensions/textentry.png';
const help = 'Takes down what the player types, without showing it. Text inputs do more.';

/** Kept for games that have it: text inputs have taken its place. */
export const textEntry: ExtensionDeclaration = {
  name: 'TextEntryObject',
  fullName: 'Text entry (older)',
  help,
  category: 'User interface',
  icon,
  hasPrefix: true,
  objects: {
    TextEntry: {
      name: 'Text entry',
      help,
      icon,
      category: 'User interface',
      isHidden: true,
      configuration: () => new TextEntryObject(),
      sections: [
        {
          group: '',
          icon,
          values: {
            String: {
              name: 'Text in memory',
              subject: 'the text that was typed',
              sentence: 'the captured text',
              type: 'string',
              get: 'getString',
              set: 'setString',
            },
          },
          conditions: {
            Activated: {
              name: 'Text input',
              help: 'Check if the object takes down what is typed.',
              sentence: '{object} captures text input',
              call: 'isActivated',
            },
          },
          actions: {
            Activate: {
              name: 'De/activate capturing text input',
              help: 'Let the object take down what is typed, or not.',
              sentence: 'Activate capturing by {object} of text input: {activate}',
              parameters: { activate: yesNo('Activate') },
              call: 'activate',
            },
          },
        },
      ],
    },
  },
};
