import type { EventsScope } from '@editor/project/scope/EventsScope';
import type { CatalogueEntry, OwnerSummary } from './CatalogueEntry';

/** The extension being edited, and which of its behaviors or objects. */
export interface AuthoringScope {
  extensionName: string;
  customBehaviorName: string | null;
  customObjectName: string | null;
}

interface InstructionVisibility {
  extensionName: string;
  isPrivate: boolean;
  behaviorMetadata?: OwnerSummary | null;
  objectMetadata?: OwnerSummary | null;
}

/** Private things are visible in their extension; private functions of a behavior or object only in that one. */
export function isInstructionVisibleFromScope(
  { extensionName, isPrivate, behaviorMetadata, objectMetadata }: InstructionVisibility,
  authoring: AuthoringScope | null,
): boolean {
  if (!isPrivate && !behaviorMetadata?.isPrivate && !objectMetadata?.isPrivate) return true;
  if (!authoring) return false;
  const { getBehaviorFullType, getObjectFullType } = vn.PlatformExtension;
  const { customBehaviorName, customObjectName } = authoring;
  const isOfAuthoredEntity =
    (customBehaviorName &&
      behaviorMetadata?.name === getBehaviorFullType(authoring.extensionName, customBehaviorName)) ||
    (customObjectName &&
      objectMetadata?.name === getObjectFullType(authoring.extensionName, customObjectName));
  if (isOfAuthoredEntity) return true;
  return authoring.extensionName === extensionName && !(isPrivate && (behaviorMetadata || objectMetadata));
}

/** Keeps the conditions, actions or expressions that can be used in the events of a scope. */
export function filterInstructionsForScope<Entry extends CatalogueEntry>(
  entries: readonly Entry[],
  scope: EventsScope,
): Entry[] {
  const { eventsFunctionsExtension, eventsFunction, eventsBasedBehavior, eventsBasedObject } = scope;
  const authoring = eventsFunctionsExtension
    ? {
        extensionName: eventsFunctionsExtension.getName(),
        customBehaviorName: eventsBasedBehavior?.getName() ?? null,
        customObjectName: eventsBasedObject?.getName() ?? null,
      }
    : null;
  const isRelevant = ({ metadata }: Entry) =>
    ((scope.layout || scope.externalEvents) && metadata.isRelevantForLayoutEvents()) ||
    (eventsFunction && metadata.isRelevantForFunctionEvents()) ||
    (eventsFunction?.isAsync() && metadata.isRelevantForAsynchronousFunctionEvents()) ||
    (eventsBasedObject && metadata.isRelevantForCustomObjectEvents());
  const isVisible = ({ metadata, scope: { extension, behaviorMetadata, objectMetadata } }: Entry) =>
    isInstructionVisibleFromScope(
      { extensionName: extension.name, isPrivate: metadata.isPrivate(), behaviorMetadata, objectMetadata },
      authoring,
    );
  return entries.filter((entry) => isRelevant(entry) && isVisible(entry));
}
