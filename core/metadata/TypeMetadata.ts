import { VectorString } from '../binding/collections';
import { InstructionsOwner } from './InstructionsOwner';

/** What the declarations of object types and of behavior types have in common. */
export abstract class TypeMetadata extends InstructionsOwner {
  category = '';
  openFullEditorLabel = '';
  readonly propertyGroups = new VectorString();
  readonly defaultBehaviors: string[] = [];

  constructor(readonly namespace: string) {
    super();
  }
  protected override get scope(): string {
    return this.name ? `${this.name}::` : this.namespace;
  }
  protected override expressionName(name: string): string {
    return name;
  }

  getCategory(): string {
    return this.category;
  }
  setCategory(category: string): this {
    this.category = category;
    return this;
  }

  /** Behaviors that come with it, in their order. The types may be declared later. */
  addDefaultBehavior(type: string): this {
    this.defaultBehaviors.push(type);
    return this;
  }
  hasDefaultBehavior(type: string): boolean {
    return this.defaultBehaviors.includes(type);
  }

  /** Groups of properties, in the order in which editors show them. */
  addPropertyGroup(group: string): this {
    this.propertyGroups.push_back(group);
    return this;
  }
  getPropertyGroups(): VectorString {
    return this.propertyGroups;
  }
  /** The command that opens the object's or behavior's own editor; there is none without a label. */
  getOpenFullEditorLabel(): string {
    return this.localize(this.openFullEditorLabel);
  }
  setOpenFullEditorLabel(label: string): this {
    this.openFullEditorLabel = label;
    return this;
  }
}
