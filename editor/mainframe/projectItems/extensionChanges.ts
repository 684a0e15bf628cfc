/*
 * Deletes and renames extensions of the open project, and puts extracted events into them. Each
 * function takes the project from the store and does nothing without one. The change itself runs
 * through editItems, whose items tell what an extension was before and is afterwards, with null
 * for one that is created or deleted. The in-game editor is asked to reload last, after the
 * extension service has reloaded what a rename or an extraction changed.
 */
import type { EventsFunction, EventsFunctionsExtension, Project } from '@core/library';
import { isExtensionNameTaken } from '@editor/project/extensions';
import { insertNewExtension, setExtensionName } from '@editor/project/items/extensions';
import { editItems } from '@editor/project/items/itemEdits';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { msg, t } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { Frame } from '../state/Frame';
import type { DeletionOptions } from './deleteProjectItems';
import { notifyInGameEditor } from './notifyInGameEditor';

/** Lists the extensions that depend on this one, one per line. */
function describeDependents(project: Project, extension: EventsFunctionsExtension): string {
  const names = vn.UsedExtensionsFinder.findExtensionsDependentOn(project, extension).toJSArray();
  const lines = names
    .filter((name) => name !== extension.getName())
    .map((name) => {
      // This is false for a name that the project doesn't have, and may be empty for one that it
      // has: both fall back to the name.
      const fullName =
        project.hasEventsFunctionsExtensionNamed(name) &&
        project.getEventsFunctionsExtension(name).getFullName();
      return `- ${escapeMarkdown(fullName || name)}`;
    });
  if (lines.length === 0) return '';
  // The two empty strings at the end leave a blank line between the list and the question that
  // follows it in the same message.
  return [t('This extension is used by the following extensions:'), '', ...lines, '', ''].join('\n');
}

export async function deleteEventsFunctionsExtension(
  frame: Frame,
  extension: EventsFunctionsExtension,
  { onConfirmed }: Pick<DeletionOptions, 'onConfirmed'> = {},
): Promise<void> {
  const { store, getServices } = frame;
  const { currentProject: project } = store.getState();
  if (!project) return;
  const isConfirmed = await getServices().dialogs.showDeleteConfirmation({
    title: msg('Remove the extension'),
    message: msg("{0}Are you sure you want to remove this extension? This can't be undone.", {
      0: describeDependents(project, extension),
    }),
  });
  // While the question was open, another project may have been opened or the extension deleted,
  // and the answer applies to neither.
  if (!isConfirmed || store.getState().currentProject !== project || !extension.isAlive) return;
  onConfirmed?.();

  // The name and the objects are read while the extension still exists: the edit and the reload
  // request need them after that.
  const name = extension.getName();
  const hasObjects = extension.getEventsBasedObjects().getCount() > 0;
  editItems(project, () => project.removeEventsFunctionsExtension(name), {
    items: [{ from: { kind: 'extension', name }, to: null }],
  });
  notifyInGameEditor(frame, {
    shouldReload: true,
    shouldHardReload: hasObjects,
    reasons: [`deleted-extension-${hasObjects ? 'with' : 'without'}-custom-object`],
  });
}

/** The name must be one that code can use, and that no other extension has. */
export function renameEventsFunctionsExtension(frame: Frame, oldName: string, wantedName: string): void {
  const { currentProject: project } = frame.store.getState();
  const safeName = vn.Project.getSafeName(wantedName);
  // Nothing happens either if only the safe form equals the old name: if "My ext" becomes
  // "My_ext", an extension called "My_ext" keeps its name. Otherwise its own name could count as
  // taken in the next step.
  if (!project?.hasEventsFunctionsExtensionNamed(oldName) || [wantedName, safeName].includes(oldName)) return;
  const newName = generateUniqueName(safeName, (name) => isExtensionNameTaken(name, project));
  // Only a change of characters is announced, not one that merely makes the name unique.
  if (safeName !== wantedName) {
    const message = msg(
      'The extension is called "{newName}": names can only contain letters, digits and underscores.',
      { newName },
    );
    frame.store.update({ snackMessage: { message } });
  }
  const rename = () => setExtensionName(project, project.getEventsFunctionsExtension(oldName), newName);
  editItems(project, rename, {
    refactors: true,
    items: [{ from: { kind: 'extension', name: oldName }, to: { kind: 'extension', name: newName } }],
  });
  // Others may name it in what they declare.
  frame.getServices().extensions.reloadProjectEventsFunctionsExtensions(project);
  notifyInGameEditor(frame, { shouldReload: true, reasons: ['renamed-extension'] });
}

/** Puts events that were extracted from a sheet into an extension, which is created if needed. */
export function createEventsFunction(
  frame: Frame,
  extensionName: string,
  eventsFunction: EventsFunction,
  parentEditor: string,
): void {
  const { currentProject: project } = frame.store.getState();
  if (!project) return;
  usageAnalytics.reportUsage('events_extracted_as_function', { step: 'end', parentEditor });
  // Must be known before the edit: once add has run, the extension exists in either case, and the
  // items below would no longer report it as created.
  const isNew = !project.hasEventsFunctionsExtensionNamed(extensionName);
  const add = () => {
    if (isNew) {
      const extension = insertNewExtension(project, extensionName, 0);
      extension.setFullName(extensionName);
      extension.setDescription(t('Originally automatically extracted from events of the project'));
    }
    // Looked up by name, so that the same lines serve an extension that was just inserted and one
    // that was there before. The function goes first in its list.
    project
      .getEventsFunctionsExtension(extensionName)
      .getEventsFunctions()
      .insertEventsFunction(eventsFunction, 0);
  };
  // An extension that already existed is neither created nor renamed, so there is no item to
  // report.
  editItems(project, add, {
    items: isNew ? [{ from: null, to: { kind: 'extension', name: extensionName } }] : [],
  });
  // Has to follow the edit, since a new extension can't be looked up before. Unlike after a
  // rename, only this extension is passed on.
  frame
    .getServices()
    .extensions.reloadProjectEventsFunctionsExtensionMetadata(
      project,
      project.getEventsFunctionsExtension(extensionName),
    );
  notifyInGameEditor(frame, { shouldReload: true, reasons: ['created-events-function'] });
}
