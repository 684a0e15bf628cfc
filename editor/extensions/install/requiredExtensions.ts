/** Works out which store extensions a set of requirements pulls in, and what the project lacks of them. */
import type { Project } from '@core/library';
import { isExtensionFromStore, isExtensionNameTaken } from '@editor/project/extensions';
import { getBreakingChanges, isCompatibleWithEditorVersion } from '@editor/project/extensionVersions';
import { getAppVersion } from '@foundation/version';
import type { ExtensionRegistry, ExtensionShortHeader, RequiredExtension } from './ExtensionStoreContext';

export interface RequiredExtensionInstallation {
  /** Required directly or through others, breadth first. The other lists of headers are parts of this one. */
  requiredExtensionShortHeaders: ExtensionShortHeader[];
  missingExtensionShortHeaders: ExtensionShortHeader[];
  /** The project has another version from the store, which may also be a newer one. */
  outOfDateExtensionShortHeaders: ExtensionShortHeader[];
  breakingChangesExtensionShortHeaders: ExtensionShortHeader[];
  incompatibleWithIdeExtensionShortHeaders: ExtensionShortHeader[];
  safeToUpdateExtensions: ExtensionShortHeader[];
  /** Neither in the store nor in the project. */
  unknownExtensionDependencies: RequiredExtension[];
  isVarnothUpdateNeeded: boolean;
}

export const getExtensionShortHeader = (
  registry: ExtensionRegistry,
  name: string,
): ExtensionShortHeader | undefined => (Object.hasOwn(registry, name) ? registry[name] : undefined);

export const getRequiredExtensionLabel = ({ extensionName, extensionVersion }: RequiredExtension): string =>
  extensionVersion ? `${extensionName}-${extensionVersion}` : extensionName;

/** Keeps the first requirement of each name. */
export const getRequiredExtensions = (
  items: readonly { requiredExtensions?: readonly RequiredExtension[] }[],
): RequiredExtension[] =>
  items
    .flatMap((item) => item.requiredExtensions ?? [])
    .filter(
      ({ extensionName }, index, all) =>
        all.findIndex((other) => other.extensionName === extensionName) === index,
    );

export const getInstalledVersion = (project: Project, { name }: ExtensionShortHeader): string =>
  project.getEventsFunctionsExtension(name).getVersion();

interface Requirements {
  requiredExtensions: readonly RequiredExtension[];
  project: Project;
  extensionShortHeadersByName: ExtensionRegistry;
  shouldAllowUnknownExtension?: boolean;
  /** Extensions that are about to be inserted from files: they meet every requirement on their name. */
  providedNames?: readonly string[];
}

export function checkRequiredExtensionsForUpdate({
  requiredExtensions,
  project,
  extensionShortHeadersByName,
  shouldAllowUnknownExtension = false,
  providedNames = [],
}: Requirements): RequiredExtensionInstallation {
  const required: ExtensionShortHeader[] = [];
  const unknown: RequiredExtension[] = [];
  const seenNames = new Set(providedNames);
  const queue = [...requiredExtensions];
  for (const requirement of queue) {
    const name = requirement.extensionName;
    if (seenNames.has(name)) continue;
    seenNames.add(name);
    const header = getExtensionShortHeader(extensionShortHeadersByName, name);
    if (header) {
      required.push(header);
      queue.push(...(header.requiredExtensions ?? []));
    } else if (!project.hasEventsFunctionsExtensionNamed(name)) unknown.push(requirement);
  }
  if (unknown.length > 0 && !shouldAllowUnknownExtension)
    throw new Error(
      `Unable to find extension ${unknown.map(({ extensionName }) => extensionName).join(', ')} in the registry.`,
    );

  const missing = required.filter(({ name }) => !isExtensionNameTaken(name, project));
  const incompatible = required.filter(
    ({ varnothVersion }) => !isCompatibleWithEditorVersion(getAppVersion(), varnothVersion),
  );
  const outOfDate = required.filter(
    (header) =>
      project.hasEventsFunctionsExtensionNamed(header.name) &&
      // The user's own extension only has the same name: an update would replace their work.
      isExtensionFromStore(project.getEventsFunctionsExtension(header.name)) &&
      getInstalledVersion(project, header) !== header.version,
  );
  const breaking = outOfDate.filter(
    (header) => getBreakingChanges(getInstalledVersion(project, header), header).length > 0,
  );
  return {
    requiredExtensionShortHeaders: required,
    missingExtensionShortHeaders: missing,
    outOfDateExtensionShortHeaders: outOfDate,
    breakingChangesExtensionShortHeaders: breaking,
    incompatibleWithIdeExtensionShortHeaders: incompatible,
    safeToUpdateExtensions: outOfDate.filter(
      (header) => !incompatible.includes(header) && !breaking.includes(header),
    ),
    unknownExtensionDependencies: unknown,
    isVarnothUpdateNeeded: incompatible.some((header) => missing.includes(header)),
  };
}
