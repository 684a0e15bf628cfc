/*
 * Runs one check over a table of removals: the name of what was removed may remain in events and
 * in listed lookalikes, but nowhere else in the project. Each case first lets the refactorer clear
 * the references, then removes the thing from its container where that is a separate step. Events
 * are compared as text from before and after, since they must not change at all.
 */
import { expect, test } from 'vitest';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { contentOf, findMentions } from '../testing/mentions';
import { buildProjectWithUses } from '../testing/richUses';
import { WholeProjectRefactorer } from '.';

const refactorer = WholeProjectRefactorer;

interface Case {
  what: string;
  name: string;
  /**
   * Does the whole removal, as the test itself calls neither the refactorer nor the container.
   */
  remove: (parts: { project: Project; shore: Layout; boat: EventsBasedObject }) => void;
  /** Strings outside events that aren't references, and the choices of behavior properties. */
  lookalikes?: string[];
}

const cases: Case[] = [
  {
    what: 'an object of a scene',
    name: 'Gull',
    remove: ({ project, shore }) => {
      refactorer.objectRemovedInScene(project, shore, 'Gull');
      shore.objects.removeObject('Gull');
    },
    lookalikes: ['Rivals: Animals, Gull,Keeper'],
  },
  {
    what: 'a global object',
    name: 'Keeper',
    remove: ({ project }) => {
      refactorer.globalObjectRemoved(project, 'Keeper');
      project.objects.removeObject('Keeper');
    },
    lookalikes: ['Rivals: Animals, Gull,Keeper', 'value: Keeper'],
  },
  {
    what: 'a child of a custom object',
    name: 'Hull',
    remove: ({ project, boat }) => {
      refactorer.objectRemovedInEventsBasedObject(project, boat, 'Hull');
      boat.getObjects().removeObject('Hull');
    },
  },
  {
    what: 'a layer with what is on it',
    name: 'Sky',
    remove: ({ project, shore }) => {
      refactorer.removeLayerInScene(project, shore, 'Sky');
      shore.layers.removeLayer('Sky');
    },
    lookalikes: ['value: Sky'],
  },
  {
    what: 'a variant',
    name: 'Old',
    // There is no second step here: the test expects this call to take away the variant itself
    // too.
    remove: ({ project, boat }) =>
      refactorer.removeEventsBasedObjectVariant(
        project,
        project.getEventsFunctionsExtension('Harbor'),
        boat,
        'Old',
      ),
  },
];

/** The user may restore it, or create another one with its name. */
test.each(cases)('removing $what leaves its name only in events', ({ name, remove, lookalikes = [] }) => {
  const project = buildProjectWithUses();
  const shore = project.getLayout('Shore');
  const boat = project.getEventsFunctionsExtension('Harbor').objects.get('Boat');
  // Covers the events of the scene and of the functions of `Boat`. It saves them anew at each
  // call, so the text in `before` isn't affected by the removal.
  const eventsOf = () => {
    const functions = boat.eventsFunctions.functions.map(({ events }) => events.save());
    return JSON.stringify([shore.events.save(), ...functions]);
  };
  const before = eventsOf();
  remove({ project, shore, boat });
  // The lists must match exactly and in order, so the test also fails when a lookalike was changed
  // by mistake.
  expect(findMentions(name, contentOf(project, ['events']))).toEqual(lookalikes);
  expect(eventsOf()).toBe(before);
});
