import { BoundObject } from '../binding/BoundObject';

/** One of the values that a property can take. */
export class PropertyChoice extends BoundObject {
  constructor(
    readonly value: string,
    readonly label: string,
  ) {
    super();
  }

  getValue(): string {
    return this.value;
  }
  getLabel(): string {
    return this.label;
  }
}
