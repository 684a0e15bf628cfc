/*
 * Sets up the generic folder tree for functions, with their item key and with `/` between the
 * folders of a group, as in `Sounds/Horns`, and offers its lookup and move under function names.
 */
import { GroupingFolderOrItem } from '../GroupingFolderOrItem';
import type { EventsFunction } from './EventsFunction';

/** A folder of functions, or one function. */
export class FunctionFolderOrFunction extends GroupingFolderOrItem<EventsFunction> {
  protected get itemKey(): string {
    return 'functionName';
  }
  protected get separator(): string {
    return '/';
  }

  getFunction(): EventsFunction {
    return this.getItem();
  }
  getFunctionNamed(name: string): this {
    return this.getItemNamed(name);
  }
  moveFunctionFolderOrFunctionToAnotherFolder(node: this, folder: this, position: number): void {
    this.moveFolderOrItemToAnotherFolder(node, folder, position);
  }
}
