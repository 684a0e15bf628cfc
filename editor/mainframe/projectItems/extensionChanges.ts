import type {
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunction,
  EventsFunctionsExtension,
  Project,
} from '@core/library';
import { makeObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import { msg, t } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { openExtensionPart } from '../navigation/openProjectItems';
import { whileUsingProject } from '../project/projectUses';
import type { Frame } from '../state/Frame';
import {
  closeCustomObjectTab,
  closeEventsFunctionsExtensionTabs,
  closeItemTabs,
} from '../tabs/closeEditorTabs';
import { markProjectChanged, notifyInGameEditor } from './afterChange';
import { renameCustomObjectTab } from './renameItemTabs';

const reloadAll = { shouldReloadProjectData: true, shouldReloadLibraries: true };

/** Lists the extensions that depend on this one, one per line. */
function describeDependents(project: Project, extension: EventsFunctionsExtension): string {
  const names = vn.UsedExtensionsFinder.findExtensionsDependentOn(project, extension).toJSArray();
  const lines = names
    .filter((name) => name !== extension.getName())
    .map((name) => {
      const fullName =
        project.hasEventsFunctionsExtensionNamed(name) &&
        project.getEventsFunctionsExtension(name).getFullName();
      return `- ${escapeMarkdown(fullName || name)}`;
    });
  if (lines.length === 0) return '';
  return [t('This extension is used by the following extensions:'), '', ...lines, '', ''].join('\n');
}

export async function deleteEventsFunctionsExtension(
  frame: Frame,
  extension: EventsFunctionsExtension,
): Promise<void> {
  const { store, getServices } = frame;
  const { currentProject: project } = store.getState();
  if (!project) return;
  const { dialogs, extensions } = getServices();
  const isConfirmed = await dialogs.showDeleteConfirmation({
    title: msg('Remove the extension'),
    message: msg("{0}Are you sure you want to remove this extension? This can't be undone.", {
      0: describeDependents(project, extension),
    }),
  });
  if (!isConfirmed || store.getState().currentProject !== project || !extension.isAlive) return;

  const name = extension.getName();
  const hasObjects = extension.getEventsBasedObjects().getCount() > 0;
  store.updateAndRender(({ editorTabs }) => ({
    editorTabs: closeEventsFunctionsExtensionTabs(editorTabs, name),
  }));
  const remove = async () => {
    // A load that is still running must not find the extension gone.
    await extensions.loadProjectEventsFunctionsExtensions(project);
    extensions.unloadProjectEventsFunctionsExtension(project, name);
    project.removeEventsFunctionsExtension(name);
    await extensions.reloadProjectEventsFunctionsExtensions(project);
  };
  await whileUsingProject(project, remove());
  notifyInGameEditor(frame, {
    ...reloadAll,
    shouldHardReload: hasObjects,
    reasons: [`deleted-extension-${hasObjects ? 'with' : 'without'}-custom-object`],
  });
  markProjectChanged(project);
}

/** The extension's editor has renamed the object. */
export function onRenamedEventsBasedObject(
  frame: Frame,
  extension: EventsFunctionsExtension,
  oldName: string,
  newName: string,
): void {
  if (!frame.store.getState().currentProject) return;
  frame.store.update(({ editorTabs }) => ({
    editorTabs: renameCustomObjectTab(editorTabs, extension.getName(), oldName, newName),
  }));
  notifyInGameEditor(frame, { ...reloadAll, reasons: ['renamed-custom-object'] });
}

/** The extension's editor has removed the object. */
export function onDeletedEventsBasedObject(
  frame: Frame,
  extension: EventsFunctionsExtension,
  objectName: string,
): void {
  frame.store.update(({ editorTabs }) => ({
    editorTabs: closeCustomObjectTab(editorTabs, extension.getName(), objectName),
  }));
  notifyInGameEditor(frame, { ...reloadAll, shouldHardReload: true, reasons: ['deleted-custom-object'] });
}

/** The extension's editor has put the object into another extension, where it is shown now. */
export function onEventsBasedObjectMoved(
  frame: Frame,
  oldExtensionName: string,
  newExtensionName: string,
  oldName: string,
  newName: string,
): void {
  if (!frame.store.getState().currentProject) return;
  openExtensionPart(frame, newExtensionName, { objectName: newName });
  frame.store.update(({ editorTabs }) => ({
    editorTabs: closeCustomObjectTab(editorTabs, oldExtensionName, oldName),
  }));
  notifyInGameEditor(frame, { ...reloadAll, reasons: ['renamed-custom-object'] });
}

export function deleteEventsBasedObjectVariant(
  frame: Frame,
  extension: EventsFunctionsExtension,
  eventsBasedObject: EventsBasedObject,
  variant: EventsBasedObjectVariant,
): void {
  const { currentProject: project } = frame.store.getState();
  const variantName = variant.getName();
  if (!project || !eventsBasedObject.getVariants().hasVariantNamed(variantName)) return;
  const tabName = makeObjectTypeWithVariant({
    extensionName: extension.getName(),
    objectName: eventsBasedObject.getName(),
    variantName,
  });
  frame.store.updateAndRender(({ editorTabs }) => ({
    editorTabs: closeItemTabs(editorTabs, ['custom object'], tabName),
  }));
  vn.WholeProjectRefactorer.removeEventsBasedObjectVariant(
    project,
    extension,
    eventsBasedObject,
    variantName,
  );
  notifyInGameEditor(frame, { ...reloadAll, reasons: ['deleted-custom-object-variant'] });
  markProjectChanged(project);
}

/** Puts events that were extracted from a sheet into an extension, which is created if needed. */
export async function createEventsFunction(
  frame: Frame,
  extensionName: string,
  eventsFunction: EventsFunction,
  parentEditor: string,
): Promise<void> {
  const { currentProject: project } = frame.store.getState();
  if (!project) return;
  usageAnalytics.reportUsage('events_extracted_as_function', { step: 'end', parentEditor });
  if (!project.hasEventsFunctionsExtensionNamed(extensionName)) {
    const extension = project.insertNewEventsFunctionsExtension(extensionName, 0);
    extension.setFullName(extensionName);
    extension.setDescription(t('Originally automatically extracted from events of the project'));
  }
  project
    .getEventsFunctionsExtension(extensionName)
    .getEventsFunctions()
    .insertEventsFunction(eventsFunction, 0);
  const { loadProjectEventsFunctionsExtensions } = frame.getServices().extensions;
  await whileUsingProject(project, loadProjectEventsFunctionsExtensions(project));
  notifyInGameEditor(frame, { shouldReloadLibraries: true, reasons: ['created-events-function'] });
  markProjectChanged(project);
}
