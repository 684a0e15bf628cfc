import { perScene, type RuntimeObject, registerExtensionCallbacks } from '@runtime/engine';
import { getObjectView, makeShaderFilter } from '@runtime/pixi';
import type { Container } from 'pixi.js';

/** Changes a view, and returns what undoes that. */
type LookChange = (view: Container) => () => void;

const getState = perScene(() => ({
  changes: [] as [RuntimeObject, LookChange][],
  undo: [] as (() => void)[],
}));

/** Draws the object differently until the next step. Neither the object nor its renderer ever sees the change. */
export function changeLook(object: RuntimeObject, change: LookChange): void {
  getState(object.getScene()).changes.push([object, change]);
}

registerExtensionCallbacks('Juice', {
  onScenePostEvents(scene) {
    getState(scene).changes.length = 0;
  },
  onBeforeDraw(scene) {
    const { changes, undo } = getState(scene);
    for (const [object, change] of changes) {
      const view = getObjectView(object);
      if (view) undo.unshift(change(view));
    }
  },
  onAfterDraw(scene) {
    for (const undo of getState(scene).undo.splice(0)) undo();
  },
});

export const makeFillFilter = () =>
  makeShaderFilter(
    { fill: [1, 1, 1], amount: 1 },
    'vec3 shade(vec3 color, float alpha) { return mix(color, fill, amount); }',
  );
