import { normalizeForSearch } from '@core/tables/textSearch';
import { expect, it } from 'vitest';
import { dataObjectToProps } from './dataObjectToProps';
import { formatDurationInSeconds } from './formatDurationInSeconds';
import { prefixWithEmDash } from './prefixWithEmDash';
import { type LocalizedText, selectLocalizedText } from './selectLocalizedText';

it.each([
  [3725, true, '1:02:05'],
  [65.4, true, '1:06'],
  [65.4, false, '1:05'],
  [0.2, true, '0:01'],
  [59.6, false, '1:00'],
  [3599.5, true, '1:00:00'],
])('%d seconds, never null: %s, are shown as %s', (seconds, noNullDuration, text) => {
  expect(formatDurationInSeconds(seconds, { noNullDuration })).toBe(text);
});

it.each([
  ['pt-BR', { en: 'Hello', pt: 'Olá' }, 'Olá'],
  ['fr', { de: 'Hallo' }, 'Hallo'],
  ['fr', { de: 'Hallo', en: 'Hello' }, 'Hello'],
  ['fr', { fr: 5, en: null, de: 'Hallo' }, 'Hallo'],
  ['fr', {}, ''],
  ['fr', 'plain', 'plain'],
])('in %s, %j is read as "%s"', (locale, text, expected) => {
  expect(selectLocalizedText({ locale }, text as LocalizedText)).toBe(expected);
});

it('writes attributes, titles and search keys', () => {
  expect(dataObjectToProps({ eventsSheetZoom_level: '1', hidden: false })).toEqual({
    'data-events-sheet-zoom-level': '1',
  });
  expect(prefixWithEmDash('Scene', 'Scene 2')).toBe('Scene 2');
  expect(prefixWithEmDash('left', 'Left')).toBe('Left');
  expect(prefixWithEmDash('Scene', 'Level')).toBe('Scene — Level');
  expect(normalizeForSearch('Événement')).toBe('evenement');
});
