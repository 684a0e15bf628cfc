import type { SaveAsLocation } from '@editor/storage/StorageProvider';
import { isDeviceName } from '@foundation/files/fileNames';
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
    .replace(/[\\/:*?"<>|\p{Cc}]/gu, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  const fileName = isDeviceName(name) ? `game ${name}` : name || 'game';
  return { fileIdentifier: join(folder, `${fileName}.json`) };
}
