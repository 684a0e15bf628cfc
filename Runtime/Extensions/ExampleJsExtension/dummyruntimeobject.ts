/*
 * Holds the state of a dummy object in the game, which instructions read and change through its
 * methods.
 */
import { RuntimeObject, registerObject } from '@runtime/engine';

export class DummyRuntimeObject extends RuntimeObject {
  /**
   * Runs after the base constructor, so `data` is there. Without a content or `property1`, the
   * text is empty.
   */
  private text = (this.data.content as { property1?: string } | undefined)?.property1 ?? '';
  private strength = 1;

  getText(): string {
    return this.text;
  }
  setText(text: string): void {
    this.text = text;
    // The renderer draws the text, so a change is marked. The strength isn't drawn.
    this.markChanged();
  }
  getTextLength(): number {
    return this.text.length;
  }
  getStrength(): number {
    return this.strength;
  }
  setStrength(strength: number): void {
    this.strength = strength;
  }

  /** What the action of the object calls. */
  myMethod(number: number, text: string): void {
    console.log('Hello from the dummy object', this.getText(), number, text);
  }
}

registerObject('MyDummyExtension::DummyObject', DummyRuntimeObject);
