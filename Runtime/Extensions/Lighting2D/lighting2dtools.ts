import { evtTools, perScene, type RuntimeBehavior, type RuntimeScene } from '@runtime/engine';

/** In the coordinates of its layer. */
export interface Light {
  layer: string;
  x: number;
  y: number;
  /** 0xRRGGBB */
  color: number;
  intensity: number;
  radius: number;
  height: number;
  falloff: number;
  halo: number;
  castShadows: boolean;
}

export interface LightSource {
  getLights(): Light[];
}

/** What takes part in the lighting of a scene. */
export const getSceneLighting = perScene(() => ({
  sources: new Set<LightSource>(),
  shadowCasters: new Set<RuntimeBehavior>(),
  normalMaps: new Set<RuntimeBehavior & { properties: { suffix: string; strength: number } }>(),
  emissives: new Set<RuntimeBehavior & { properties: { strength: number } }>(),
}));

/** For extensions that have lights, but work without this one. */
const tools = { getLightSources: (scene: RuntimeScene) => getSceneLighting(scene).sources };
export type Lighting2DTools = typeof tools;
evtTools['lighting2d'] = tools;
