import type { Object3D } from 'three';
import type { ObjectRenderer, RuntimeObject } from '../engine';
import { registerObjectRenderer, type Surroundings } from '../pixi';
import type { ThreeGameRenderer } from './ThreeGameRenderer';

/** Where a renderer adds its mesh, and where it gets materials. */
export interface Surroundings3D extends Surroundings {
  readonly gameRenderer: ThreeGameRenderer;
  getLayerGroup(name: string): Object3D;
}

/** Registers the 3D renderer of an object type. Without 3D rendering, such objects aren't shown. */
export function registerObject3DRenderer<Type extends RuntimeObject>(
  type: string,
  maker: (object: Type, surroundings: Surroundings3D) => ObjectRenderer,
): void {
  registerObjectRenderer<Type>(type, (object, surroundings) =>
    'getLayerGroup' in surroundings ? maker(object, surroundings as Surroundings3D) : null,
  );
}
