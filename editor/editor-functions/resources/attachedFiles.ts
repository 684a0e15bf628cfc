/** Makes resources of the files that the user attached in the chat. */

import type { Project, Resource } from '@core/library';
import { addResourcesToProject, editResources, removeResources } from '@editor/resources/resourceEdits';
import { updateResourceJsonMetadata } from '@editor/resources/resourceMetadata';
import { notifyResourceExternallyChanged } from '@editor/resources/resourcesWatcher';
import { untilAborted } from '@foundation/async/untilAborted';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { type ChangeLines, warnIfRefused } from '../model/changeLists';
import type { EditorFunctionServices } from '../model/EditorFunctionServices';
import { asTool } from '../model/editorChanges';
import { refuse } from '../model/results';
import {
  chooseResourceKind,
  getFileExtensionOfName,
  getResourceKindsForFileName,
  type ResourceAddition,
} from './resourceAdditions';

/**
 * The attachment supplies the content. The name and kind of the new resource can come from the
 * item, else the name of the file is used.
 */
export type Addition = ResourceAddition & { attachment_id: string };

export interface Replacement {
  attachment_id: string;
  resource_name: string;
}

/** A resource whose file only this page has so far. */
interface PendingFile {
  resource: Resource;
  /**
   * Address of the file in the memory of the page. It also serves as a mark: a resource whose file
   * still equals it has not been stored.
   */
  blobUrl: string;
  /**
   * What `undo` puts back for a replaced resource. Null means that the resource was added by this
   * call, so undoing removes it.
   */
  previous: { file: string; origin: [name: string, identifier: string]; metadata: string } | null;
  /**
   * Reported as a change only once the outcome of storing is known.
   */
  description: string;
}

/**
 * Points the resource to an object URL and returns that URL. The name must be set before, because
 * it decides the metadata: a resource "Hero" with the file "hero.png" records the extension
 * ".png", while one named "hero.png" records none.
 */
function giveFile(resource: Resource, file: File): string {
  const extension = `.${getFileExtensionOfName(file.name)}`;
  resource.setFile(URL.createObjectURL(file));
  // It is no longer the file of a store.
  resource.setOrigin('', '');
  updateResourceJsonMetadata(resource, {
    extension: resource.getName().toLowerCase().endsWith(extension) ? '' : extension,
    localFilePath: undefined,
  });
  return resource.getFile();
}

function add(project: Project, file: File, { resource_name, resource_kind }: Addition): PendingFile {
  const resources = project.getResourcesManager();
  const kind = chooseResourceKind(file.name, resource_kind);
  const wantedName = resource_name || file.name;
  // Splits off the extension so that whatever makes the name unique goes before it, and "hero.png"
  // still ends in ".png". A dot at the very start doesn't count as the start of an extension.
  const dot = wantedName.lastIndexOf('.');
  const [stem, suffix] = dot > 0 ? [wantedName.slice(0, dot), wantedName.slice(dot)] : [wantedName, ''];
  const name = generateUniqueName(stem, (each) => resources.hasResource(each + suffix)) + suffix;
  const created = kind.createNewResource();
  created.setName(name);
  const blobUrl = giveFile(created, file);
  addResourcesToProject(project, [created], asTool);
  const description = `Added the ${kind.kind} resource "${name}" (from the attached file "${file.name}").`;
  return { resource: resources.getResource(name), blobUrl, previous: null, description };
}

/**
 * Checks that the file suits the kind of the resource before touching anything, so a refusal
 * leaves the resource as it was. Name and kind stay the same, which keeps existing uses valid.
 */
function replace(project: Project, resource: Resource, file: File): PendingFile {
  const [name, kind] = [resource.getName(), resource.getKind()];
  if (!getResourceKindsForFileName(file.name).some((each) => each.kind === kind))
    refuse(`"${file.name}" cannot be the file of "${name}", which is a ${kind} resource. Skipped.`);
  // Must be read before `giveFile`, which overwrites the file, the origin and the metadata.
  const previous: PendingFile['previous'] = {
    file: resource.getFile(),
    origin: [resource.getOriginName(), resource.getOriginIdentifier()],
    metadata: resource.getMetadata(),
  };
  const blobUrl = editResources(project, () => giveFile(resource, file), asTool);
  const description = `Replaced the file of the resource "${name}" by the attached file "${file.name}" (everything using this resource now uses it).`;
  return { resource, blobUrl, previous, description };
}

function undo(project: Project, { resource, previous, blobUrl }: PendingFile): void {
  URL.revokeObjectURL(blobUrl);
  // The resource may have been deleted while the files were being stored. There is nothing left to
  // restore then.
  if (!resource.isAlive) return;
  if (previous) {
    const restore = () => {
      resource.setFile(previous.file);
      resource.setOrigin(...previous.origin);
      resource.setMetadata(previous.metadata);
    };
    editResources(project, restore, asTool);
  } else removeResources(project, [resource.getName()], asTool);
}

/**
 * Works in three phases: get the files, change the project with object URLs, then store the files
 * and settle each pending one. Each item runs in its own `warnIfRefused`, and only items that
 * changed the project enter `pending`.
 */
export async function addAttachedFilesAsResources(
  project: Project,
  { additions, replacements }: { additions: Addition[]; replacements: Replacement[] },
  attachments: EditorFunctionServices['attachmentsForResources'],
  lines: ChangeLines,
  signal: AbortSignal | undefined,
): Promise<void> {
  const ids = [...additions, ...replacements].map((item) => item.attachment_id);
  // Nothing has changed in the project before this wait ends, so an abort here needs no undoing.
  const files = await untilAborted(attachments.getFiles(ids), signal);
  const getFile = (id: string) =>
    files.get(id) ??
    refuse(
      `The attached file "${id}" is not available (attached files are kept 30 days): ask the user to attach it again.`,
    );
  const pending: PendingFile[] = [];
  for (const item of additions)
    warnIfRefused(lines, () => pending.push(add(project, getFile(item.attachment_id), item)));
  for (const { resource_name: name, attachment_id: id } of replacements)
    warnIfRefused(lines, () => {
      // Additions are already in `pending` at this point, so a replacement can't target a resource
      // added by the same call either. The comparison relies on getting the same object for the
      // same resource.
      const resource =
        project.getResourcesManager().findResource(name) ??
        refuse(
          `Resource not found: "${name}". To add the attached file as a new resource, use \`added_resources\`. Skipped.`,
        );
      // Undoing the second file would bring back the first one's object URL, which is revoked by then.
      if (pending.some((file) => file.resource === resource))
        refuse(`"${name}" already gets an attached file in this call. Skipped.`);
      pending.push(replace(project, resource, getFile(id)));
    });
  if (pending.length === 0) return;

  // When storing fails as a whole, the changes are undone from the last to the first, and the
  // error goes on to the caller.
  const outcome = await attachments.storeResourceFiles().catch((error) => {
    // The object URLs would die with the page.
    for (const file of pending.toReversed()) undo(project, file);
    throw error;
  });
  for (const file of pending.filter(({ resource }) => resource.isAlive)) {
    const { resource, blobUrl } = file;
    // The files were stored, yet this resource still points to its object URL: its own file
    // failed. Only this one is undone, and the others stay.
    if (outcome === 'stored' && resource.getFile() === blobUrl) {
      lines.warnings.push(
        `The file for "${resource.getName()}" could not be stored in the project: nothing was changed.`,
      );
      undo(project, file);
      continue;
    }
    // If the project isn't saved yet, the resource still uses the object URL, so it must not be
    // revoked.
    if (outcome === 'stored') URL.revokeObjectURL(blobUrl);
    // Only a replaced resource can have an older file loaded somewhere. A new one has nothing to
    // refresh.
    if (file.previous) notifyResourceExternallyChanged({ identifier: resource.getFile() });
    lines.changes.push(file.description);
  }
  if (outcome !== 'stored')
    lines.changes.push('The project is not saved yet: the files will be stored in it when it is saved.');
}
