/*
 * Each extension of the project gets a fresh platform extension, which is filled with its general
 * information, then its behaviors, objects and free functions, and handed to the shared platform
 * only at the end. The platform is global, so what is declared here outlasts the call.
 */
import { MapStringString } from '../binding/collections';
import { MetadataDeclarationHelper } from '../eventsBased/MetadataDeclarationHelper';
import { PlatformExtension } from '../metadata/PlatformExtension';
import type { Project } from '../project/Project';
import { JsPlatform } from '../vocabulary/JsPlatform';

/** Makes the extensions of a project known to the platform, as the editor does. */
export function declareExtensions(project: Project): void {
  const helper = new MetadataDeclarationHelper();
  for (const extension of project.extensions) {
    const declared = new PlatformExtension();
    MetadataDeclarationHelper.declareExtension(declared, extension);
    // Every behavior, and every object below, gets its own empty map, so names collected for one
    // can't reach the next.
    for (const behavior of extension.behaviors.entities)
      MetadataDeclarationHelper.generateBehaviorMetadata(
        project,
        declared,
        extension,
        behavior,
        new MapStringString(),
      );
    for (const object of extension.objects.entities)
      MetadataDeclarationHelper.generateObjectMetadata(
        project,
        declared,
        extension,
        object,
        new MapStringString(),
      );
    for (const eventsFunction of extension.eventsFunctions.functions)
      helper.generateFreeFunctionMetadata(project, declared, extension, eventsFunction);
    JsPlatform.get().addNewExtension(declared);
  }
}
