/**
 * The registry of what draws each type of object, and the thumbnails of objects. It is part of the start-up and
 * imports neither PixiJS nor three: renderers are created by `instanceRenderers.ts`.
 */
import type { CoreLibrary } from '@core/initialize';
import type { CustomObjectConfiguration, ObjectConfiguration, Project } from '@core/library';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { colorStringToHexNumber, hexNumberToRgbArray } from '@foundation/colors';
import { CANVAS, CANVAS3D } from './drawingLibraries';
import type { InstanceRenderer } from './InstanceRenderer';
import { builtInThumbnails, getCustomObjectThumbnail, isBuiltInType } from './internal/thumbnails';
import { Rendered3DInstance, type Renderer3DArguments } from './Rendered3DInstance';
import { RenderedInstance, type RendererArguments } from './RenderedInstance';

export interface InstanceRendererClass<Configuration extends ObjectConfiguration = ObjectConfiguration> {
  new (...args: RendererArguments<Configuration>): InstanceRenderer;
  /** The URL of a picture that stands for the object in lists. */
  getThumbnail(
    project: Project,
    resourcesLoader: typeof ResourcesLoader,
    configuration: Configuration,
  ): string;
}

export type Instance3DRendererClass<Configuration extends ObjectConfiguration = ObjectConfiguration> = new (
  ...args: Renderer3DArguments<Configuration>
) => InstanceRenderer;

/** The renderers of extension modules, by object type. */
const renderers = new Map<string, InstanceRendererClass>();
const renderers3D = new Map<string, Instance3DRendererClass>();
const renderersCacheClearingMethods: ((project: Project) => void)[] = [];

function getThumbnail(project: Project, configuration: ObjectConfiguration): string {
  const type = configuration.getType();
  if (isBuiltInType(type)) return builtInThumbnails[type](project, configuration as never);
  const renderer = renderers.get(type);
  if (!renderer)
    return getCustomObjectThumbnail(project, configuration as CustomObjectConfiguration, getThumbnail);
  return (
    renderer.getThumbnail(project, ResourcesLoader, configuration) ||
    // The object has no image yet.
    vn.MetadataProvider.getObjectMetadata(project.getCurrentPlatform(), type).getIconFilename()
  );
}

export const ObjectsRenderingService = {
  renderers: renderers as ReadonlyMap<string, InstanceRendererClass>,
  renderers3D: renderers3D as ReadonlyMap<string, Instance3DRendererClass>,
  /** Called when a JSON file, a tile map or a tile set of the project has changed, and when the project is closed. */
  renderersCacheClearingMethods: renderersCacheClearingMethods as readonly ((project: Project) => void)[],

  /** The URL of a picture for an object of any type. */
  getThumbnail,

  registerInstanceRenderer<Configuration extends ObjectConfiguration>(
    objectType: string,
    renderer: InstanceRendererClass<Configuration>,
  ): void {
    const refusal = `Tried to register renderer for object "${objectType}", but`;
    if (!renderer.getThumbnail) console.warn(`${refusal} getThumbnail is not defined.`);
    else if (renderers.has(objectType) || isBuiltInType(objectType))
      console.warn(`${refusal} a renderer already exists.`);
    else renderers.set(objectType, renderer as InstanceRendererClass);
  },

  /** The object also needs a 2D renderer: for its thumbnail, and for canvases without 3D rendering. */
  registerInstance3DRenderer<Configuration extends ObjectConfiguration>(
    objectType: string,
    renderer: Instance3DRendererClass<Configuration>,
  ): void {
    if (renderers3D.has(objectType))
      console.warn(
        `Tried to register 3D renderer for object "${objectType}", but a renderer already exists.`,
      );
    else renderers3D.set(objectType, renderer as Instance3DRendererClass);
  },

  registerClearCache(clear: (project: Project) => void): void {
    renderersCacheClearingMethods.push(clear);
  },

  // What the renderers of extension modules are written against.
  rgbOrHexToHexNumber: colorStringToHexNumber,
  hexNumberToRGBArray: hexNumberToRgbArray,
  get vn(): CoreLibrary {
    return vn;
  },
  CANVAS,
  CANVAS3D,
  RenderedInstance,
  Rendered3DInstance,
};
