import { BoundObject } from '../binding/BoundObject';
import type { MapStringString, SetString } from '../binding/collections';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../model/project/Project';
import { generateClass, propertyReaders } from './generateClass';

/** What custom objects in three dimensions are made with. */
const scriptsFor3D = [
  'A_RuntimeObject3D',
  'A_RuntimeObject3DRenderer',
  'CustomRuntimeObject3D',
  'CustomRuntimeObject3DRenderer',
];

/** Turns custom objects into scripts. */
export class ObjectCodeGenerator extends BoundObject {
  constructor(private readonly project: Project) {
    super();
  }

  /** Also adds the scripts of the runtime to the set without which the object can't run. */
  generateRuntimeObjectCompleteCode(
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    codeNamespace: string,
    methodNames: MapStringString,
    includeFiles: SetString,
    _isForRuntime: boolean,
  ): string {
    const is3D = object.renderedIn3D;
    if (is3D) for (const name of scriptsFor3D) includeFiles.items.add(`Extensions/3D/${name}`);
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
