import type { Project } from '@core/library';

/** Types of objects and the like begin with the name of their extension: each name stands for one. */
export function isExtensionNameTaken(name: string, project: Project): boolean {
  if (project.hasEventsFunctionsExtensionNamed(name)) return true;
  const extensions = project.getCurrentPlatform().getAllPlatformExtensions();
  for (let index = 0; index < extensions.size(); index++)
    if (extensions.at(index).getName() === name) return true;
  return false;
}
