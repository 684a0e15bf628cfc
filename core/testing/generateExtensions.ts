/*
 * Turns the events-based extensions of a project into metadata for the platform and JavaScript
 * files on disk. Each extension gets a fresh `PlatformExtension`, to which its behaviors, objects
 * and free functions add their metadata. Their code then goes through the local `write`, which
 * links metadata and file by the same path. The filled declaration is registered at the end of
 * each round.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { MapStringString, SetString } from '../binding/collections';
import { MetadataDeclarationHelper } from '../eventsBased/MetadataDeclarationHelper';
import { BehaviorCodeGenerator } from '../generation/BehaviorCodeGenerator';
import { EventsFunctionsExtensionCodeGenerator } from '../generation/EventsFunctionsExtensionCodeGenerator';
import { ObjectCodeGenerator } from '../generation/ObjectCodeGenerator';
import { PlatformExtension } from '../metadata/PlatformExtension';
import type { Project } from '../project/Project';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { declareExtensions } from './declareExtensions';

type Declared = { addIncludeFile(path: string): unknown };
const helper = MetadataDeclarationHelper;

/** Declares the extensions of a project and writes their scripts into a folder, as the editor does. */
export function generateExtensions(project: Project, folder: string): void {
  // Must come before any `writeFileSync`, which doesn't create folders. An existing folder is
  // accepted.
  mkdirSync(folder, { recursive: true });
  declareExtensions(project);
  for (const extension of project.extensions) {
    const declared = new PlatformExtension();
    helper.declareExtension(declared, extension);
    const prefix = helper.getExtensionCodeNamespacePrefix(extension);
    // Each run of other characters becomes one hyphen, so `a.b::C` gives `a-b-C.js`. Metadata and
    // written files both take their paths from here, which keeps them equal.
    const fileOf = (codeName: string) => `${folder}/${codeName.replace(/\W+/g, '-')}.js`;
    const { functions } = extension.eventsFunctions;
    // Only paths are needed here: the files themselves are written in the last loop below.
    declared.addIncludeFiles(functions.map((one) => fileOf(helper.getFreeFunctionCodeName(extension, one))));
    const write = (
      metadata: Declared,
      codeName: string,
      generate: (includeFiles: SetString) => string,
    ): void => {
      // A new set for each call keeps the includes of one behavior, object or function out of the
      // next one's metadata.
      const includeFiles = new SetString();
      // Has to run before the loop below, because the generator fills `includeFiles` while it
      // works. The item's own file is then listed ahead of those.
      const code = generate(includeFiles);
      for (const file of [fileOf(codeName), ...includeFiles.items]) metadata.addIncludeFile(file);
      writeFileSync(fileOf(codeName), code);
    };

    for (const behavior of extension.behaviors.entities) {
      // Starts empty and is shared by two calls: the metadata comes first, so that the code
      // generator gets the names it has put in.
      const names = new MapStringString();
      const metadata = helper.generateBehaviorMetadata(project, declared, extension, behavior, names);
      const namespace = helper.getBehaviorFunctionCodeNamespace(behavior, prefix);
      write(metadata, namespace, (files) =>
        new BehaviorCodeGenerator(project).generateRuntimeBehaviorCompleteCode(
          extension,
          behavior,
          namespace,
          names,
          files,
          true,
        ),
      );
    }
    for (const object of extension.objects.entities) {
      const names = new MapStringString();
      const metadata = helper.generateObjectMetadata(project, declared, extension, object, names);
      const namespace = helper.getObjectFunctionCodeNamespace(object, prefix);
      write(metadata, namespace, (files) =>
        new ObjectCodeGenerator(project).generateRuntimeObjectCompleteCode(
          extension,
          object,
          namespace,
          names,
          files,
          true,
        ),
      );
    }
    // Here the file is named after the function's code name, not its namespace. That must be the
    // same code name as in the list given to `declared` above, or the include paths would point to
    // no file.
    for (const eventsFunction of functions) {
      const metadata = new MetadataDeclarationHelper().generateFreeFunctionMetadata(
        project,
        declared,
        extension,
        eventsFunction,
      );
      const namespace = helper.getFreeFunctionCodeNamespace(eventsFunction, prefix);
      write(metadata, helper.getFreeFunctionCodeName(extension, eventsFunction), (files) =>
        new EventsFunctionsExtensionCodeGenerator(project).generateFreeEventsFunctionCompleteCode(
          extension,
          eventsFunction,
          namespace,
          files,
          true,
        ),
      );
    }
    JsPlatform.get().addNewExtension(declared);
  }
}
