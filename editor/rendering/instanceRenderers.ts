/** Creates the renderers of instances. This brings in PixiJS and three: import it only from code that is loaded later. */
import type { CustomObjectConfiguration, InitialInstance, ObjectConfiguration, Project } from '@core/library';
import * as pixi from 'pixi.js';
import * as three from 'three';
import { CanvasResourcesLoader } from './CanvasResourcesLoader';
import { CANVAS, CANVAS3D } from './drawingLibraries';
import type { GetPropertyOverridings, InstanceRenderer } from './InstanceRenderer';
import { makeRenderedIconInstance } from './internal/builtIn/makeRenderedIconInstance';
import { RenderedPanelSpriteInstance } from './internal/builtIn/RenderedPanelSpriteInstance';
import { RenderedParticleEmitterInstance } from './internal/builtIn/RenderedParticleEmitterInstance';
import { RenderedSpriteInstance } from './internal/builtIn/RenderedSpriteInstance';
import { RenderedTextInstance } from './internal/builtIn/RenderedTextInstance';
import { RenderedTiledSpriteInstance } from './internal/builtIn/RenderedTiledSpriteInstance';
import { RenderedUnknownInstance } from './internal/builtIn/RenderedUnknownInstance';
import type { ChildRenderers } from './internal/custom/CustomObjectRenderer';
import { RenderedAnimatable3DCustomObjectInstance } from './internal/custom/RenderedAnimatable3DCustomObjectInstance';
import { RenderedCustomObjectInstance } from './internal/custom/RenderedCustomObjectInstance';
import { RenderedLegacyCustomObjectInstance } from './internal/custom/RenderedLegacyCustomObjectInstance';
import { type BuiltInType, isBuiltInType, objectIcons } from './internal/thumbnails';
import { ObjectsRenderingService } from './ObjectsRenderingService';
import type { RendererArguments } from './RenderedInstance';

Object.assign(CANVAS, pixi);
Object.assign(CANVAS3D, three);

const builtInRenderers: Record<BuiltInType, new (...args: RendererArguments<never>) => InstanceRenderer> = {
  Sprite: RenderedSpriteInstance,
  'TiledSpriteObject::TiledSprite': RenderedTiledSpriteInstance,
  'PanelSpriteObject::PanelSprite': RenderedPanelSpriteInstance,
  'TextObject::Text': RenderedTextInstance,
  'PrimitiveDrawing::Drawer': makeRenderedIconInstance(objectIcons.shapePainter),
  'TextEntryObject::TextEntry': makeRenderedIconInstance(objectIcons.textEntry),
  'ParticleSystem::ParticleEmitter': RenderedParticleEmitterInstance,
};

/** For an instance whose object doesn't exist. */
export const createNewUnknownInstanceRenderer = (
  project: Project,
  instance: InitialInstance,
  canvasContainer: pixi.Container,
): InstanceRenderer =>
  new RenderedUnknownInstance(project, instance, null, canvasContainer, CanvasResourcesLoader);

/** Renderers come and go while the user scrolls: one warning for each type is enough. */
const reportedTypes = new Set<string>();

/** Where a renderer is inside an instance of the scene. */
interface Nesting {
  /** The custom objects whose children are being created, to stop at one that contains itself. */
  ancestors: readonly ObjectConfiguration[];
  /** How often it is updated whenever that instance is: a parent that lays out its children updates them repeatedly. */
  updates: number;
  /** The updates of all renderers inside that instance. */
  total: { updates: number };
}
/** Objects that hold several of another, or lay it out, over some levels, would need millions: they aren't unfolded. */
const mostNestedUpdates = 30_000;
/** The same for all instances together: a small file can hold hundreds of such objects. */
const mostNestedRenderers = 100_000;
let nestedRenderers = 0;

/**
 * Returns a renderer whose display objects are already in the container and the group. The caller owns it.
 * `canvas3DGroup` is null on a canvas without 3D rendering.
 */
export function createNewInstanceRenderer(
  project: Project,
  instance: InitialInstance,
  configuration: ObjectConfiguration,
  canvasContainer: pixi.Container,
  canvas3DGroup: three.Object3D | null,
  getPropertyOverridings: GetPropertyOverridings | null = null,
  { ancestors, updates, total }: Nesting = { ancestors: [], updates: 1, total: { updates: 0 } },
): InstanceRenderer {
  const type = configuration.getType();
  const loader = CanvasResourcesLoader;

  const Renderer3D = canvas3DGroup && ObjectsRenderingService.renderers3D.get(type);
  if (Renderer3D)
    return new Renderer3D(project, instance, configuration, canvasContainer, canvas3DGroup, loader);

  const Renderer = isBuiltInType(type) ? builtInRenderers[type] : ObjectsRenderingService.renderers.get(type);
  if (Renderer)
    return new Renderer(
      project,
      instance,
      configuration as never,
      canvasContainer,
      loader,
      getPropertyOverridings,
    );

  const definition = project.findEventsBasedObject(type);
  if (!definition && !reportedTypes.has(type)) {
    reportedTypes.add(type);
    console.warn(
      `Object with type ${type} has no instance renderer registered. Please use registerInstanceRenderer to register your renderer.`,
    );
  }
  const isEndless = ancestors.some((ancestor) => ancestor.getType() === type);
  const isTooMuch = total.updates > mostNestedUpdates || nestedRenderers > mostNestedRenderers;
  if (!definition || isEndless || isTooMuch)
    return createNewUnknownInstanceRenderer(project, instance, canvasContainer);

  const custom = configuration as CustomObjectConfiguration;
  const args = [project, instance, custom, canvasContainer, canvas3DGroup, loader] as const;
  if (
    definition.isRenderedIn3D() &&
    definition.isAnimatable() &&
    definition.getObjects().getObjectsCount() === 0
  )
    return new RenderedAnimatable3DCustomObjectInstance(...args);

  const isLegacy = definition.isUsingLegacyInstancesRenderer();
  const updatesOfChild = updates * (isLegacy ? 3 : definition.isInnerAreaFollowingParentSize() ? 2 : 1);
  const nesting = { ancestors: [...ancestors, configuration], updates: updatesOfChild, total };
  const children: ChildRenderers = {
    create(child, childConfiguration, container, group, overridings) {
      total.updates += updatesOfChild;
      const renderer = childConfiguration
        ? createNewInstanceRenderer(
            project,
            child,
            childConfiguration,
            container,
            group,
            overridings,
            nesting,
          )
        : createNewUnknownInstanceRenderer(project, child, container);
      nestedRenderers++;
      return renderer;
    },
    onRemoved() {
      nestedRenderers--;
      total.updates -= updatesOfChild;
    },
  };
  return isLegacy
    ? new RenderedLegacyCustomObjectInstance(children, ...args)
    : new RenderedCustomObjectInstance(children, ...args, getPropertyOverridings);
}
