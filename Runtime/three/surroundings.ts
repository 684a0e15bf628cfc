import type { Object3D } from 'three';
import type { ObjectRenderer, RuntimeObject } from '../engine';
import { registerObjectRenderer, type Surroundings } from '../pixi';
import type { ThreeGameRenderer } from './ThreeGameRenderer';

/** Where a renderer puts a picture in three dimensions, and where it finds materials. */
export interface Surroundings3D extends Surroundings {
  readonly gameRenderer: ThreeGameRenderer;
  getLayerGroup(name: string): Object3D;
}

/** Says what shows the objects of a type. Where only two dimensions are drawn, nothing does. */
export function registerObject3DRenderer<Type extends RuntimeObject>(
  type: string,
  maker: (object: Type, surroundings: Surroundings3D) => ObjectRenderer,
): void {
  registerObjectRenderer<Type>(type, (object, surroundings) =>
    'getLayerGroup' in surroundings ? maker(object, surroundings as Surroundings3D) : null,
  );
}
