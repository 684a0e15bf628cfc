import { generateUniqueName } from '@foundation/generateUniqueName';
import { optionalRequire } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';

/** Where new projects go until the user chooses another folder. Empty in the web variant. */
export function getDefaultProjectsFolder(): string {
  const info = optionalRequire('info');
  const path = optionalRequire('path');
  if (!info || !path) return '';
  return path.join(info.documentsFolder || info.homeFolder, `${ProductConfig.productName} projects`);
}

/** The first free folder for a new project in the base folder, or else in the default one. */
export function getNewProjectPath(baseFolder: string | null): string {
  const base = baseFolder ?? getDefaultProjectsFolder();
  const path = optionalRequire('path');
  const fs = optionalRequire('fs');
  if (!path || !fs) return base;
  const isTaken = (name: string) => fs.exists(path.join(base, name));
  return path.join(base, generateUniqueName('My project', isTaken));
}
