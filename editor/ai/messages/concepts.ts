/** Links in answers that name concepts of the engine: "action:MettreX", "behavior_type:Platformer::Player". */
import type { InstructionMetadata } from '@core/library';
import { getHelpLink } from '@foundation/helpLinks';
import { type MessageDescriptor, msg } from '@foundation/i18n';

export interface ConceptMetadata {
  kind: 'Action' | 'Condition' | 'Object' | 'Behavior' | 'Extension';
  name: string;
  description: string;
  /** Empty when there is none. */
  iconSrc: string;
  helpPath: string;
  parentExtension?: ConceptMetadata | null;
}

export const conceptKindSentences: Record<ConceptMetadata['kind'], MessageDescriptor> = {
  Action: msg('This is an action.'),
  Condition: msg('This is a condition.'),
  Object: msg('This is an object.'),
  Behavior: msg('This is a behavior.'),
  Extension: msg('This is an extension.'),
};

function findExtension(name: string): ConceptMetadata | null {
  const extension = vn.JsPlatform.get().extensions.find((each) => each.getName() === name);
  if (!extension) return null;
  return {
    kind: 'Extension',
    name: extension.getFullName(),
    description: extension.getDescription(),
    iconSrc: extension.getIconUrl(),
    helpPath: extension.getHelpPath(),
  };
}

function findObject(type: string): ConceptMetadata | null {
  const { MetadataProvider, JsPlatform } = vn;
  const found = MetadataProvider.getExtensionAndObjectMetadata(JsPlatform.get(), type);
  const metadata = found.getMetadata();
  if (MetadataProvider.isBadObjectMetadata(metadata)) return null;
  return {
    kind: 'Object',
    name: metadata.getFullName(),
    description: metadata.getDescription(),
    iconSrc: metadata.getIconFilename(),
    helpPath: metadata.getHelpPath(),
    parentExtension: findExtension(found.getExtension().getName()),
  };
}

function findBehavior(type: string): ConceptMetadata | null {
  const { MetadataProvider, JsPlatform } = vn;
  const found = MetadataProvider.getExtensionAndBehaviorMetadata(JsPlatform.get(), type);
  const metadata = found.getMetadata();
  if (MetadataProvider.isBadBehaviorMetadata(metadata)) return null;
  return {
    kind: 'Behavior',
    name: metadata.getFullName(),
    description: metadata.getDescription(),
    iconSrc: metadata.getIconFilename(),
    helpPath: metadata.getHelpPath(),
    parentExtension: findExtension(found.getExtension().getName()),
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
        helpPath: metadata.getHelpPath(),
      };

const resolvers: Record<string, (name: string) => ConceptMetadata | null> = {
  action: (type) =>
    describeInstruction('Action', vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), type)),
  condition: (type) =>
    describeInstruction('Condition', vn.MetadataProvider.getConditionMetadata(vn.JsPlatform.get(), type)),
  object_type: findObject,
  behavior_type: findBehavior,
  extension: findExtension,
};

const conceptLink = /^(action|condition|object_type|behavior_type|extension):(.*)$/s;

export const isConceptHref = (href: string): boolean => conceptLink.test(href);

/** Null for other links, and for what the editor doesn't know. */
export function getConceptMetadataFromHref(href: string): ConceptMetadata | null {
  const [, kind, name] = conceptLink.exec(href) ?? [];
  const concept = kind && name !== undefined ? resolvers[kind]!(safeDecode(name)) : null;
  return concept && { ...concept, helpPath: getHelpLink(concept.helpPath) };
}

/** The Markdown renderer encodes what is unusual in a URL. */
function safeDecode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
