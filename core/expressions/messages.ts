/*
 * Turns a problem in an expression into the sentence that the user reads. A problem carries one of
 * the English templates below, a name and perhaps a function that lists candidates, so reporting
 * it costs neither a translation nor a search. Both happen in `textOf`, which fills the name into
 * the translated template and adds the closest candidate, if there is one.
 */
import { translate } from '../binding/translation';
import type { Span } from '../parser/syntax';
import { findSimilarName } from './similarNames';

export interface ExpressionProblem extends Span {
  /** In English, with `{name}` where the name goes. It is translated on access. */
  readonly message: string;
  /**
   * Replaces `{name}` in the message, and is what the candidates are compared with. It can also be
   * a whole text, such as the description of a missing parameter.
   */
  readonly name?: string;
  /** With a warning the game still works. */
  readonly severity: 'error' | 'warning' | 'deprecation';
  /** Candidates to suggest for a wrong name. Only searched when the message is read. */
  readonly knownNames?: () => Iterable<string>;
}

/**
 * For `unknownVariable` with the name `Scoer` and a candidate `Score`, the English result is:
 * There is no variable called "Scoer" here. Did you mean "Score"?
 */
export function textOf({ message, name = '', knownNames }: ExpressionProblem): string {
  // The template is translated before the name goes in, so that the lookup gets a fixed text. The
  // replacement is a function because `$&` and the like in a plain string would be taken as
  // patterns.
  const write = (text: string, what: string) => translate(text).replace('{name}', () => what);
  const similar = knownNames && findSimilarName(name, knownNames());
  // Trimming matters for `deprecated`, which would end with a space when the name is empty.
  const texts = [write(message, name).trim(), similar && write('Did you mean "{name}"?', similar)];
  return texts.filter(Boolean).join(' ');
}

/**
 * A translation must keep `{name}` as it is, or the name gets lost. Just its first occurrence is
 * filled in.
 */
export const messages = {
  noNumber: 'A number is missing here.',
  noText: 'A text is missing here. Write it in double quotes.',
  numberAsText: 'This is a number, but a text is expected. Write it in double quotes.',
  textAsNumber: 'This is a text, but a number is expected. Leave the quotes out, or use ToNumber().',
  numberFunctionAsText: 'This gives a number, but a text is expected. Put it into ToString().',
  textFunctionAsNumber: 'This gives a text, but a number is expected. Put it into ToNumber().',
  wrongJoin: 'Texts can only be joined, with +.',
  noParentheses: 'Parentheses are missing after the name of the function.',
  unknownName: 'Nothing here is called "{name}": no variable, property, parameter or object.',
  unknownNameAsText: 'Nothing here is called "{name}". If it is meant as a text, write it in double quotes.',
  unknownFunction: 'There is no function called "{name}" here.',
  unknownObject: 'There is no object or group called "{name}" here.',
  unknownBehavior: 'The object has no behavior called "{name}".',
  unknownVariable: 'There is no variable called "{name}" here.',
  unknownObjectVariable: 'The object has no variable called "{name}".',
  objectAsValue: 'An object has no value itself. Write a dot, then one of its variables or functions.',
  objectAsText:
    'An object has no text itself. Write a dot, then one of its variables or functions. If this is meant as a text, write it in double quotes.',
  collectionAsValue: '"{name}" holds other variables. Choose one of them, with a dot or brackets.',
  noCollection: '"{name}" holds no other variables: it must be a structure or an array.',
  noVariable: 'The name of a variable is missing here.',
  notAVariable: 'Only a variable can stand here.',
  noObject: 'The name of an object or group is missing here. It has no quotes.',
  unknownChoice: 'The project has nothing called "{name}" for this.',
  surplus: 'The function takes no further values.',
  missing: 'The function needs another value: {name}',
  deprecated: 'This is deprecated. {name}',
};
