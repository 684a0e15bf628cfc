/*
 * Builds event sheets of a chosen size as plain JSON records. Each round of the loop adds one
 * group with a comment and a standard event, which in turn holds a loop and a second standard
 * event.
 */
import type { JsonRecord } from '../serialization/json';
import { eventTypes } from '../tables/eventTypes';

const instruction = (type: string, ...parameters: string[]): JsonRecord => ({
  type: { value: type },
  parameters,
});

/** Events as games have them: most under others, with some comments and loops. */
export function manyEvents(count: number): JsonRecord[] {
  const events: JsonRecord[] = [];
  // One round makes five events, counting nested ones, so the total is rounded up: a count of 12
  // gives 15. Zero gives an empty list.
  for (let made = 0; made < count; made += 5) {
    // Steps of five give 40 names, `Enemy0` to `Enemy195`, and 200 starts again with `Enemy0`.
    const object = `Enemy${made % 200}`;
    events.push({
      type: eventTypes.group,
      name: `Part ${made}`,
      events: [
        { type: eventTypes.comment, comment: 'What the enemies do when the player comes near.' },
        {
          type: eventTypes.standard,
          conditions: [
            instruction('Distance', object, 'Player', '200', ''),
            instruction('NumberVariable', 'Lives', '>', `${made} + 1`),
          ],
          actions: [instruction('AddForceAngle', object, `${object}.Angle()`, '50', '0')],
          events: [
            {
              type: eventTypes.forEach,
              object,
              conditions: [],
              actions: [
                instruction('SetX', object, '=', `Player.X() + ${made}`),
                instruction('SetNumberObjectVariable', object, 'Speed', '+', '1'),
              ],
            },
            {
              type: eventTypes.standard,
              conditions: [instruction('Collision', object, 'Player', '')],
              actions: [instruction('Delete', object)],
            },
          ],
        },
      ],
    });
  }
  // Holds the groups alone, so its length is about a fifth of the count.
  return events;
}
