/*
 * Tests the search on one small project with a layout, external events and two extensions, one of
 * them from the store. The tests share that project, so each one has to leave it as the next
 * expects it. They cover which sheets are found, which sentence a match shows, and how matches and
 * groups follow later edits.
 */
import { createCoreLibrary } from '@core/initialize';
import { action, always, condition, event, when } from '@core/testing/writeEvents';
import { edit, openHistory, undoEdit } from '@editor/project/edits/edit';
import { expect, it, onTestFinished, vi } from 'vitest';
import {
  defaultSearchFilterParams,
  followSheets,
  type GlobalSearchFilterParams,
  locateMatches,
  searchInProjectEvents,
} from './searchInProject';

vi.stubGlobal('vn', createCoreLibrary());

/**
 * The action on Hero comes first on purpose: a search for "coin" must return the second sentence,
 * not simply the first of the event.
 */
const deleteCoin = always(action('Delete', 'Hero'), action('Delete', 'Coin'));
/**
 * Both extensions hold the same function, so only their origin decides whether they are found.
 */
const eventsFunctions = [{ name: 'Collect', events: [deleteCoin] }];
const project = vn.ProjectHelper.createNewVNRTProject();
project.load({
  layouts: [
    { name: 'Empty' },
    {
      name: 'Level',
      events: [
        event('comment', [], [], { comment: ' The coins ' }),
        when([condition('IsVisible', 'Hero')], [], always(), deleteCoin),
      ],
    },
  ],
  externalEvents: [
    {
      name: 'Rules',
      events: [when([condition('IsVisible', 'Coin')], [action('SetNumberVariable', 'Score', '+', '1')])],
    },
  ],
  eventsFunctionsExtensions: [
    { name: 'Own', fullName: 'My own', eventsBasedBehaviors: [{ name: 'Greedy', eventsFunctions }] },
    { name: 'Bought', origin: { name: 'varnoth-extension-store', identifier: 'Bought' }, eventsFunctions },
  ],
});
/**
 * Passes no function for shown texts, so these searches see only the values as they are stored.
 */
const search = (searchText: string, filters: Partial<GlobalSearchFilterParams> = {}) =>
  searchInProjectEvents(project, {
    searchText,
    searchFilterParams: { ...defaultSearchFilterParams, ...filters },
  });

// With matching case, "coin" is only in the comment, since the object is called Coin. With actions
// and texts off, the condition in Rules is what remains. A blank query finds nothing.
it.each([
  ['coin', {}, ['Level', 'Rules', 'My own / Greedy / Collect']],
  [
    'coin',
    { includeStoreExtensions: true },
    ['Level', 'Rules', 'My own / Greedy / Collect', 'Bought / Collect'],
  ],
  ['coin', { matchCase: true }, ['Level']],
  ['coin', { searchInActions: false, searchInEventStrings: false }, ['Rules']],
  ['  ', {}, []],
])('finds "%s" with %o in %j', (text, filters, labels) => {
  expect(search(text, filters).map(({ label }) => label)).toEqual(labels);
});

it('finds a sentence as the sheet shows it', () => {
  const inputs = { searchText: 'score: add 1', searchFilterParams: defaultSearchFilterParams };
  // Only the operator gets a shown text, so the query matches "add" in the second form of the
  // sentence and not the stored "+".
  const [group] = searchInProjectEvents(project, inputs, (parameter) =>
    parameter.getType() === 'operator' ? () => 'add' : undefined,
  );
  expect(group?.matches).toMatchObject([{ context: { actionText: 'Change the variable Score: add 1' } }]);
});

it('returns the sentence that matched, and finds each event again after an edit', () => {
  const [group] = search('coin');
  expect(group?.matches).toMatchObject([
    { context: { otherText: 'The coins' } },
    { context: { conditionText: '', actionText: 'Delete Coin' } },
  ]);
  const readPaths = () => group && [...locateMatches(group).values()];
  // The comment is event 0; the action is in the second sub-event of event 1. Removing the comment
  // moves the latter to [0, 1], and undoing brings both paths back.
  expect(readPaths()).toEqual([[0], [1, 1]]);
  const events = project.getLayout('Level').getEvents();
  const sheet = { kind: 'events', place: { project }, events } as const;
  onTestFinished(openHistory(sheet, 50));
  edit(sheet, () => events.removeEventAt(0));
  expect(readPaths()).toEqual([[0, 1]]);
  undoEdit(sheet);
  expect(readPaths()).toEqual([[0], [1, 1]]);
});

// Renames and removes sheets of the shared project without restoring them, so a test that needs
// Level or Rules has to come before this one.
it('follows sheets that are renamed or deleted', () => {
  const groups = search('coin');
  project.getLayout('Level').setName('Beach');
  project.removeExternalEvents('Rules');
  expect(followSheets(project, groups)).toMatchObject([
    { label: 'Beach', location: { locationType: 'layout', name: 'Beach' } },
    { label: 'My own / Greedy / Collect' },
  ]);
});
