/*
 * Goes through the resources of a loaded project and changes their `file` in place where the
 * folder on disk spells it differently. Paths are compared part by part, and folders are listed
 * only for parts that Unicode can spell in two ways.
 */
import { optionalRequire } from '@foundation/optionalRequire';
import { SafeExtractor } from '@foundation/SafeExtractor';

/**
 * True for "é", which is one character in NFC and two in NFD, but false for "hero.png".
 */
const hasTwoSpellings = (file: string): boolean => file.normalize('NFC') !== file.normalize('NFD');

/**
 * Some archives spell "é" as "e" and an accent, which most file systems take for another name: resources get the one
 * that their file has now.
 */
export async function spellResourcesAsOnDisk(projectFile: string, content: object): Promise<void> {
  const { dirname, join, isAbsolute } = optionalRequire('path')!;
  const folders = new Map<string, Promise<string[]>>();
  const listFolder = (folder: string): Promise<string[]> => {
    // Keeps the promise, not its result, so a folder is read once. An unreadable folder counts as
    // empty.
    const names =
      folders.get(folder) ??
      optionalRequire('fs')!
        .promises.readFolder(folder)
        .then(
          (entries) => entries.map(({ name }) => name),
          () => [],
        );
    folders.set(folder, names);
    return names;
  };
  const spell = async (file: string): Promise<string> => {
    const spelled: string[] = [];
    for (const part of file.split('/')) {
      const names = hasTwoSpellings(part) ? await listFolder(join(dirname(projectFile), ...spelled)) : [];
      const isSame = (name: string) => name.normalize() === part.normalize();
      // An exact match wins, as a folder can hold both spellings. Without a match, the part stays.
      spelled.push(names.includes(part) ? part : (names.find(isSame) ?? part));
    }
    return spelled.join('/');
  };

  const { resources } = SafeExtractor.extractObjectProperty(content, 'resources') ?? {};
  for (const entry of Array.isArray(resources) ? resources : []) {
    const resource = SafeExtractor.extractObject(entry);
    const file = resource?.['file'];
    if (resource && typeof file === 'string' && hasTwoSpellings(file) && !isAbsolute(file))
      resource['file'] = await spell(file);
  }
}
