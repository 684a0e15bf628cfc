import type { ObjectMetadata } from '@core/library';
import type { ObjectsEditorService } from '../JsExtension';

/* What the declarations of objects have in common. */

type Capability =
  'Resizable' | 'Scalable' | 'Flippable' | 'Animatable' | 'Opacity' | 'Effect' | 'TextContainer';

export function addCapabilities(object: ObjectMetadata, ...capabilities: Capability[]): void {
  for (const name of capabilities) object.addDefaultBehavior(`${name}Capability::${name}Behavior`);
}

/** In the order in which a game loads them: a class before those that extend it. */
export function addScripts(
  type: { addIncludeFile(path: string): unknown },
  folder: string,
  ...names: string[]
): void {
  for (const name of names) type.addIncludeFile(`Extensions/${folder}/${name}`);
}

export function registerDefaultEditor(
  service: ObjectsEditorService,
  objectType: string,
  helpPagePath: string,
): void {
  service.registerEditorConfiguration(
    objectType,
    service.getDefaultObjectJsImplementationPropertiesEditor({ helpPagePath }),
  );
}
