import type { ObjectRenderer, RuntimeObject } from '../engine';
import type { PixiContainerRenderer } from './PixiContainerRenderer';

/** Where a renderer puts its picture, and where it finds images. */
export type Surroundings = Pick<PixiContainerRenderer, 'getLayerContainer' | 'gameRenderer'>;
export type ObjectRendererMaker<Type extends RuntimeObject = never> = (
  object: Type,
  surroundings: Surroundings,
) => ObjectRenderer | null;

const makers = new Map<string, ObjectRendererMaker>();
/** Says what shows the objects of a type. */
export function registerObjectRenderer<Type extends RuntimeObject>(
  type: string,
  maker: ObjectRendererMaker<Type>,
): void {
  makers.set(type, maker as ObjectRendererMaker);
}

export function makeObjectRenderer(object: RuntimeObject, surroundings: Surroundings): ObjectRenderer | null {
  return makers.get(object.getRendererType())?.(object as never, surroundings) ?? null;
}
