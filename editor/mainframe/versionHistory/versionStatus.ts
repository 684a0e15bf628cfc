/*
 * Works out the status of an older version that is open, and holds the colours, labels and date
 * format for showing versions. The hook never returns the status latest, which has to be assigned
 * by whoever lists the versions.
 */
import { useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import type { CloudProjectVersion } from '@editor/services/project';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import type { VarnothTheme } from '@ui/themes/UiThemeContext';
import { useMainFrameState } from '../state/MainFrameContext';

/** "opened" is an older version that wasn't changed. */
export type VersionStatus = 'opened' | 'unsavedChanges' | 'saving' | 'latest';

export interface OpenedVersionStatus {
  version: CloudProjectVersion;
  status: VersionStatus;
}

/** The older version that is open, or null. */
export function useOpenedVersionStatus(): OpenedVersionStatus | null {
  const version = useMainFrameState(({ openedVersion }) => openedVersion?.version);
  const isSaving = useMainFrameState(({ isSavingProject }) => isSavingProject);
  const hasUnsavedChanges = useHasUnsavedChanges();
  // Stays below the hooks, which have to run in the same order on each render.
  if (!version) return null;
  // Comes first because changes may still count as unsaved while they are being saved.
  if (isSaving) return { version, status: 'saving' };
  return { version, status: hasUnsavedChanges ? 'unsavedChanges' : 'opened' };
}

export function getVersionStatusColor(
  { statusIndicator, palette }: VarnothTheme,
  status: VersionStatus,
): string {
  if (status === 'latest') return palette.secondary;
  // Both saving and opened get the warning colour.
  return status === 'unsavedChanges' ? statusIndicator.error : statusIndicator.warning;
}

/**
 * The Record type makes a new status without a label a type error.
 */
export const versionStatusLabels: Record<Exclude<VersionStatus, 'opened'>, MessageDescriptor> = {
  unsavedChanges: msg('Unsaved changes'),
  saving: msg('Saving...'),
  latest: msg('Latest save'),
};

export const formatVersionDate = (createdAt: string): string =>
  i18n.date(new Date(createdAt), { dateStyle: 'medium', timeStyle: 'short' });
