import { BoundObject } from '../binding/BoundObject';

/** How a group of instructions is shown. */
export class InstructionOrExpressionGroupMetadata extends BoundObject {
  icon = '';

  getIcon(): string {
    return this.icon;
  }
  setIcon(icon: string): this {
    this.icon = icon;
    return this;
  }
}
