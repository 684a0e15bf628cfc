/** Free functions of the example extension: what their instructions call. */
import { evtTools } from '@runtime/engine';

evtTools['exampleJsExtension'] = {
  myConditionFunction: (number: number, text: string): boolean => number < 10 && text.length < 5,
  getString: (): string => 'Hello World',
};
