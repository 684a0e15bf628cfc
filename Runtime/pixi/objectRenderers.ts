import type { ObjectRenderer, RuntimeObject } from '../engine';
import type { PixiContainerRenderer } from './PixiContainerRenderer';

/** Where a renderer adds its display object, and where it gets textures. */
export type Surroundings = Pick<
  PixiContainerRenderer,
  'getLayerContainer' | 'gameRenderer' | 'updatedInFrames'
>;
export type ObjectRendererMaker<Type extends RuntimeObject = never> = (
  object: Type,
  surroundings: Surroundings,
) => ObjectRenderer | null;

const makers = new Map<string, ObjectRendererMaker>();
/** Registers the renderer of an object type. */
export function registerObjectRenderer<Type extends RuntimeObject>(
  type: string,
  maker: ObjectRendererMaker<Type>,
): void {
  makers.set(type, maker as ObjectRendererMaker);
}

export function makeObjectRenderer(object: RuntimeObject, surroundings: Surroundings): ObjectRenderer | null {
  return makers.get(object.getRendererType())?.(object as never, surroundings) ?? null;
}
