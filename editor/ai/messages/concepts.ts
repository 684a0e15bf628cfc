/** Links in answers that name concepts of the engine: "action:MettreX", "behavior_type:Platformer::Player". */
import type { InstructionMetadata } from '@core/library';
import type { ExtensionRegistry } from '@editor/extensions/install/ExtensionStoreContext';
import type { ExtensionContent, ExtensionShortHeader } from '@editor/services/extensionRegistry';
import { getHelpLink } from '@foundation/helpLinks';
import { type MessageDescriptor, msg } from '@foundation/i18n';

export interface ConceptMetadata {
  kind: 'Action' | 'Condition' | 'Object' | 'Behavior' | 'Extension';
  name: string;
  /** In Markdown. */
  description: string;
  /** Empty when there is none. */
  iconSrc: string;
  helpPath: string;
  /** False for an extension that is only in the store. */
  alreadyAvailableInProject?: boolean;
  parentExtension?: ConceptMetadata | null;
  parentBehavior?: ConceptMetadata | null;
  parentObject?: ConceptMetadata | null;
}

export const conceptKindSentences: Record<ConceptMetadata['kind'], MessageDescriptor> = {
  Action: msg('This is an action.'),
  Condition: msg('This is a condition.'),
  Object: msg('This is an object.'),
  Behavior: msg('This is a behavior.'),
  Extension: msg('This is an extension.'),
};

const findNamed = <Item extends { name: string }>(items: readonly Item[] | undefined, name: string) =>
  items?.find((item) => item.name === name);

/** The store may list an extension that isn't installed. */
const findInStore = (store: ExtensionRegistry, name: string): ExtensionShortHeader | undefined =>
  Object.hasOwn(store, name) ? store[name] : undefined;

function findExtension(name: string, store: ExtensionRegistry): ConceptMetadata | null {
  const extension = vn.JsPlatform.get().extensions.find((each) => each.getName() === name);
  if (extension)
    return {
      kind: 'Extension',
      name: extension.getFullName(),
      description: extension.getDescription(),
      iconSrc: extension.getIconUrl(),
      helpPath: getHelpLink(extension.getHelpPath()),
      alreadyAvailableInProject: true,
    };
  const header = findInStore(store, name);
  return header
    ? {
        ...describeStoreContent('Extension', header, header),
        description: header.shortDescription,
        alreadyAvailableInProject: false,
      }
    : null;
}

const describeStoreContent = (
  kind: ConceptMetadata['kind'],
  { fullName, description = '' }: { fullName: string; description?: string },
  { previewIconUrl, helpPath = '' }: ExtensionShortHeader,
): ConceptMetadata => ({
  kind,
  name: fullName,
  description,
  iconSrc: previewIconUrl,
  helpPath: getHelpLink(helpPath),
});

function findObject(type: string, store: ExtensionRegistry): ConceptMetadata | null {
  const [extensionName = '', name = ''] = type.split('::');
  const header = findInStore(store, extensionName);
  const listed = findNamed(header?.eventsBasedObjects, name);
  if (header && listed)
    return {
      ...describeStoreContent('Object', listed, header),
      parentExtension: findExtension(extensionName, store),
    };
  const { MetadataProvider, JsPlatform } = vn;
  const found = MetadataProvider.getExtensionAndObjectMetadata(JsPlatform.get(), type);
  const metadata = found.getMetadata();
  if (MetadataProvider.isBadObjectMetadata(metadata)) return null;
  return {
    kind: 'Object',
    name: metadata.getFullName(),
    description: metadata.getDescription(),
    iconSrc: metadata.getIconFilename(),
    helpPath: getHelpLink(metadata.getHelpPath()),
    parentExtension: findExtension(found.getExtension().getName(), store),
  };
}

function findBehavior(type: string, store: ExtensionRegistry): ConceptMetadata | null {
  const [extensionName = '', name = ''] = type.split('::');
  const header = findInStore(store, extensionName);
  const listed = findNamed(header?.eventsBasedBehaviors, name);
  if (header && listed)
    return {
      ...describeStoreContent('Behavior', listed, header),
      parentExtension: findExtension(extensionName, store),
    };
  const { MetadataProvider, JsPlatform } = vn;
  const found = MetadataProvider.getExtensionAndBehaviorMetadata(JsPlatform.get(), type);
  const metadata = found.getMetadata();
  if (MetadataProvider.isBadBehaviorMetadata(metadata)) return null;
  return {
    kind: 'Behavior',
    name: metadata.getFullName(),
    description: metadata.getDescription(),
    iconSrc: metadata.getIconFilename(),
    helpPath: getHelpLink(metadata.getHelpPath()),
    parentExtension: findExtension(found.getExtension().getName(), store),
  };
}

/** "Extension::Function", or with the name of the behavior or object that has the function in between. */
function findStoreInstruction(
  kind: 'Action' | 'Condition',
  type: string,
  store: ExtensionRegistry,
): ConceptMetadata | null {
  const [extensionName = '', second = '', third = ''] = type.split('::');
  const header = findInStore(store, extensionName);
  if (!header) return null;
  const object = findNamed<ExtensionContent>(header.eventsBasedObjects, second);
  const behavior = object ? undefined : findNamed<ExtensionContent>(header.eventsBasedBehaviors, second);
  const owner = object ?? behavior;
  const listed = owner ? findNamed(owner.eventsFunctions, third) : findNamed(header.eventsFunctions, second);
  if (!listed) return null;
  const ownerType = `${extensionName}::${second}`;
  return {
    ...describeStoreContent(kind, listed, header),
    parentObject: object && findObject(ownerType, store),
    parentBehavior: behavior && findBehavior(ownerType, store),
    parentExtension: findExtension(extensionName, store),
  };
}

const describeInstruction = (
  kind: 'Action' | 'Condition',
  metadata: InstructionMetadata,
): ConceptMetadata | null =>
  vn.MetadataProvider.isBadInstructionMetadata(metadata)
    ? null
    : {
        kind,
        name: metadata.getFullName(),
        description: metadata.getDescription(),
        iconSrc: metadata.getSmallIconFilename(),
        helpPath: getHelpLink(metadata.getHelpPath()),
      };

const resolvers: Record<string, (name: string, store: ExtensionRegistry) => ConceptMetadata | null> = {
  action: (type, store) =>
    findStoreInstruction('Action', type, store) ??
    describeInstruction('Action', vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), type)),
  condition: (type, store) =>
    findStoreInstruction('Condition', type, store) ??
    describeInstruction('Condition', vn.MetadataProvider.getConditionMetadata(vn.JsPlatform.get(), type)),
  object_type: findObject,
  behavior_type: findBehavior,
  extension: findExtension,
};

const conceptLink = /^(action|condition|object_type|behavior_type|extension):(.*)$/s;

export const isConceptHref = (href: string): boolean => conceptLink.test(href);

/** Null for other links, and for what neither the editor nor the store knows. */
export function getConceptMetadataFromHref(href: string, store: ExtensionRegistry): ConceptMetadata | null {
  const [, kind, name] = conceptLink.exec(href) ?? [];
  return kind && name !== undefined ? resolvers[kind]!(safeDecode(name), store) : null;
}

/** The Markdown renderer encodes what is unusual in a URL. */
function safeDecode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
