import { freeFileName, isAddress, type TakenPaths } from '../analysis/resources/freeFileName';
import { hashText } from '../serialization/hashText';
import type { AbstractFileSystemJS } from './AbstractFileSystemJS';

/** The folder that an export writes, and how the game in it refers to its files. */
export class GameFolder {
  /** The path or URL in the game of everything that was added, by where it comes from. */
  private readonly added = new Map<string, string>();
  private readonly taken: TakenPaths = new Map();
  /** The folder in the game, by the folder of origin. */
  private readonly companionFolders = new Map<string, string>();
  private readonly folders = new Set<string>();

  constructor(
    private readonly files: AbstractFileSystemJS,
    readonly path: string,
  ) {}

  /** Returns the path, made unique if the requested one is taken. */
  write(wantedPath: string, text: string): string {
    const path = freeFileName(wantedPath, this.taken);
    if (!this.files.writeToFile(this.prepare(path), text)) throw writingFailed(path);
    return path;
  }

  /**
   * Copies a file into the folder, unless the file system leaves it where it is on the web. Returns the path or the URL
   * by which the game finds it. A missing file is for the game to report.
   */
  add(source: string, wantedPath: string): string {
    const known = this.added.get(source);
    if (known !== undefined) return known;
    const path = this.staysThere(source) ? source : this.copy(source, freeFileName(wantedPath, this.taken));
    this.added.set(source, path);
    return path;
  }
  /** For a file that names others by relative paths. Files from one folder stay together, and share their companions. */
  addWithCompanions(source: string, wantedName: string, companions: readonly string[]): string {
    const sourceFolder = this.files.dirNameFrom(source);
    const folder = this.companionFolders.get(sourceFolder) ?? freeFileName('assets/models', this.taken);
    this.companionFolders.set(sourceFolder, folder);
    for (const companion of companions) {
      const path = `${folder}/${companion}`;
      const place = isAddress(sourceFolder)
        ? companion.split('/').map(encodeURIComponent).join('/')
        : companion;
      if (!this.taken.has(path.toLowerCase()))
        this.copy(`${sourceFolder}/${place}`, freeFileName(path, this.taken));
    }
    return this.add(source, `${folder}/${wantedName}`);
  }
  /** File systems name a file that they leave on the web by its whole address. Names of others may contain colons. */
  private staysThere(source: string): boolean {
    return /^data:/i.test(source) || (isAddress(source) && this.files.fileNameFrom(source) === source);
  }
  copy(source: string, path: string): string {
    const destination = this.prepare(path);
    if (!this.files.copyFile(source, destination) && this.files.fileExists(source)) throw writingFailed(path);
    return path;
  }

  /** Returns the absolute path of a file, and creates its parent folders. */
  private prepare(path: string): string {
    const wholePath = `${this.path.replace(/\/$/, '')}/${path}`;
    const folder = wholePath.slice(0, wholePath.lastIndexOf('/'));
    if (!this.folders.has(folder)) {
      this.folders.add(folder);
      this.files.mkDir(folder);
    }
    return wholePath;
  }
}

/** The game can't be exported. */
export class ExportError extends Error {
  override readonly name = 'ExportError';
}
/** The file system has already logged the reason. */
const writingFailed = (path: string) => new ExportError(`"${path}" of the game can't be written.`);

/** Some systems refuse these, whatever the extension. */
const deviceName = /^(con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i;

/** File systems take 255 characters, and a number may still be added. */
const longestName = 120;

/**
 * A file name without characters that have a meaning in URLs or paths. A long one keeps its end. Names in other scripts
 * stay apart whatever else is exported, since browsers keep files by their names. None starts with "_" or ".": some web
 * hosts leave such files out.
 */
export const safeFileName = (name: string): string =>
  name
    .replace(/[\u0080-\uffff]+/g, (text) => hashText(text).toString(36))
    .replace(/[^A-Za-z0-9._-]+/g, '_')
    .slice(-longestName)
    .replace(/\.+$/, '_')
    .replace(/^(?=[._]|$)/, 'x')
    .replace(deviceName, '$1_');
