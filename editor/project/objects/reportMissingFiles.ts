/*
 * Warns when pasted objects refer to resources that the project doesn't have. A callback collects
 * the unknown names while the objects' resources are visited, and a single message then lists
 * them.
 */
import type { Project, vnObject } from '@core/library';
import { t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';

const mostNames = 10;

/** For pasted objects: the clipboard has no files, so those of another project stay there. */
export function reportMissingFiles(project: Project, objects: readonly vnObject[]): void {
  const resources = project.getResourcesManager();
  const missing = new Set<string>();
  // Returning the same name leaves the objects unchanged, so the visit only reads.
  const noteMissing = (_kind: string, name: string): string => {
    if (!resources.hasResource(name)) missing.add(name);
    return name;
  };
  for (const object of objects) vn.ResourceExposer.exposeObjectResources(object, { rename: noteMissing });
  if (missing.size === 0) return;
  // Twelve missing files give ten names and an ellipsis.
  const names = [...missing].slice(0, mostNames).join(', ') + (missing.size > mostNames ? '…' : '');
  const message = t(
    'This project lacks files of what was pasted: {names}. To bring objects with their files, choose "Export as assets" above the objects of their scene, then "Import assets" here.',
    { names },
  );
  showWarningBox(message, { delayToNextTick: true });
}
