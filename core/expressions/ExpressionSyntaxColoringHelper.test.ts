import { expect, test } from 'vitest';
import { EventsScope } from '../events/EventsScope';
import { ExpressionNode } from '../parser/ExpressionNode';
import { parseExpression } from '../parser/parse';
import { buildRichProject } from '../testing/richProject';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { ExpressionSyntaxColoringHelper } from './ExpressionSyntaxColoringHelper';

const project = buildRichProject();
const { containers } = new EventsScope({ project, layout: project.getLayout('Shore') });
const kinds = ['number', 'string', 'object', 'variable', 'operator'];

test.each<[type: string, text: string, pieces: string[]]>([
  [
    'number',
    'Gull.X() + -Wind * 2',
    ['object Gull', 'number X', 'operator +', 'operator -', 'variable Wind', 'operator *', 'number 2'],
  ],
  [
    'string',
    '"Score: " + ToString(Score)',
    ['string "Score: "', 'operator +', 'string ToString', 'variable Score'],
  ],
  ['string', 'Settings["Music"]', ['variable Settings', 'string "Music"']],
  ['number', 'Gull. + (3', ['object Gull', 'operator +', 'number 3']],
  ['number', '', []],
])('the %s %s is coloured by what its pieces are', (type, text, pieces) => {
  const node = new ExpressionNode(parseExpression(text));
  const { items } = ExpressionSyntaxColoringHelper.getColorationDescriptionsFor(
    JsPlatform.get(),
    containers,
    type,
    node,
  );
  const found = items.map((piece) => {
    const shown = text.slice(piece.getStartPosition(), piece.getEndPosition());
    return `${kinds[piece.getColorationKind()]} ${shown}`;
  });
  expect(found).toEqual(pieces);
});
