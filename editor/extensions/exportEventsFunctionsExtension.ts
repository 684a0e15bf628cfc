/*
 * Turns one extension of a project into a plain object, adds the names and versions of the
 * project's other extensions that it uses, and hands the result to a writer for files. Without a
 * writer it fails before it asks for a file. The scan for used extensions needs the project, while
 * the serialized content comes from the extension alone.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { serializeToJSObject } from '@editor/project/serialization/serialization';
import { t } from '@foundation/i18n';
import type { EventsFunctionsExtensionsState } from './EventsFunctionsExtensionsContext';

/** The project's other extensions that this one uses. */
const getRequiredExtensions = (project: Project, extension: EventsFunctionsExtension) =>
  vn.UsedExtensionsFinder.scanEventsFunctionsExtension(project, extension)
    .getUsedExtensions()
    .toNewVectorString()
    .toJSArray()
    .filter((name) => name !== extension.getName() && project.hasEventsFunctionsExtensionNamed(name))
    .map((extensionName) => ({
      extensionName,
      extensionVersion: project.getEventsFunctionsExtension(extensionName).getVersion(),
    }));

/** Asks for a file and writes the extension into it. Writes nothing when the user cancels. */
export async function exportEventsFunctionsExtension(
  project: Project,
  extension: EventsFunctionsExtension,
  extensions: Pick<EventsFunctionsExtensionsState, 'getEventsFunctionsExtensionWriter'>,
): Promise<void> {
  const writer = extensions.getEventsFunctionsExtensionWriter();
  if (!writer)
    throw new Error(t("The extension can't be exported because it's not supported by the web-app."));
  const requiredExtensions = getRequiredExtensions(project, extension);
  // An empty list spreads as false, which adds nothing, so the key requiredExtensions is absent
  // instead of holding an empty array.
  const content = {
    ...(serializeToJSObject<'serializeToExternal'>(extension, 'serializeToExternal') as object),
    ...(requiredExtensions.length > 0 && { requiredExtensions }),
  };
  // The content is complete before the user is asked, so changes made while the file chooser is
  // open don't get into the file.
  const path = await writer.chooseEventsFunctionExtensionFile(extension.getName());
  if (path) await writer.writeSerializedObject(content, path);
}
