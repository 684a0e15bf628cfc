/*
 * Makes sure that the resources named by property changes exist before the properties are set. A
 * first pass over the items skips those that need nothing, refuses those whose name resembles an
 * existing resource, and collects the rest. The collected names then go to the install service in
 * one request, and its results decide which more items are refused. Messages are added to the
 * caller's `changes` and `warnings` along the way. The caller must leave out the refused items
 * when it sets the properties.
 */
import type { vnObject } from '@core/library';
import type { MissingResource } from '@editor/services/generatedEvents';
import { untilAborted } from '@foundation/async/untilAborted';
import type { ChangeLines } from '../model/changeLists';
import type { EditorFunctionContext } from '../model/EditorFunction';
import type { ResourceInstallResult } from '../model/EditorFunctionServices';
import {
  type ChangedProperty,
  describeMissingResource,
  findResourceName,
  getResourceKind,
  matchPropertyName,
} from './properties';

/**
 * Installs the sounds and fonts of the free library that properties name, and the project lacks. Returns them, and the
 * properties that can't be changed, of which it warns.
 */
export async function installLibraryResources(
  { project, libraryResourceKinds, searchAndInstallResources, signal }: EditorFunctionContext,
  object: vnObject,
  items: readonly ChangedProperty[],
  { changes, warnings }: ChangeLines,
): Promise<{ installed: ResourceInstallResult[]; refused: Set<ChangedProperty> }> {
  const properties = object.getConfiguration().getProperties();
  const refused = new Set<ChangedProperty>();
  const missing: (MissingResource & { item: ChangedProperty })[] = [];
  for (const item of items) {
    const property = matchPropertyName(properties, item.property_name);
    const resourceKind = property ? getResourceKind(property.foundProperty) : '';
    const resourceName = item.new_value;
    // An empty value means no resource, so there is nothing to install. A property that was not
    // found has the kind "" and is left for the code that sets properties to report.
    if (!resourceName || !libraryResourceKinds.has(resourceKind)) continue;
    const { found, candidates } = findResourceName(project, resourceName);
    if (found !== undefined) continue;
    // Only a name that resembles nothing in the project is installed. With candidates, a slip in
    // the path is as likely, so the item is refused and the caller has to choose.
    if (candidates.length === 0) {
      missing.push({ item, resourceName, resourceKind });
      continue;
    }
    refused.add(item);
    warnings.push(
      `"${property?.foundPropertyName}" on "${object.getName()}" -> "${resourceName}": ${describeMissingResource(resourceName, candidates)} To install a new ${resourceKind} from the free library instead, retry with a more specific name.`,
    );
  }
  if (missing.length === 0) return { installed: [], refused };

  // Keyed by name, so a sound that three properties use is requested once.
  const resources = new Map(
    missing.map(({ resourceName, resourceKind }) => [resourceName, { resourceName, resourceKind }]),
  );
  const { results } = await untilAborted(
    searchAndInstallResources({ resources: [...resources.values()] }),
    signal,
  );
  const installed = results.filter(({ status }) => status === 'resource-installed');
  for (const { resourceKind, resourceName } of installed)
    changes.push(`Installed ${resourceKind} resource "${resourceName}" from the free library.`);
  // The project may have been closed meanwhile: only the results tell what it has.
  const resultsByName = new Map(results.map((result) => [result.resourceName, result]));
  // Goes over the items and not the results: if several properties wanted the same resource, each
  // of them is refused with its own warning.
  for (const { item, resourceName, resourceKind } of missing) {
    const { status, error } = resultsByName.get(resourceName) ?? {};
    // Items with another status, or with no result at all, are not refused here.
    if (status !== 'nothing-found' && status !== 'error') continue;
    refused.add(item);
    const fontNote =
      resourceKind === 'font' ? ' An empty "font" value is valid (the default font is used).' : '';
    warnings.push(
      status === 'error'
        ? `Installing the ${resourceKind} "${resourceName}" from the free library failed (${error}) — the property was NOT changed.${fontNote} Retry later if needed.`
        : `No ${resourceKind} matching "${resourceName}" found in the free library — the property was NOT changed.${fontNote} Retry with a more descriptive name if needed.`,
    );
  }
  return { installed, refused };
}
