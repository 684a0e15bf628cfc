/*
 * Draws a dummy object in the game as a Pixi text. The factory gives each renderer a new, empty
 * `Text`, which `updateView` then fills and moves from the current state of the object.
 */
import { PixiObjectRenderer, registerObjectRenderer } from '@runtime/pixi';
import { Text } from 'pixi.js';
import type { DummyRuntimeObject } from './dummyruntimeobject';

/** Renders the text of the object. */
class DummyRuntimeObjectRenderer extends PixiObjectRenderer<DummyRuntimeObject, Text> {
  protected updateView(): void {
    this.view.text = this.object.getText();
    this.view.position.set(this.object.x, this.object.y);
    this.view.angle = this.object.angle;
  }
}

registerObjectRenderer<DummyRuntimeObject>(
  'MyDummyExtension::DummyObject',
  (object, surroundings) => new DummyRuntimeObjectRenderer(object, surroundings, new Text()),
);
