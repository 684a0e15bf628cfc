import type { ObjectMetadata } from '@core/library';
import type { ObjectsEditorService, Translate } from '../JsExtension';

/* What the declarations of objects have in common. */

type Capability =
  'Resizable' | 'Scalable' | 'Flippable' | 'Animatable' | 'Opacity' | 'Effect' | 'TextContainer';

export function addCapabilities(object: ObjectMetadata, ...capabilities: Capability[]): void {
  for (const name of capabilities) object.addDefaultBehavior(`${name}Capability::${name}Behavior`);
}

/** Shows the groups in the order of the table, and not by name. */
export function orderPropertyGroups(
  object: ObjectMetadata,
  translate: Translate,
  rows: readonly { readonly group?: string }[],
): void {
  for (const group of new Set(rows.map((row) => row.group)))
    if (group) object.addPropertyGroup(translate(group));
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
