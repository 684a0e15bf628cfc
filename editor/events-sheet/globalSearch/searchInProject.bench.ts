/*
 * Measures a search through a large generated project, once with few matches and once with a match
 * in each event.
 */
import { createCoreLibrary } from '@core/initialize';
import { action, condition, when } from '@core/testing/writeEvents';
import { bench } from 'vitest';
import { defaultSearchFilterParams, searchInProjectEvents } from './searchInProject';

// Has to run before the registry module is loaded, hence the dynamic import below; a static one
// would be evaluated first.
globalThis.vn = createCoreLibrary();
const { ParameterTypeRegistry } = await import('@editor/instructions/parameters/ParameterTypeRegistry');

/**
 * These 500 events go into 100 layouts, which makes 50,000. "coin12" is in Coin12 and in Coin120
 * to Coin129, so 11 events per layout and 1,100 in all.
 */
const events = Array.from({ length: 500 }, (_, index) =>
  when(
    [condition('Collision', 'Hero', `Coin${index}`)],
    [action('Delete', `Coin${index}`), action('SetNumberVariable', 'Score', '+', '1')],
  ),
);
const project = vn.ProjectHelper.createNewVNRTProject();
project.load({ layouts: Array.from({ length: 100 }, (_, index) => ({ name: `Level ${index}`, events })) });

const search = (searchText: string) =>
  searchInProjectEvents(project, { searchText, searchFilterParams: defaultSearchFilterParams }, (parameter) =>
    ParameterTypeRegistry.getShownText(parameter, false),
  );

bench('search 50,000 events, with 1,100 matches (under 500 ms)', () => {
  search('coin12');
});

bench('search 50,000 events, which all match (under 500 ms)', () => {
  search('coin');
});
