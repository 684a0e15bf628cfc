import type { EventsFunctionsExtension, Project } from '@core/library';
import { refactorWithSteps } from '@editor/project/edits/edit';
import { distrustCode, isExtensionNameTaken } from '@editor/project/extensions';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { Clipboard } from '@foundation/Clipboard';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { reportDamagedClipboard } from '@foundation/messageBoxes';
import { SafeExtractor } from '@foundation/SafeExtractor';

const clipboardKind = 'Events functions extension';

/** A name that is taken gets a number. The caller reports the edit. */
export const insertNewExtension = (
  project: Project,
  name: string,
  position = project.getEventsFunctionsExtensionsCount(),
): EventsFunctionsExtension =>
  project.insertNewEventsFunctionsExtension(
    generateUniqueName(name, (candidate) => isExtensionNameTaken(candidate, project)),
    position,
  );

/** Renames the extension where it is used, too. The name must be free. The caller reports the edit, with `refactors`. */
export function setExtensionName(
  project: Project,
  extension: EventsFunctionsExtension,
  newName: string,
): void {
  const oldName = extension.getName();
  refactorWithSteps([oldName], () =>
    vn.WholeProjectRefactorer.renameEventsFunctionsExtension(project, extension, oldName, newName),
  );
  extension.setName(newName);
  // Updates from the store would look for the former name.
  extension.setOrigin('', '');
}

export const copyExtension = (extension: EventsFunctionsExtension, isTrusted: boolean): void =>
  Clipboard.set(clipboardKind, {
    eventsFunctionsExtension: serializeToJSObject(extension),
    name: extension.getName(),
    isTrusted,
  });

export const canPasteExtension = (): boolean => Clipboard.has(clipboardKind);

/** Null when the clipboard holds no extension, or a damaged one, of which the user is told. */
export function pasteExtension(project: Project, position: number): EventsFunctionsExtension | null {
  const content = Clipboard.get(clipboardKind);
  const record = SafeExtractor.extractObjectProperty(content, 'eventsFunctionsExtension');
  const copiedName = SafeExtractor.extractStringProperty(content, 'name');
  if (!record || !copiedName) {
    if (canPasteExtension()) reportDamagedClipboard('There is no extension.');
    return null;
  }

  const extension = insertNewExtension(project, copiedName, position);
  const name = extension.getName();
  try {
    unserializeFromJSObject(extension, record, 'unserializeFrom', project);
  } catch (error) {
    reportDamagedClipboard(error);
    project.removeEventsFunctionsExtension(name);
    return null;
  }
  extension.setName(name);
  const isTrusted = Clipboard.isOwn() && SafeExtractor.extractBooleanProperty(content, 'isTrusted');
  if (!isTrusted) distrustCode(extension);
  if (name !== copiedName) {
    // Updates from the store would look for the former name.
    extension.setOrigin('', '');
    vn.WholeProjectRefactorer.updateExtensionNameInExtension(project, extension, copiedName);
  }
  return extension;
}

/** To a position that counts the extension where it still is. Returns whether it moved. */
export function moveExtension(
  project: Project,
  extension: EventsFunctionsExtension,
  position: number,
): boolean {
  const current = project.getEventsFunctionsExtensionPosition(extension.getName());
  const target = position > current ? position - 1 : position;
  if (target === current) return false;
  project.moveEventsFunctionsExtension(current, target);
  return true;
}
