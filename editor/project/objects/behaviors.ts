import type { Project, vnObject } from '@core/library';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';

export const multiplayerObjectBehaviorType = 'Multiplayer::MultiplayerObjectBehavior';

const getBehaviorNames = (object: vnObject): string[] => object.getAllBehaviorNames().toJSArray();

export const listBehaviorTypes = (object: vnObject): string[] =>
  getBehaviorNames(object).map((name) => object.getBehavior(name).getTypeName());

export const hasMultiplayerObjectBehavior = (object: vnObject): boolean =>
  listBehaviorTypes(object).includes(multiplayerObjectBehaviorType);

/** The names of the first object's behaviors that all the others have too. */
const getCommonBehaviorNames = ([first, ...others]: readonly vnObject[]): string[] =>
  first
    ? getBehaviorNames(first).filter((name) => others.every((other) => other.hasBehaviorNamed(name)))
    : [];

/** The types of the behaviors that all objects have, by name. */
export const listBehaviorTypesCommonToObjects = (objects: readonly vnObject[]): string[] =>
  getCommonBehaviorNames(objects).map((name) => objects[0]!.getBehavior(name).getTypeName());

/** The names of the behaviors that all objects have. Those that objects have by themselves are left out. */
export const listBehaviorNamesCommonToObjects = (objects: readonly vnObject[]): string[] =>
  getCommonBehaviorNames(objects).filter((name) => !objects[0]!.getBehavior(name).isDefaultBehavior());

/**
 * Adds a behavior and those that it requires. A second one of the same type is only added when the user says so; with
 * `silentIfPresent` nobody is asked, and it isn't.
 */
export function addBehaviorToObject(
  project: Project,
  object: vnObject,
  type: string,
  defaultName: string,
  silentIfPresent = false,
): boolean {
  if (listBehaviorTypes(object).includes(type)) {
    const question = t(
      "There is already a behavior of this type attached to the object. It's possible to add this behavior again, but it's unusual and may not always be supported properly. Are you sure you want to add this behavior again?",
    );
    if (silentIfPresent || !EditorWindow.showConfirmDialog(question, 'warning')) return false;
  }
  const name = generateUniqueName(defaultName, (candidate) => object.hasBehaviorNamed(candidate));
  vn.WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(project, object, type, name);
  object.getBehavior(name).setFolded(false);
  return true;
}
