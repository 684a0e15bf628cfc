import type { Behavior } from '../model/behaviors/Behavior';
import type { BehaviorContent } from '../model/behaviors/BehaviorContent';
import type { InitialInstance } from '../model/instances/InitialInstance';
import type { Renaming } from './renameInEvents';

/**
 * Renames something that behaviors have chosen by its name. The type of a property tells what it names, or the extra info
 * of a text: `layer`, `objects` or `objectAnimationName`. Instance overrides are updated too.
 */
export function renameInBehaviors(
  behaviors: readonly BehaviorContent[],
  instances: readonly InitialInstance[],
  kind: string,
  renaming: Renaming,
): void {
  // An empty choice doesn't mean an animation that had no name.
  if (!renaming.oldName) return;
  for (const behavior of behaviors) renameInBehavior(behavior, kind, renaming, () => true);
  for (const overriding of instances.flatMap<Behavior>(({ overridings }) => overridings))
    renameInBehavior(overriding, kind, renaming, (name) => overriding.hasPropertyValue(name));
}

function renameInBehavior(
  behavior: BehaviorContent,
  kind: string,
  { oldName, newName }: Renaming,
  isSet: (property: string) => boolean,
): void {
  const rename = (name: string) => (name === oldName ? newName : name);
  for (const { name, type, extraInfo, value } of behavior.getProperties().items.values()) {
    const named = type.toLowerCase() === 'string' ? extraInfo.items[0] : type;
    if (named?.toLowerCase() !== kind) continue;
    const newValue = kind === 'objects' ? renameInList(value, rename) : rename(value);
    if (newValue !== value && isSet(name)) behavior.updateProperty(name, newValue);
  }
}

/** The names are separated by commas, with or without spaces. */
const renameInList = (names: string, rename: (name: string) => string): string =>
  names
    .split(',')
    .map((name) => name.replace(name.trim(), rename))
    .join(',');
