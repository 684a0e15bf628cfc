import type { RuntimeScene } from './RuntimeScene';

/** State that an extension keeps for each scene: made on first use, and dropped with the scene. */
export function perScene<State>(make: (scene: RuntimeScene) => State): (scene: RuntimeScene) => State {
  const states = new WeakMap<RuntimeScene, State>();
  return (scene) => {
    if (!states.has(scene)) states.set(scene, make(scene));
    return states.get(scene)!;
  };
}
