import { BoundObject } from '../binding/BoundObject';
import type { MapStringString, SetString } from '../binding/collections';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../project/Project';
import { generateClass, propertyReaders } from './generateClass';

/** Turns custom behaviors into scripts. */
export class BehaviorCodeGenerator extends BoundObject {
  constructor(private readonly project: Project) {
    super();
  }

  /** Generates the code, and adds the runtime scripts that the behavior needs to the set. */
  generateRuntimeBehaviorCompleteCode(
    extension: EventsFunctionsExtension,
    behavior: EventsBasedBehavior,
    codeNamespace: string,
    methodNames: MapStringString,
    includeFiles: SetString,
    _isForRuntime: boolean,
  ): string {
    return generateClass(
      {
        place: { project: this.project, extension, behavior },
        kind: 'behavior',
        entity: behavior,
        codeNamespace,
        methodNames,
        baseClass: 'vnrt.EventsBasedBehavior',
        readers: [
          ...propertyReaders('Property', behavior.properties),
          ...propertyReaders('SharedProperty', behavior.sharedProperties),
        ],
        register: 'registerBehavior',
      },
      includeFiles,
    );
  }
}
