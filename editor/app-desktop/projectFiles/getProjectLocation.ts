import type { SaveAsLocation } from '@editor/storage/StorageProvider';
import { optionalRequire } from '@foundation/optionalRequire';

interface ProjectLocationOptions {
  projectName: string;
  saveAsLocation: SaveAsLocation | null;
  newProjectsDefaultFolder?: string;
}

/** Where a new project of that name goes. */
export function getProjectLocation({
  projectName,
  saveAsLocation,
  newProjectsDefaultFolder = '',
}: ProjectLocationOptions): { fileIdentifier: string } {
  const { dirname, join } = optionalRequire('path')!;
  const chosenFile = saveAsLocation?.fileIdentifier;
  const folder = chosenFile ? dirname(chosenFile) : newProjectsDefaultFolder;
  const name = projectName
    .slice(0, 200)
    .replace(/[\\/:*?"<>|]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  return { fileIdentifier: join(folder, `${name || 'game'}.json`) };
}
