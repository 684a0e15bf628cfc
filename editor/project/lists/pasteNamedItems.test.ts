import { createCoreLibrary } from '@core/initialize';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard } from '@foundation/messageBoxes';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { NamedItemsClipboard } from './pasteNamedItems';

vi.mock('@foundation/messageBoxes');

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
});
beforeEach(() => void vi.mocked(reportDamagedClipboard).mockClear());

const sound = { name: 'Glow', content: { effectType: 'Glow', doubleParameters: { strength: 2 } } };

test.each([
  { holds: [sound], gives: ['Glow'], reports: 0 },
  { holds: { name: 'Glow' }, gives: [], reports: 1 },
  { holds: [{ name: 'Glow', content: 3 }], gives: [], reports: 1 },
  {
    holds: [sound, { name: 'A', content: { doubleParameters: 3 } }, { name: 'B', content: { name: [1] } }],
    gives: ['Glow'],
    reports: 1,
  },
])('a paste of $holds gives $gives', ({ holds, gives, reports }) => {
  const clipboard = new NamedItemsClipboard('Effects', 'content', () => new vn.Effect());
  Clipboard.set('Effects', holds);
  expect(clipboard.readLoadable().map(({ name }) => name)).toEqual(gives);
  expect(reportDamagedClipboard).toHaveBeenCalledTimes(reports);
});

test('a paste says nothing when something else was copied', () => {
  const clipboard = new NamedItemsClipboard('Effects', 'content', () => new vn.Effect());
  Clipboard.set('Behaviors', [sound]);
  expect(clipboard.readLoadable()).toEqual([]);
  expect(reportDamagedClipboard).not.toHaveBeenCalled();
});
