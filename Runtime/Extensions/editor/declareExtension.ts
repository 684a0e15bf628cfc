/*
 * Builds the metadata of an extension from one record, and gives its objects what many of them
 * declare alike. makeExtension creates the extension and returns it for further declarations. The
 * other functions each add one thing to metadata or to a service that the caller passes in, and
 * return nothing.
 */
import type { CoreLibrary } from '@core/initialize';
import type { ObjectMetadata, PlatformExtension } from '@core/library';
import type { ObjectsEditorService, Translate } from '../JsExtension';

/* What the declarations of built-in extensions have in common. */

export interface ExtensionInformation {
  readonly name: string;
  readonly fullName: string;
  readonly description: string;
  readonly shortDescription: string;
  readonly licence?: string;
  readonly category: string;
  readonly dimension?: string;
  readonly helpPath: string;
  readonly group?: { readonly name: string; readonly icon: string };
}

export function makeExtension(
  vn: CoreLibrary,
  translate: Translate,
  information: ExtensionInformation,
): PlatformExtension {
  // The default licence stands in only when the field is left out; an empty text would be kept.
  const {
    name,
    fullName,
    description,
    licence = 'Open source (MIT License)',
    dimension,
    group,
  } = information;
  const extension = new vn.PlatformExtension();
  // The name goes in untranslated, as it identifies the extension in every language, while the
  // full name and the description are translated for display.
  extension
    .setExtensionInformation(name, translate(fullName), translate(description), 'The Kelvaro team', licence)
    .setShortDescription(information.shortDescription)
    .setCategory(information.category)
    .setExtensionHelpPath(information.helpPath);
  if (dimension) extension.setDimension(dimension);
  if (group) extension.addInstructionOrExpressionGroupMetadata(translate(group.name)).setIcon(group.icon);
  return extension;
}

type Capability =
  'Resizable' | 'Scalable' | 'Flippable' | 'Animatable' | 'Opacity' | 'Effect' | 'TextContainer';

export function addCapabilities(object: ObjectMetadata, ...capabilities: Capability[]): void {
  // The type and its capability share one word: "Opacity" adds
  // "OpacityCapability::OpacityBehavior".
  for (const name of capabilities) object.addDefaultBehavior(`${name}Capability::${name}Behavior`);
}

/** In the order in which a game loads them: a class before those that extend it. */
export function addScripts(
  type: { addIncludeFile(path: string): unknown },
  folder: string,
  ...names: string[]
): void {
  // Names come without a folder: "Weather2D" and "weather2d-a-core" give
  // "Extensions/Weather2D/weather2d-a-core". The order of the arguments is the order of the
  // includes.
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
