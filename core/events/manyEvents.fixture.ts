/*
 * Builds plain JSON records for a large sheet of events, in the form that an events list loads.
 * Each round of the loop adds one top-level group, with a comment and a standard event in it, and
 * a for-each loop and another standard event inside that one.
 */
import type { JsonRecord } from '../serialization/json';
import { eventTypes } from '../tables/eventTypes';

/** Events as games have them: most under others, with some comments and loops. */
export function manyEvents(count: number): JsonRecord[] {
  const events: JsonRecord[] = [];
  // A group holds five events, itself included, hence the step: a count of 1000 gives 200 groups.
  // Other counts are rounded up, so 7 gives 10 events.
  for (let made = 0; made < count; made += 5) {
    // `made` moves in fives and the remainder starts again at 200, so there are at most 40 names,
    // from `Enemy0` to `Enemy195`.
    const object = `Enemy${made % 200}`;
    events.push({
      type: eventTypes.group,
      name: `Part ${made}`,
      events: [
        { type: eventTypes.comment, comment: 'What the enemies do when the player comes near.' },
        {
          type: eventTypes.standard,
          conditions: [
            { type: { value: 'Distance' }, parameters: [object, 'Player', '200', ''] },
            { type: { value: 'VarScene' }, parameters: ['Lives', '>', `${made} + 1`] },
          ],
          actions: [{ type: { value: 'AddForceAL' }, parameters: [object, `${object}.Angle()`, '50', '0'] }],
          events: [
            {
              type: eventTypes.forEach,
              object,
              conditions: [],
              actions: [
                { type: { value: 'MettreX' }, parameters: [object, '=', `Player.X() + ${made}`] },
                { type: { value: 'ModVarObjet' }, parameters: [object, 'Speed', '+', '1'] },
              ],
            },
            {
              type: eventTypes.standard,
              conditions: [{ type: { value: 'CollisionNP' }, parameters: [object, 'Player', '', '', ''] }],
              actions: [{ type: { value: 'Delete' }, parameters: [object, ''] }],
            },
          ],
        },
      ],
    });
  }
  return events;
}
