import { PropertyDescriptor } from '../../properties/PropertyDescriptor';
import type { Grouped } from '../GroupingFolderOrItem';

/** A property that users declare for a behavior or an object made of events. */
export class NamedPropertyDescriptor extends PropertyDescriptor implements Grouped {
  node?: Grouped['node'];

  setName(name: string): this {
    this.name = name;
    return this;
  }
  override setGroup(group: string): this {
    super.setGroup(group);
    this.node?.followGroup();
    return this;
  }
}
