/*
 * What an extension module looks like. It lies in a folder of its own, beside its scripts for the game:
 * `ExampleJsExtension` shows everything that one can declare. Scripts import what they need of the runtime from
 * `@runtime/engine` and `@runtime/pixi`, and are named in declarations by their path, without its ending.
 */
import type { CoreLibrary } from '@core/initialize';
import type { InitialInstance, ObjectConfiguration, PlatformExtension, Project } from '@core/library';
import type * as pixi from 'pixi.js';

export interface JsExtension {
  /**
   * Declares the extension. Texts that people read go through `translate`. The extension belongs to the caller:
   * keep nothing of it.
   */
  createExtension(translate: Translate, vn: CoreLibrary): PlatformExtension;
  /** One text for each check: empty when it passed, or what went wrong. */
  runExtensionSanityTests(vn: CoreLibrary, extension: PlatformExtension): string[];
  /** For objects: what edits them, what shows them in the scene editor, and what to forget when files change. */
  registerEditorConfigurations?(service: ObjectsEditorService): void;
  registerInstanceRenderers?(service: ObjectsRenderingService): void;
  registerClearCache?(service: ObjectsRenderingService): void;
}

export type Translate = (text: string) => string;

export interface ObjectsEditorService {
  registerEditorConfiguration(objectType: string, configuration: unknown): void;
  /** An editor that lists the properties of the object. */
  getDefaultObjectJsImplementationPropertiesEditor(options: { helpPagePath: string }): unknown;
}

export interface ObjectsRenderingService {
  registerInstanceRenderer(objectType: string, renderer: InstanceRendererClass): void;
  registerInstance3DRenderer(objectType: string, renderer: InstanceRendererClass): void;
  registerClearCache(clear: (project: Project) => void): void;
  registerModule(name: string, module: unknown): void;
  /** A file beside the module, without its ending. */
  requireModule(folder: string, file: string): unknown;
  readonly vn: CoreLibrary;
  /** The library that draws in two dimensions. */
  readonly CANVAS: typeof pixi;
  readonly RenderedInstance: typeof RenderedInstance;
}

/** Shows an instance in the scene editor. */
export declare class RenderedInstance {
  constructor(
    project: Project,
    instance: InitialInstance,
    objectConfiguration: ObjectConfiguration,
    canvasContainer: pixi.Container,
    canvasResourcesLoader: unknown,
    getPropertyOverridings?: (() => Map<string, string>) | null,
  );
  protected readonly _instance: InitialInstance;
  protected readonly _associatedObjectConfiguration: ObjectConfiguration;
  protected readonly _canvasContainer: pixi.Container;
  /** Made by the renderer, and taken off the canvas when the instance is removed. */
  protected _canvasObject: pixi.Container | null;
  static toRad(degrees: number): number;
  update(): void;
  onRemovedFromScene(): void;
  getDefaultWidth(): number;
  getDefaultHeight(): number;
}
export type InstanceRendererClass = typeof RenderedInstance & {
  getThumbnail(project: Project, resourcesLoader: unknown, objectConfiguration: ObjectConfiguration): string;
};
