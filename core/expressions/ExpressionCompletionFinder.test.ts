/*
 * Checks which completions are offered at a caret, written as "|" in the text. The helper removes
 * the bar, parses the rest, runs the finder and turns each description into a short line with its
 * kind, its name or owner, the replaced text and whether it is exact. The table runs in a scene;
 * the last test runs inside a behavior's function, where parameters and properties are in scope.
 * The order of the results is part of what is checked.
 */
import { expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import { buildProjectWithUses } from '../testing/richUses';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExpressionCompletionDescription } from './ExpressionCompletionDescription';
import { ExpressionCompletionFinder } from './ExpressionCompletionFinder';
import { ExpressionParser2 } from './ExpressionParser2';

const project = buildProjectWithUses();
// The space in this name keeps it from being written after a dot, so the case for "Settings." can
// show the form in brackets, which replaces the dot as well.
project.variables.get('Settings').getChild('Sound 2');
const scene = new EventsScope({ project, layout: project.getLayout('Shore') }).containers;
const Kind = ExpressionCompletionDescription;
const kinds = new Map([
  [Kind.Object, 'object'],
  [Kind.BehaviorWithPrefix, 'behaviors of'],
  [Kind.ExpressionWithPrefix, 'functions'],
  [Kind.Variable, 'variable'],
  [Kind.TextWithPrefix, 'texts for'],
  [Kind.Property, 'property'],
  [Kind.Parameter, 'parameter'],
]);

/** The completions at the "|", each with the part of the text that it replaces. */
function complete(type: string, marked: string, containers = scene): string[] {
  const text = marked.replace('|', '');
  const node = new ExpressionParser2().parseExpression(text).get();
  // The finder takes the position of the character before the caret. In "Gull.X|()" the bar is at
  // 6, so the position is 5, that of the X.
  const position = marked.indexOf('|') - 1;
  const found = ExpressionCompletionFinder.getCompletionDescriptionsFor(
    JsPlatform.get(),
    containers,
    type,
    '',
    '',
    node,
    position,
  );
  return found.items.map((each) => {
    const replaced = text.slice(each.getReplacementStartPosition(), each.getReplacementEndPosition());
    const owner = [each.getObjectName(), each.getBehaviorName()].filter(Boolean).join('::');
    const isText = each.getCompletionKind() === Kind.TextWithPrefix;
    // Kinds without a completion are shown by the type of text they ask for, or by their owner. A
    // function without an owner leaves an empty string, which the filter below drops.
    const what = each.getCompletion() || (isText ? each.getType() : owner);
    return [kinds.get(each.getCompletionKind()), what, `<${replaced}>`, each.isExact() && 'exact']
      .filter(Boolean)
      .join(' ');
  });
}

// "Sc" and "Score" show the ranking: both names start with "Sc", so the object stays first as it
// was added, but "Score" matches the variable exactly and moves it ahead of ScoreText.
test.each([
  // At the start of a value, by what the names contain
  ['number', '1 + (Sc| * 2)', ['object ScoreText <Sc>', 'variable Score <Sc>', 'functions <Sc>']],
  ['number', 'Harbor::D|', ['functions <Harbor::D>']],
  ['object', 'gu|', ['object Gull <gu>']],
  ['variable', 'W|', ['variable Wind <W>']],
  ['number', 'Score|', ['variable Score <Score>', 'object ScoreText <Score>', 'functions <Score>']],
  ['layer', 'Sk|', ['texts for layer <Sk>', 'functions <Sk>']],
  // Behind an object
  ['number', 'Gull.|', ['variable Hunger <>', 'behaviors of Gull <>', 'functions Gull <>']],
  ['number', 'Gull.X|()', ['functions Gull <X> exact']],
  ['number', 'Gull.Flo|ating::Speed()', ['behaviors of Gull <Floating> exact']],
  ['number', 'Gull.Floating::Sp|', ['functions Gull::Floating <Sp>']],
  // Inside a variable
  ['number', 'Settings.M|', ['variable Music <M>']],
  ['variable', 'Settings.|', ['variable Music <>', 'variable Keys <>', 'variable ["Sound 2"] <.>']],
  // In the parentheses of a function
  ['number', 'Gull.Distance(Kee|)', ['object Keeper <Kee>']],
  ['number', 'CameraX("S|")', ['texts for layer <"S">']],
  // Nothing could follow
  ['number', '5|', []],
  ['number', 'Gull.X()|', []],
  ['string', '"Sc|ore"', []],
])('for the %s %s', (type, text, expected) => {
  expect(complete(type, text)).toEqual(expected);
});

test('a function offers its parameters and properties, and what its owner has', () => {
  const extension = project.getEventsFunctionsExtension('Harbor');
  const behavior = extension.behaviors.get('Floating');
  const eventsFunction = behavior.eventsFunctions.getEventsFunction('Speed');
  const { containers } = new EventsScope({ project, extension, behavior, eventsFunction });
  // Factor and Flag start with the typed letter, while Offset and Surface only contain it, so they
  // follow. Within each pair the parameter comes before the property.
  expect(complete('number', 'F|', containers)).toEqual([
    'parameter Factor <F>',
    'property Flag <F>',
    'parameter Offset <F>',
    'property Surface <F>',
    'functions <F>',
  ]);
});
