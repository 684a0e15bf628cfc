import { optionalRequire } from '@foundation/optionalRequire';
import { SafeExtractor } from '@foundation/SafeExtractor';

const hasOneSpelling = (path: string): boolean => path.normalize('NFC') === path.normalize('NFD');

/** Some archives spell "é" as "e" and an accent, which most file systems take for another name. */
export async function findAsSpelled(file: string): Promise<string> {
  if (hasOneSpelling(file)) return file;
  const { basename, dirname, join } = optionalRequire('path')!;
  const fs = optionalRequire('fs')!.promises;
  if (dirname(file) === file || (await fs.exists(file))) return file;
  const folder = await findAsSpelled(dirname(file));
  const entries = await fs.readFolder(folder).catch(() => []);
  const entry = entries.find(({ name }) => name.normalize() === basename(file).normalize());
  return join(folder, entry?.name ?? basename(file));
}

/** Gives the resources of a project the names that their files have now. */
export async function spellResourcesAsOnDisk(projectFile: string, content: object): Promise<void> {
  const { dirname, isAbsolute, join, relative } = optionalRequire('path')!;
  const { resources } = SafeExtractor.extractObjectProperty(content, 'resources') ?? {};
  for (const entry of Array.isArray(resources) ? resources : []) {
    const resource = SafeExtractor.extractObject(entry);
    const file = resource?.['file'];
    if (!resource || typeof file !== 'string' || isAbsolute(file) || hasOneSpelling(file)) continue;
    const wanted = join(dirname(projectFile), file);
    const found = await findAsSpelled(wanted);
    if (found !== wanted) resource['file'] = relative(dirname(projectFile), found).replaceAll('\\', '/');
  }
}
