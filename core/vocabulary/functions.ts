import { number, type Parameter, text, yesNo } from '../tables/parameters';
import type { Action } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

const result = (name: string, help: string, value: Parameter, call: string): Action => ({
  name,
  help,
  sentence: 'Return {value}',
  parameters: { value },
  call,
  onlyFor: 'function',
});

/** How functions made of events return a result. */
export const functions: ExtensionDeclaration = {
  name: 'BuiltinFunctions',
  fullName: 'Functions',
  help: 'Give the result of a condition or an expression made with events.',
  category: 'Advanced',
  icon: 'res/functions/expression_black.svg',
  sections: [
    {
      group: '',
      icon: 'res/functions/expression_black.svg',
      tools: 'functions',
      context: 'eventsFunctionContext',
      actions: {
        SetReturnNumber: result(
          'Set number result',
          'Set the number that this expression returns.',
          number('Number to return'),
          'setReturnNumber',
        ),
        SetReturnString: result(
          'Set text result',
          'Set the text that this expression returns.',
          text('Text to return'),
          'setReturnString',
        ),
        SetReturnBoolean: result(
          'Set condition result',
          'Set whether this condition is true or false.',
          yesNo('Is the condition true?'),
          'setReturnBoolean',
        ),
      },
    },
  ],
};
