import { number, text } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

const searched = { text: text('Text'), searched: text('Text to find') };
const counted = 'The first character is at 0.';

export const texts: ExtensionDeclaration = {
  name: 'BuiltinTexts',
  fullName: 'Text manipulation',
  help: 'Turn numbers into texts and back, and search, cut and change texts.',
  category: 'Advanced',
  icon: 'res/actions/text24_black.png',
  helpPath: '/all-features/text-manipulation',
  sections: [
    {
      group: 'Conversion',
      icon: 'res/actions/text24_black.png',
      tools: 'text',
      context: 'none',
      numbers: {
        ToNumber: {
          name: 'Text to number',
          help: 'Return the number that is written in a text, or 0 if there is none.',
          parameters: { text: text('Text') },
          call: 'textToNumber',
        },
      },
      texts: {
        ToString: {
          name: 'Number to text',
          help: 'Return a number as a text, to join it with others.',
          parameters: { number: number('Number') },
          call: 'numberToText',
        },
        LargeNumberToString: {
          name: 'Large number to text',
          help: 'Return a number as a text with all its digits, where "Number to text" would shorten it to something like 1e+21.',
          parameters: { number: number('Number') },
          call: 'largeNumberToText',
        },
      },
    },
    {
      group: '',
      icon: 'res/actions/text24_black.png',
      tools: 'text',
      context: 'none',
      numbers: {
        TextLength: {
          name: 'Length of a text',
          help: 'Return the number of characters in a text.',
          parameters: { text: text('Text') },
          call: 'getLength',
        },
        TextFind: {
          name: 'Find in a text',
          help: `Return the first position at which a text contains another, or -1 if it does not. ${counted}`,
          parameters: searched,
          call: 'find',
        },
        TextFindLast: {
          name: 'Find the last match in a text',
          help: `Return the last position at which a text contains another, or -1 if it does not. ${counted}`,
          parameters: searched,
          call: 'findLast',
        },
      },
      texts: {
        TextPart: {
          name: 'Part of a text',
          help: `Return a part of a text. ${counted}`,
          parameters: {
            text: text('Text'),
            start: number('Position of the first character'),
            length: number('Number of characters'),
          },
          call: 'getPart',
        },
        TextCharacter: {
          name: 'Character of a text',
          help: `Return the character at a position of a text. ${counted}`,
          parameters: { text: text('Text'), position: number('Position') },
          call: 'getCharacter',
        },
        TextRepeat: {
          name: 'Repeat a text',
          help: 'Return a text several times in a row.',
          parameters: { text: text('Text'), times: number('How many times') },
          call: 'repeat',
        },
        TextReplace: {
          name: 'Replace in a text',
          help: 'Return a text in which another one is replaced wherever it stands.',
          parameters: { ...searched, replacement: text('Replacement') },
          call: 'replaceAll',
        },
        ToUpperCase: {
          name: 'Text in capital letters',
          help: 'Return a text in capital letters.',
          parameters: { text: text('Text') },
          call: 'toUpperCase',
        },
        ToLowerCase: {
          name: 'Text in small letters',
          help: 'Return a text in small letters.',
          parameters: { text: text('Text') },
          call: 'toLowerCase',
        },
        TextTrim: {
          name: 'Text without outer spaces',
          help: 'Return a text without the spaces at its start and end.',
          parameters: { text: text('Text') },
          call: 'trim',
        },
        NewLine: {
          name: 'New line',
          help: 'Return a line break, to put between two lines of a text.',
          call: 'getNewLine',
        },
      },
    },
  ],
};
