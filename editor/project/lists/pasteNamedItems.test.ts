import { createCoreLibrary } from '@core/initialize';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard, reportLeftOut } from '@foundation/messageBoxes';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { NamedItemsClipboard, pasteNamedItems } from './pasteNamedItems';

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

test('a paste says what does not fit', async () => {
  const items = ['Fog', 'Glow'].map((name) => ({ name, type: '', content: {} }));
  const insert = vi.fn();
  const destination = { fits: ({ name }: { name: string }) => name === 'Glow', has: () => false, insert };
  const unused = { confirmReplacement: vi.fn(), replace: vi.fn() };
  expect(await pasteNamedItems(items, { ...destination, ...unused })).toBe('Glow');
  expect(insert).toHaveBeenCalledWith([items[1]]);
  expect(reportLeftOut).toHaveBeenCalledWith(['Fog']);
});
