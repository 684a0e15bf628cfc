/*
 * Checks which expressions ExpressionValidator accepts, and where and why it complains about
 * others. The tests share one project and the scope of its Shore layout; validate parses a text
 * and sends a new validator through it. In the tables of errors, the marks « and » enclose the
 * range that has to be reported. The last tests use the scope of a behavior's function instead,
 * where other names are known.
 */
import { describe, expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import { buildProjectWithUses } from '../testing/richUses';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExpressionParser2 } from './ExpressionParser2';
import { ExpressionValidator } from './ExpressionValidator';

const project = buildProjectWithUses();
const layout = project.getLayout('Shore');
const { containers } = new EventsScope({ project, layout });

/**
 * A validator keeps its problems, so each call makes a new one, which the tests can ask for its
 * fatal errors or for all of them.
 */
function validate(type: string, text: string, scope = containers) {
  const validator = new ExpressionValidator(JsPlatform.get(), scope, type);
  new ExpressionParser2().parseExpression(text).get().visit(validator);
  return validator;
}

// getAllErrors leaves out only deprecations, so these texts must not cause a milder problem
// either, such as an unknown variable.
test.each([
  ['number', '-1 + (2 * .5) - Score / Settings.Music * Settings["Music"]'],
  ['number', 'Gull.X() + Gull.Hunger * Gull.Distance(Keeper) + Animals.Hunger'],
  ['number', 'Gull.Floating::Speed(Random(5), Harbor::Depth(1, 2))'],
  ['string', '"He said \\"no\\"" + PlayerName + Score + ToString(Score)'],
  ['number', 'Visitors[Round(Wind)].Age'],
  ['variable', 'Settings.Keys[0]'],
  ['layer', '"Sky"'],
  ['layer', '""'],
  ['layer', 'PlayerName + "1"'],
  ['object', 'Animals'],
])('the %s %s is valid', (type, text) => {
  expect(validate(type, text).getAllErrors().items).toEqual([]);
});

test('the variables of an object that a function is given are unknown, so any name is accepted', () => {
  // The extension goes into the shared project, so the last line of the test removes it again and
  // the other tests see the project as it was.
  const extension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsFunction = extension.getEventsFunctions().insertNewEventsFunction('Feed', 0);
  eventsFunction.getParameters().addNewParameter('Animal').setType('objectList');
  const scope = new EventsScope({ project, extension, eventsFunction }).containers;
  const countErrors = (text: string) => validate('number', text, scope).getAllErrors().size();
  // Any variable name passes for the parameter Animal, but X without its parentheses is still an
  // error, and so is Nobody, which is no object in this scope.
  expect(['Animal.Hunger', 'Animal.X', 'Nobody.Hunger'].map(countErrors)).toEqual([0, 1, 1]);
  project.removeEventsFunctionsExtension('Tools');
});

/** What is marked is wrong, for a reason. */
const faulty: [type: string, text: string, reason: string][] = [
  // What can't be read
  ['number', '1 «+»', 'A number is missing'],
  ['number', '1 +« »* 2', 'A number is missing'],
  ['number', '«(1 + 2»', 'A closing parenthesis is missing'],
  ['number', 'Gull.X«(»', 'A closing parenthesis is missing'],
  ['number', 'Visitors«[0»', 'A closing bracket is missing'],
  ['number', 'Score «Wind» + 1', 'An operator is missing before this'],
  ['number', '1 + Gull.X()«)»', "This can't stand here"],
  ['string', '"Hi" + «"there»', 'The text has no end'],
  // What others write, or paste
  ['number', 'Score «>» 3', 'use a condition'],
  ['number', '1«,»5', 'Decimals are written with a point'],
  ['string', '"a" + «“b + 1”» + "c"', 'straight double quotes'],
  ['string', "«'it»", 'straight double quotes'],
  // Numbers and texts
  ['number', '1 + «"a"»', 'This is a text, but a number is expected'],
  ['string', '"a" + «5»', 'This is a number, but a text is expected'],
  ['string', '"a" «-» "b"', 'Texts can only be joined'],
  ['number', '1 + «ToString(5)»', 'Put it into ToNumber()'],
  ['string', '«Gull.X()»', 'Put it into ToString()'],
  // Names
  ['number', '1 + «Nobody»', 'Nothing here is called "Nobody"'],
  ['string', '«Hello» + "!"', 'write it in double quotes'],
  ['number', '«score» + 1', 'Did you mean "Score"?'],
  ['number', '«gull».X()', 'Did you mean "Gull"?'],
  ['number', 'Gull.«Speed»()', 'Did you mean "Floating::Speed"?'],
  ['number', '«Angle»()', 'Did you mean "'],
  ['number', '«Nobody».X()', 'There is no object or group called "Nobody"'],
  ['number', 'Gull.«Fly»()', 'There is no function called "Fly"'],
  ['number', 'Gull.«Gone»::Speed()', 'no behavior called "Gone"'],
  ['number', 'Gull.Floating::«Gone»()', 'There is no function called "Gone"'],
  ['number', 'Gull.Distance(«Nobody»)', 'There is no object or group called "Nobody"'],
  ['number', 'Gull.Distance(«Score + 1»)', 'The name of an object or group is missing'],
  ['variable', '«Score + 1»', 'Only a variable can stand here'],
  // What is incomplete
  ['number', '«Gull» + 1', 'An object has no value itself'],
  ['number', '«Gull.»', 'An object has no value itself'],
  ['string', '«Gull»', 'write it in double quotes'],
  ['number', 'Gull.«X» + 1', 'Parentheses are missing'],
  ['number', '«Random»', 'Parentheses are missing'],
  ['number', '«Settings» + 1', '"Settings" holds other variables'],
  ['number', 'Settings.Music«.»', 'The name of a variable is missing'],
  ['number', 'Gull.X(«1, 2»)', 'takes no further values'],
  ['number', '«Harbor::Depth(1)»', 'needs another value: Top'],
];

/**
 * Gives the text without its marks, and the range between them with an inclusive end. The 2 takes
 * off the opening mark and the step from exclusive to inclusive: in '1 «+»' the marks are at 2 and
 * 4, so the text is '1 +' and the range goes from 2 to 2.
 */
const unmark = (marked: string) => ({
  text: marked.replace(/[«»]/g, ''),
  start: marked.indexOf('«'),
  end: marked.indexOf('»') - 2,
});

test.each(faulty)('the %s %s has one error, at the right position', (type, marked, reason) => {
  const { text, start, end } = unmark(marked);
  const errors = validate(type, text).getFatalErrors().items;
  // Comparing the whole list also proves that there is just one fatal error, without others that
  // follow from it. A missing token is expected at the character before it, as in 'Gull.X«(»'.
  expect(errors.map((error) => [error.getStartPosition(), error.getEndPosition()])).toEqual([[start, end]]);
  expect(errors[0]?.getMessage()).toContain(reason);
});

test.each([
  ['variable', '«Unheard»', 'There is no variable called "Unheard"'],
  ['number', 'Gull.«Unheard» + 1', 'The object has no variable called "Unheard"'],
  ['number', 'CameraX(«"Cellar"»)', 'nothing called "Cellar"'],
  ['sceneName', '«"Cellar"»', 'nothing called "Cellar"'],
])('the game still works with the %s %s, which can be a mistake', (type, marked, reason) => {
  const { text, start } = unmark(marked);
  const validator = validate(type, text);
  // The problem must be absent here but present among all errors, so its severity is neither error
  // nor deprecation.
  expect(validator.getFatalErrors().items).toEqual([]);
  const [error] = validator.getAllErrors().items;
  expect(error?.getStartPosition()).toBe(start);
  expect(error?.getMessage()).toContain(reason);
});

describe('In a function', () => {
  const extension = project.getEventsFunctionsExtension('Harbor');
  const behavior = extension.behaviors.get('Floating');
  const eventsFunction = behavior.eventsFunctions.getEventsFunction('Speed');
  // Made from the extension, behavior and function without a layout, so the names of the Shore
  // scene can't be found in it.
  const scope = new EventsScope({ project, extension, behavior, eventsFunction }).containers;

  test('parameters, properties and the owner are known, and nothing of the scenes', () => {
    const text = 'Factor + Draught + SeaLevel + Object.X() + Object.Behavior::Speed(1, 2) + Tide';
    expect(validate('number', text, scope).getAllErrors().items).toEqual([]);
    // These names are known in the scene's scope used above, but each gives one fatal error here.
    for (const name of ['Wind', 'Score', 'Gull.X()'])
      expect(validate('number', name, scope).getFatalErrors().items).toHaveLength(1);
  });
  test('a parameter for variables of the game takes no property', () => {
    const errors = validate('variable', 'Draught', scope).getAllErrors().items;
    // The list must hold a single message, and one without a suggestion: Draught is a property,
    // which variableOrProperty accepts below but variable doesn't.
    expect(errors.map((error) => error.getMessage())).toEqual([expect.not.stringContaining('Did you mean')]);
    expect(validate('variableOrProperty', 'Draught', scope).getAllErrors().items).toEqual([]);
  });
});
