/*
 * Builds extensions, effects and behaviors out of plain rows. `makeExtension` creates the
 * extension that the other two functions then add to, so it comes first. Texts for users go
 * through `translate` on the way, while names, paths and icons are passed on as they are. Property
 * rows end up in property tables, and the instructions of a behavior are handed to
 * `declareSections`.
 */
import type { CoreLibrary } from '../initialize';
import type { BehaviorJsImplementation, BehaviorSharedDataJsImplementation } from '../library';
import type { BehaviorMetadata } from '../metadata/BehaviorMetadata';
import type { PlatformExtension } from '../metadata/PlatformExtension';
import { declareSections } from './declareSections';
import { describeProperty, type PropertyRow, withPropertyTable } from './propertyTable';
import type { Section } from './sections';

type Translate = (text: string) => string;

export interface ExtensionRow {
  readonly name: string;
  readonly fullName: string;
  readonly description: string;
  readonly shortDescription: string;
  readonly author: string;
  readonly license: string;
  readonly category?: string;
  readonly dimension?: '2D' | '3D' | '2D/3D';
  readonly helpPath?: string;
  readonly tags?: string;
  /** The icon of the instruction group that is named like the extension. */
  readonly groupIcon?: string;
}

/**
 * The optional fields are set only when they are filled in, except the category, which becomes an
 * empty string.
 */
export function makeExtension(vn: CoreLibrary, translate: Translate, row: ExtensionRow): PlatformExtension {
  const extension = new vn.PlatformExtension();
  const fullName = translate(row.fullName);
  extension
    .setExtensionInformation(row.name, fullName, translate(row.description), row.author, row.license)
    .setShortDescription(translate(row.shortDescription))
    .setCategory(row.category ?? '');
  if (row.dimension) extension.setDimension(row.dimension);
  if (row.helpPath) extension.setExtensionHelpPath(row.helpPath);
  if (row.tags) extension.setTags(row.tags);
  // The group is registered under the translated name. A section's `group` is translated as well,
  // so it gets this icon when it has the same text as `fullName`.
  if (row.groupIcon) extension.addInstructionOrExpressionGroupMetadata(fullName).setIcon(row.groupIcon);
  return extension;
}

export interface EffectRow {
  readonly fullName: string;
  readonly description: string;
  readonly helpPath?: string;
  readonly isForLayersOnly?: boolean;
  readonly isUnique?: boolean;
  readonly properties: readonly PropertyRow[];
}

export function declareEffect(
  extension: PlatformExtension,
  translate: Translate,
  name: string,
  row: EffectRow & { readonly dimension: '2D' | '3D'; readonly includeFiles: readonly string[] },
): void {
  const effect = extension
    .addEffect(name)
    .setFullName(translate(row.fullName))
    .setDescription(translate(row.description));
  // There is no third case: an effect declared here is always limited to one of the two
  // dimensions.
  if (row.dimension === '2D') effect.markAsOnlyWorkingFor2D();
  else effect.markAsOnlyWorkingFor3D();
  if (row.isForLayersOnly) effect.markAsNotWorkingForObjects();
  if (row.isUnique) effect.markAsUnique();
  if (row.helpPath) effect.setHelpPath(row.helpPath);
  for (const file of row.includeFiles) effect.addIncludeFile(file);
  // Values are handed over as text: true becomes "true", and 0.5 becomes "0.5".
  for (const property of row.properties)
    describeProperty(effect.getProperties(), property, String(property.value), translate);
}

export interface BehaviorRow {
  readonly name: string;
  readonly fullName: string;
  /** The name that it gets on an object, if not its own. */
  readonly defaultName?: string;
  readonly description: string;
  readonly icon: string;
  readonly includeFiles: readonly string[];
  readonly objectType?: string;
  readonly properties?: readonly PropertyRow[];
  /** Replaces the one made of `properties`, when they depend on each other. */
  readonly implementation?: BehaviorJsImplementation;
  /** What all behaviors of that name share in a scene. */
  readonly sharedProperties?: readonly PropertyRow[];
  /** Replaces the one made of `sharedProperties`. */
  readonly sharedImplementation?: BehaviorSharedDataJsImplementation;
  readonly sections?: readonly Section[];
}

/**
 * A row without `properties` still gets an implementation, with an empty table. Shared data come
 * from the row's own implementation, else from `sharedProperties`, else from a plain
 * `BehaviorsSharedData`. The behavior is returned so that callers can add to it.
 */
export function declareBehavior(
  extension: PlatformExtension,
  vn: CoreLibrary,
  translate: Translate,
  { name, properties = [], sections = [], ...row }: BehaviorRow,
): BehaviorMetadata {
  const behavior = extension.addBehavior(
    name,
    translate(row.fullName),
    row.defaultName ?? name,
    translate(row.description),
    '',
    row.icon,
    name,
    row.implementation ?? withPropertyTable(new vn.BehaviorJsImplementation(), vn, properties, translate),
    row.sharedImplementation ??
      (row.sharedProperties
        ? withPropertyTable(new vn.BehaviorSharedDataJsImplementation(), vn, row.sharedProperties, translate)
        : new vn.BehaviorsSharedData()),
  );
  for (const file of row.includeFiles) behavior.addIncludeFile(file);
  if (row.objectType) behavior.setObjectType(row.objectType);
  // The object is `_PARAM0_` and the behavior `_PARAM1_`, so the first parameter of an
  // instruction's own is `_PARAM2_`. The key `object` also keeps `declareSections` from putting a
  // scene context in front, which would shift these numbers.
  declareSections(behavior, vn, translate, sections, {
    lead: {
      object: { type: 'object', label: 'Object' },
      behavior: { type: 'behavior', label: 'Behavior', extraInfo: name },
    },
  });
  return behavior;
}
