/*
 * Keeps events functions in a flat list and in a tree of folders, both held by one ItemsInFolders.
 * Lookups, insertions, removals, saving and loading pass to that object, so list and tree change
 * together. Inserting an existing function is the exception: it is copied here, and the copy is
 * put into both by hand. Code that adds another way to insert has to do the same.
 */
import { BoundObject } from '../../binding/BoundObject';
import { insertAt } from '../../binding/namedList';
import { ItemsInFolders } from '../../model/folders/ItemsInFolders';
import type { JsonRecord } from '../../serialization/json';
import { EventsFunction } from './EventsFunction';
import { FunctionFolderOrFunction } from './FunctionFolderOrFunction';

/** The functions of an extension, or of one of its behaviors or objects. */
export class EventsFunctionsContainer extends BoundObject {
  private readonly all = new ItemsInFolders(
    'function',
    () => new EventsFunction(),
    new FunctionFolderOrFunction(),
  );
  /**
   * The same array that ItemsInFolders works on, not a copy. It has to be changed in place, since
   * a new array would no longer match the tree.
   */
  readonly functions = this.all.items;

  /** The number of leading parameters for the owner: the object, and the behavior. */
  constructor(readonly ownParametersCount: 0 | 1 | 2 = 0) {
    super();
  }

  getEventsFunctionsCount(): number {
    return this.functions.length;
  }
  getEventsFunctionAt(index: number): EventsFunction {
    return this.all.getAt(index);
  }
  hasEventsFunctionNamed(name: string): boolean {
    return this.all.has(name);
  }
  getEventsFunction(name: string): EventsFunction {
    return this.all.get(name);
  }
  getRootFolder(): FunctionFolderOrFunction {
    return this.all.rootFolder;
  }

  insertNewEventsFunction(name: string, position: number): EventsFunction {
    return this.all.insertNew(name, position);
  }
  insertNewEventsFunctionInFolder(
    name: string,
    folder: FunctionFolderOrFunction,
    position: number,
  ): EventsFunction {
    return this.all.insertNewInFolder(name, folder, position);
  }
  /** Stores a copy and returns it. */
  insertEventsFunction(eventsFunction: EventsFunction, position: number): EventsFunction {
    const copy = eventsFunction.clone();
    // The copy goes straight into the root folder, so it has no group, whatever group the argument
    // had. Callers that want one set it on the returned copy.
    this.all.rootFolder.insertItem(copy, position);
    return insertAt(this.functions, copy, position);
  }
  removeEventsFunction(name: string): void {
    this.all.remove(name);
  }

  saveAs(key: string): JsonRecord {
    return this.all.saveAs(key);
  }
  loadFrom(data: JsonRecord, key: string): void {
    this.all.loadFrom(data, key);
  }

  protected override destroyChildren(): void {
    this.all.destroy();
  }
}
