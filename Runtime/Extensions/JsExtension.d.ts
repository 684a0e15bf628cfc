/*
 * The interface of an extension module. It is in a folder of its own, beside its scripts for the game:
 * `ExampleJsExtension` shows everything that one can declare. Scripts import what they need of the runtime from
 * `@runtime/engine` and `@runtime/pixi`, and are named in declarations by their path, without its file extension.
 */
import type { CoreLibrary } from '@core/initialize';
import type { PlatformExtension } from '@core/library';
import type { ObjectsEditorService as editorService } from '@editor/objects/editors/ObjectsEditorService';
import type { ObjectsRenderingService as renderingService } from '@editor/rendering/ObjectsRenderingService';

export interface JsExtension {
  /**
   * Declares the extension. Texts that users read go through `translate`. The extension belongs to the caller: keep
   * nothing of it.
   */
  createExtension(translate: Translate, vn: CoreLibrary): PlatformExtension;
  /** One string for each check: empty when it passed, or what went wrong. */
  runExtensionSanityTests(vn: CoreLibrary, extension: PlatformExtension): string[];
  /** For objects: their editors, their renderers in the scene editor, and the caches to clear when files change. */
  registerEditorConfigurations?(service: ObjectsEditorService): void;
  registerInstanceRenderers?(service: ObjectsRenderingService): void;
  registerClearCache?(service: ObjectsRenderingService): void;
}

export type Translate = (text: string) => string;

export type ObjectsEditorService = typeof editorService;

/**
 * Renderers are registered at start-up, before PixiJS and three are loaded. A module may import both, or take them from
 * the service, but uses them only inside constructors and methods.
 */
export type ObjectsRenderingService = typeof renderingService;
