/** Free functions of the example extension: what their instructions call. */
import { evtTools } from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import type { DummyRuntimeObject } from './dummyruntimeobject';

evtTools['exampleJsExtension'] = {
  myConditionFunction: (number: number, text: string): boolean => number < 10 && text.length < 5,
  // The comparison comes before `!==`, which flips it for an inverted condition: a strength of 1
  // is at least 1, so the object is kept normally and dropped when inverted.
  keepStrongObjects: (lists: ObjectLists, strength: number, isInverted: boolean): boolean =>
    evtTools.lists.keep(
      lists,
      (object) => (object as DummyRuntimeObject).getStrength() >= strength !== isInverted,
    ),
  getString: (): string => 'Hello World',
};
