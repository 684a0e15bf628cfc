/** Loading keeps only what this version knows, so saving a project of a newer version may drop parts of it. */
import type { Project } from '@core/library';
import type { StorageQuestions } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { getAppVersion } from '@foundation/version';

/** Until the project is saved. */
const newerVersions = new WeakMap<Project, string>();

/** The version that has saved a project, if it is newer than this one. */
export async function findNewerVersion({ vnVersion }: { vnVersion?: unknown }): Promise<string | null> {
  if (typeof vnVersion !== 'string' || vnVersion === getAppVersion()) return null;
  // The first screen does without it.
  const [{ default: gt }, { default: valid }] = await Promise.all([
    import('semver/functions/gt'),
    import('semver/functions/valid'),
  ]);
  const version = valid(vnVersion);
  return version && gt(version, getAppVersion()) ? version : null;
}

export const noteNewerVersion = (project: Project, version: string): void =>
  void newerVersions.set(project, version);

export const isFromNewerVersion = (project: Project): boolean => newerVersions.has(project);

export function confirmSavingOverNewerVersion(
  { showConfirmation }: Pick<StorageQuestions, 'showConfirmation'>,
  project: Project,
): Promise<boolean> {
  return showConfirmation({
    level: 'warning',
    title: msg('This project was made with a newer version'),
    message: msg(
      'It was last saved by version {version} of {productName}, and this is version {ownVersion}. When you save now, whatever this version does not know is lost. To keep it, cancel, and update {productName} or save the project under another name.',
      {
        version: newerVersions.get(project),
        ownVersion: getAppVersion(),
        productName: ProductConfig.productName,
      },
    ),
    confirmButtonLabel: msg('Save anyway'),
    makeDismissButtonPrimary: true,
  });
}

/** An autosave doesn't replace what the newer version has saved: whoever opens it has to be warned, too. */
export async function whileKeepingNewerVersion(project: Project, write: () => Promise<void>): Promise<void> {
  const ownVersion = project.savedWithVersion;
  project.savedWithVersion = newerVersions.get(project) ?? ownVersion;
  try {
    await write();
  } finally {
    project.savedWithVersion = ownVersion;
  }
}

export const forgetNewerVersion = (project: Project): void => void newerVersions.delete(project);
