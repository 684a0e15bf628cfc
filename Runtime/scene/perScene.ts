import type { RuntimeScene } from './RuntimeScene';

/** Their fields are part of saved games. */
export const savedSceneStates = new Map<string, (scene: RuntimeScene) => object>();

/** State that an extension keeps for each scene: made on first use, and dropped with the scene. */
export function perScene<State extends object>(
  make: (scene: RuntimeScene) => State,
  savedAs?: string,
): (scene: RuntimeScene) => State {
  const states = new WeakMap<RuntimeScene, State>();
  const get = (scene: RuntimeScene) => {
    if (!states.has(scene)) states.set(scene, make(scene));
    return states.get(scene)!;
  };
  if (savedAs) savedSceneStates.set(savedAs, get);
  return get;
}
