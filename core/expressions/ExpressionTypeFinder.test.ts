/*
 * Checks which type is expected at a caret, by finding the node there and asking
 * ExpressionTypeFinder for its type within a scene. The cases cover operands, arguments of
 * functions and an empty expression.
 */
import { expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import { buildProjectWithUses } from '../testing/richUses';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExpressionNodeLocationFinder } from './ExpressionNodeLocationFinder';
import { ExpressionParser2 } from './ExpressionParser2';
import { ExpressionTypeFinder } from './ExpressionTypeFinder';

const project = buildProjectWithUses();
const { containers } = new EventsScope({ project, layout: project.getLayout('Shore') });

test.each([
  ['number', '1 + |2', 'number'],
  ['string', '"a" + |PlayerName', 'string'],
  ['string', '|', 'string'],
  ['number', 'Gull.Distance(|Keeper) + 1', 'objectPtr'],
  ['string', 'ToString(1 + (|2 * 3))', 'number'],
  ['number', 'CameraX(|"Sky")', 'string'],
  ['variable', '|Score', 'variable'],
])('in the %s %s, a %s is expected at the caret', (rootType, marked, expected) => {
  const root = new ExpressionParser2().parseExpression(marked.replace('|', '')).get();
  // The bar's index is that of the character behind the caret: in "1 + |2" it is 4, the digit 2.
  // Empty text has no such character, so the root node is used.
  const node = ExpressionNodeLocationFinder.getNodeAtPosition(root, marked.indexOf('|'));
  expect(ExpressionTypeFinder.getType(JsPlatform.get(), containers, rootType, node)).toBe(expected);
});
