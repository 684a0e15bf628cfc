/*
 * Moves groups around a small tree and compares the outcome with a compact spelling of it, then
 * checks how pairs of rows relate. The tree starts as `A(xy)B(z)C`, with sub-events in brackets
 * after their group. A move changes the tree in place, so each case builds its own.
 */
import { createCoreLibrary } from '@core/initialize';
import type { EventsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { expect, it } from 'vitest';
import { mapFor } from '../mapFor';
import { unserializeFromJSObject } from '../serialization/serialization';
import {
  areSiblingNodes,
  isDescendantNode,
  isNodeJustBelow,
  moveEventNodeAbove,
  moveEventNodeBelow,
  moveEventNodeInside,
} from './eventsTreeMoves';

globalThis.vn = createCoreLibrary();

const group = (name: string, ...events: unknown[]) => ({ type: eventTypes.group, name, events });
const describeList = (list: EventsList): string =>
  mapFor(0, list.getEventsCount(), (index) => {
    const event = vn.asGroupEvent(list.getEventAt(index));
    const inside = describeList(event.getSubEvents());
    return event.getName() + (inside && `(${inside})`);
  }).join('');

// In the first case A leaves index 0, which shifts B from 1 to 0, so A goes to 1 + 1 - 1 = 1. The
// last case drops an event on itself, which changes nothing.
it.each([
  [[0], moveEventNodeBelow, [1], 'B(z)A(xy)C'],
  [[0], moveEventNodeAbove, [2], 'B(z)A(xy)C'],
  [[2], moveEventNodeBelow, [0], 'A(xy)CB(z)'],
  [[1, 0], moveEventNodeBelow, [0, 1], 'A(xyz)BC'],
  [[1, 0], moveEventNodeAbove, [0, 1], 'A(xzy)BC'],
  [[2], moveEventNodeInside, [0], 'A(Cxy)B(z)'],
  [[1], moveEventNodeBelow, [1], 'A(xy)B(z)C'],
])('moves the event at %j (%#)', (from, move, to, expected) => {
  const root = new vn.EventsList();
  unserializeFromJSObject(root, [group('A', group('x'), group('y')), group('B', group('z')), group('C')]);
  const getNode = (path: number[]) => {
    const eventsList = path.length > 1 ? root.getEventAt(path[0]!).getSubEvents() : root;
    return { eventsList, indexInList: path.at(-1)!, event: eventsList.getEventAt(path.at(-1)!) };
  };
  // Both nodes are looked up before the move, while the paths still match the tree.
  move({ node: getNode(from), targetNode: getNode(to) });
  expect(describeList(root)).toBe(expected);
});

// In the third case 2 - 1 = 1 counts as just below, although that row is two levels deeper.
it.each([
  [[1], [1], [false, true, false]],
  [[1], [2], [false, true, true]],
  [[1], [1, 0, 2], [true, false, true]],
  [
    [0, 1],
    [1, 0],
    [false, false, false],
  ],
])('relates the rows %j and %j', (a, b, expected) => {
  const relations = [isDescendantNode, areSiblingNodes, isNodeJustBelow];
  expect(relations.map((holds) => holds({ nodePath: a }, { nodePath: b }))).toEqual(expected);
});
