/*
 * Measures walks over a large project, and loading and saving a large sheet next to the bare JSON
 * functions. The data is built once, outside the measured callbacks, so its cost stays out of the
 * figures.
 */
import { bench, describe } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import { manyEvents } from '../testing/manyEvents';
import { EventsList } from './EventsList';
import { walkProject } from './walkEvents';

ProjectHelper.initializePlatforms();
const project = ProjectHelper.createNewVNRTProject();
for (let index = 0; index < 50; index++)
  project.insertNewLayout(`Scene ${index}`, index).events.load(manyEvents(1000));

describe('a project with 50,000 events', () => {
  bench('walk over every event', () => {
    let count = 0;
    // Returns the count before the increment. Even 0 is not `false`, so no event's content is
    // skipped.
    walkProject(project, { event: () => count++ });
  });
  bench('walk over every parameter', () => {
    // Returning the same text leaves the project unchanged for the next round.
    walkProject(project, { parameter: (text) => text });
  });
});

describe('50,000 events in a file', () => {
  const text = JSON.stringify(manyEvents(50_000));
  const events = new EventsList();
  events.load(JSON.parse(text));
  const plain = events.save();

  bench('the bare JSON parser', () => {
    JSON.parse(text);
  });
  bench('load', () => {
    new EventsList().load(JSON.parse(text));
  });
  bench('the bare JSON writer', () => {
    JSON.stringify(plain);
  });
  bench('save', () => {
    JSON.stringify(events.save());
  });
});
