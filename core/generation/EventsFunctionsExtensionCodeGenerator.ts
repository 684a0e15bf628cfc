import { BoundObject } from '../binding/BoundObject';
import type { SetString } from '../binding/collections';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { Project } from '../project/Project';
import { hashText } from '../serialization/hashText';
import { isLifecycleFunction } from '../tables/lifecycleFunctions';
import { generateFunction } from './generateFunction';
import { textCode } from './javaScript';
import { ScriptFile } from './ScriptFile';

/** Turns the free functions of extensions into scripts. */
export class EventsFunctionsExtensionCodeGenerator extends BoundObject {
  constructor(private readonly project: Project) {
    super();
  }

  /** Generates the code, and adds the runtime scripts that the function needs to the set. */
  generateFreeEventsFunctionCompleteCode(
    extension: EventsFunctionsExtension,
    eventsFunction: EventsFunction,
    codeNamespace: string,
    includeFiles: SetString,
    _isForRuntime: boolean,
  ): string {
    // The scene remembers what was triggered once in all functions that it calls, beside its own events.
    const file = new ScriptFile((hashText(codeNamespace) + 1) * 1000);
    const target = `${codeNamespace}.func`;
    const place = { project: this.project, extension, eventsFunction };
    const parts = [`${codeNamespace} ??= {};`, generateFunction(place, file, target).code];
    const { name } = eventsFunction;
    if (isLifecycleFunction('extension', name))
      parts.push(`vnrt.registerExtensionCallbacks(${textCode(extension.name)}, { ${name}: ${target} });`);
    for (const path of file.includeFiles) includeFiles.items.add(path);
    return file.wrap(parts.join('\n'));
  }
}
