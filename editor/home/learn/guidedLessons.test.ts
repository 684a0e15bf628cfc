/*
 * Checks that the lessons offered by the editor and those of the local services have the same ids,
 * and that each lesson document has a valid format and refers to objects that exist in its
 * template.
 */
import { readFileSync } from 'node:fs';
import { checkInAppTutorialFormat } from '@editor/tutorials/model/InAppTutorial';
import { expect, it } from 'vitest';
import { lessons } from '../../../services/catalogue/lessons';
import { flingGameTutorialId, guidedLessons } from './guidedLessons';

it('offers lessons that the local services have, about objects that their games have', () => {
  const ids = lessons.map(({ document }) => document.id);
  expect(ids.toSorted()).toEqual([flingGameTutorialId, ...guidedLessons.map(({ id }) => id)].toSorted());
  for (const { document, template } of lessons) {
    expect(checkInAppTutorialFormat(document)).toEqual([]);
    const { objects, layouts } = JSON.parse(
      readFileSync(`app/www/templates/${template}/${template}.json`, 'utf8'),
    );
    // An object may be global or belong to the first layout, so both lists count.
    const names = [...objects, ...layouts[0].objects].map(({ name }) => name);
    expect(names).toEqual(expect.arrayContaining(Object.values(document.initialProjectData)));
  }
});
