/** Functions made of events that the game calls by itself, by their names. The last ones are older names. */
export const lifecycleFunctions = {
  extension: [
    'onFirstSceneLoaded',
    'onSceneLoaded',
    'onScenePreEvents',
    'onScenePostEvents',
    'onScenePaused',
    'onSceneResumed',
    'onSceneUnloading',
  ],
  behavior: [
    'onCreated',
    'onActivate',
    'onDeActivate',
    'onDestroy',
    'doStepPreEvents',
    'doStepPostEvents',
    'onOwnerRemovedFromScene',
  ],
  object: ['onCreated', 'doStepPostEvents', 'onDestroy', 'onHotReloading', 'onOwnerRemovedFromScene'],
} as const;
export type FunctionOwner = keyof typeof lifecycleFunctions;

export const isLifecycleFunction = (owner: FunctionOwner, name: string): boolean =>
  (lifecycleFunctions[owner] as readonly string[]).includes(name);
