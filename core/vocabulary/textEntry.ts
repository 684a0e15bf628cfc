import { TextEntryObject } from '../model/objects/TextEntryObject';
import { yesNo } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

const icon = 'CppPlatform/Extensions/textentry.png';
const help = 'Records what the player types, without showing it. Text inputs do more.';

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
              name: 'Typed text',
              subject: 'the text that was typed',
              sentence: 'the typed text',
              type: 'string',
              get: 'getString',
              set: 'setString',
            },
          },
          conditions: {
            Activated: {
              name: 'Recording',
              help: 'Check if the object records what the player types.',
              sentence: '{object} records what is typed',
              call: 'isActivated',
            },
          },
          actions: {
            Activate: {
              name: 'Record typing',
              help: 'Let the object record what the player types, or not.',
              sentence: 'Record what is typed in {object}: {activate}',
              parameters: { activate: yesNo('Record?') },
              call: 'activate',
            },
          },
        },
      ],
    },
  },
};
