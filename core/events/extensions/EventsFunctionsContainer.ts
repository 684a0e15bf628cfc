import { itemAt, itemNamed, positionOf } from '../../model/namedList';
import { GroupedContainer } from '../GroupedContainer';
import { EventsFunction } from './EventsFunction';
import { FunctionFolderOrFunction } from './FunctionFolderOrFunction';

/** The functions of an extension, or of one of its behaviors or objects. */
export class EventsFunctionsContainer extends GroupedContainer<EventsFunction, FunctionFolderOrFunction> {
  readonly functions: EventsFunction[] = [];
  readonly rootFolder = new FunctionFolderOrFunction();

  /**
   * How many parameters come first in every function because of whose functions these are: the object, and the
   * behavior.
   */
  constructor(readonly ownParametersCount: 0 | 1 | 2 = 0) {
    super();
  }

  getEventsFunctionsCount(): number {
    return this.functions.length;
  }
  getEventsFunctionAt(index: number): EventsFunction {
    return itemAt(this.functions, index, 'function');
  }
  hasEventsFunctionNamed(name: string): boolean {
    return positionOf(this.functions, name) >= 0;
  }
  getEventsFunction(name: string): EventsFunction {
    return itemNamed(this.functions, name, 'function');
  }
  getRootFolder(): FunctionFolderOrFunction {
    return this.rootFolder;
  }

  insertNewEventsFunction(name: string, position: number): EventsFunction {
    return this.add(this.makeNamed(name), position);
  }
  insertNewEventsFunctionInFolder(
    name: string,
    folder: FunctionFolderOrFunction,
    position: number,
  ): EventsFunction {
    return this.addInFolder(this.makeNamed(name), folder, position);
  }
  /** Stores a copy and gives it back. */
  insertEventsFunction(eventsFunction: EventsFunction, position: number): EventsFunction {
    return this.add(eventsFunction.clone(), position);
  }
  removeEventsFunction(name: string): void {
    this.removeItem(name);
  }

  private makeNamed(name: string): EventsFunction {
    return Object.assign(this.makeItem(), { name });
  }
  protected get items(): EventsFunction[] {
    return this.functions;
  }
  protected makeItem(): EventsFunction {
    return new EventsFunction();
  }
}
