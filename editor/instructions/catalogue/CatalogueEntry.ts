import type {
  ExpressionMetadata,
  InstructionMetadata,
  ParameterMetadata,
  PlatformExtension,
  Project,
} from '@core/library';
import { extensionCategoryLabel } from '@editor/extensions/extensionCategories';
import { isDeprecatedSinceProjectCreation } from '@editor/project/isDeprecatedSinceProjectCreation';
import { mapVector } from '@editor/project/mapFor';
import { i18n, t } from '@foundation/i18n';

export interface OwnerSummary {
  /** The object or behavior type. */
  name: string;
  isPrivate: boolean;
}

export interface EntryScope {
  extension: { name: string };
  objectMetadata?: OwnerSummary;
  behaviorMetadata?: OwnerSummary;
}

/** A condition, action or expression as lists show it. Stale once its extension is reloaded. */
export interface CatalogueEntry {
  type: string;
  metadata: InstructionMetadata | ExpressionMetadata;
  iconFilename: string;
  displayedName: string;
  description: string;
  /** The groups that lead to it, joined by `groupSeparator`. May be empty. */
  fullGroupName: string;
  scope: EntryScope;
}

export interface EnumeratedInstruction extends CatalogueEntry {
  metadata: InstructionMetadata;
}

export interface EnumeratedExpression extends CatalogueEntry {
  metadata: ExpressionMetadata;
  /** The parameters that are typed between the parentheses. */
  parameters: ParameterMetadata[];
}

export const groupSeparator = ' ❯ ';

/** Groups are named by extension authors too: only known texts go through the message compiler. */
const translateGroup = (group: string) => (Object.hasOwn(i18n.messages, group) ? t(group) : group);

export function getFullGroupName(prefix: string, group: string): string {
  const groupName = translateGroup(group);
  // A group named like its extension would only be one more level to open.
  if (prefix.split(groupSeparator).at(-1) === groupName) return prefix;
  return [prefix, groupName].filter(Boolean).join(groupSeparator);
}

export const getExtensionPrefix = (extension: PlatformExtension): string =>
  [extensionCategoryLabel(extension.getCategory(), i18n), extension.getFullName()]
    .filter(Boolean)
    .join(groupSeparator);

export const getAllExtensions = (): PlatformExtension[] =>
  vn.JsPlatform.get().getAllPlatformExtensions().toJSArray();

/** Leaves out the extensions that were already deprecated when the project was created. */
export const getOfferedExtensions = (project: Project): PlatformExtension[] =>
  getAllExtensions().filter((extension) => !isDeprecatedSinceProjectCreation(project, extension));

export const getEntries = <Value>(map: {
  keys(): { size(): number; at(index: number): string };
  get(key: string): Value;
}): [string, Value][] => mapVector(map.keys(), (key) => [key, map.get(key)]);

export const getFreeScope = (extension: PlatformExtension): EntryScope => ({
  extension: { name: extension.getName() },
});

const summarize = (owner: { getName(): string; isPrivate(): boolean }): OwnerSummary => ({
  name: owner.getName(),
  isPrivate: owner.isPrivate(),
});

export const getObjectScope = (extension: PlatformExtension, objectType: string): EntryScope => ({
  ...getFreeScope(extension),
  objectMetadata: summarize(extension.getObjectMetadata(objectType)),
});

export const getBehaviorScope = (extension: PlatformExtension, behaviorType: string): EntryScope => ({
  ...getFreeScope(extension),
  behaviorMetadata: summarize(extension.getBehaviorMetadata(behaviorType)),
});

export const getExtensionOfObjectType = (objectType: string): PlatformExtension =>
  vn.MetadataProvider.getExtensionAndObjectMetadata(vn.JsPlatform.get(), objectType).getExtension();

/** Types alone aren't unique: many objects and behaviors have an expression of the same name. */
export const getEntryKey = ({ type, scope }: CatalogueEntry): string =>
  `${scope.behaviorMetadata?.name ?? scope.objectMetadata?.name ?? 'free'}/${type}`;

/** The variants of a variable instruction (number, text, boolean) are listed once, under this type. */
export const getSwitchableTypeIdentifier = (type: string): string =>
  vn.VariableInstructionSwitcher.getSwitchableVariableInstructionIdentifier(type) || type;
