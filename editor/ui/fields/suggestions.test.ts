import { msg } from '@foundation/i18n';
import { expect, test } from 'vitest';
import { filterSuggestions, type Suggestion } from './suggestions';

const separator: Suggestion = { type: 'separator' };
const player: Suggestion = { text: 'Player', value: 'Player' };
const enemy: Suggestion = { text: 'Enemy', value: 'Enemy', id: 'enemy' };
const create: Suggestion = {
  text: '',
  value: '',
  translatableValue: msg('Create a new object'),
  id: 'create',
};
const action: Suggestion = { text: 'Play', onClick: () => {} };

test.each<[string, Suggestion[], string, Suggestion[]]>([
  ['texts are found whatever their case', [player, enemy], 'LAY', [player]],
  [
    'separators only stay between suggestions',
    [separator, player, separator, enemy, separator],
    'pl',
    [player],
  ],
  ['suggestions without a text always stay', [player, separator, create], 'enem', [create]],
  ['actions alone make no list', [action, separator], 'play', []],
  ['nothing found makes no list', [player, separator, enemy], 'x', []],
])('%s', (_title, suggestions, typedText, expected) => {
  expect(filterSuggestions(suggestions, typedText)).toEqual(expected);
});

test('suggestions without a text can be left out by their id', () => {
  expect(filterSuggestions([player, create], '', (id) => id !== 'create')).toEqual([player]);
});
