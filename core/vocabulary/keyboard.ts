import { keyboardKey } from '../tables/parameters';
import type { Condition } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

const key = keyboardKey('Key to check');
const keyCondition = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  parameters: { key },
  call,
});

export const keyboard: ExtensionDeclaration = {
  name: 'BuiltinKeyboard',
  fullName: 'Keyboard',
  help: 'Find out which keys the player presses.',
  category: 'Input',
  icon: 'res/conditions/keyboard_black.svg',
  helpPath: '/all-features/keyboard',
  sections: [
    {
      group: '',
      icon: 'res/conditions/keyboard_black.svg',
      tools: 'input',
      conditions: {
        KeyFromTextPressed: keyCondition(
          'Key pressed',
          'Check if a key is held down.',
          '{key} key is pressed',
          'isKeyPressed',
        ),
        KeyFromTextJustPressed: keyCondition(
          'Key just pressed',
          'Check if a key has only just been pressed. Unlike "Key pressed", this is true for one frame only. It misses what the player types into a text input: for Enter, use "Input is submitted".',
          '{key} key was just pressed',
          'isKeyJustPressed',
        ),
        KeyFromTextReleased: keyCondition(
          'Key released',
          'Check if a key has just been let go.',
          '{key} key was just released',
          'wasKeyReleased',
        ),
        AnyKeyPressed: {
          name: 'Any key pressed',
          help: 'Check if any key is held down.',
          sentence: 'Any key is pressed',
          call: 'isAnyKeyPressed',
        },
        AnyKeyReleased: {
          name: 'Any key released',
          help: 'Check if any key has just been let go.',
          sentence: 'Any key was just released',
          call: 'wasAnyKeyReleased',
        },
        KeyPressed: {
          ...keyCondition(
            'Key pressed',
            'Check if a key is held down.',
            '{key} key is pressed',
            'isKeyPressed',
          ),
          parameters: { key: { type: 'key', label: 'Key to check' } },
          isHidden: true,
        },
      },
      texts: {
        LastPressedKey: {
          name: 'Last pressed key',
          help: 'Return the name of the key that was pressed last.',
          call: 'getLastPressedKey',
        },
      },
    },
  ],
};
