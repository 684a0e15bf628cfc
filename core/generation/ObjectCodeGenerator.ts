import { BoundObject } from '../binding/BoundObject';
import type { MapStringString, SetString } from '../binding/collections';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../project/Project';
import { customObject3DScripts } from '../tables/runtimeScripts';
import { generateClass, propertyReaders } from './generateClass';

/** Turns custom objects into scripts. */
export class ObjectCodeGenerator extends BoundObject {
  constructor(private readonly project: Project) {
    super();
  }

  /** Generates the code, and adds the runtime scripts that the object needs to the set. */
  generateRuntimeObjectCompleteCode(
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    codeNamespace: string,
    methodNames: MapStringString,
    includeFiles: SetString,
    _isForRuntime: boolean,
  ): string {
    const is3D = object.renderedIn3D;
    // Declarations name scripts without their file extension.
    if (is3D) for (const path of customObject3DScripts) includeFiles.items.add(path.replace(/\.js$/, ''));
    return generateClass(
      {
        place: { project: this.project, extension, object },
        kind: 'object',
        entity: object,
        codeNamespace,
        methodNames,
        baseClass: `vnrt.CustomRuntimeObject${is3D ? '3D' : ''}`,
        readers: propertyReaders('Property', object.properties),
        register: 'registerObject',
      },
      includeFiles,
    );
  }
}
