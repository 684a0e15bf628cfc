import type { FileOperation } from '@app/channels';
import type { AbstractFileSystemJS, Project, VectorString } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { getAllResources } from '@editor/resources/getAllResources';
import { linkEmbeddedResources } from '@editor/resources/linkEmbeddedResources';
import { getProjectFolder } from '@editor/resources/localResourceFiles';
import {
  findCompanionsOnWeb,
  findModelCompanionFiles,
  getCompanionUrl,
  readCompanionNames,
} from '@editor/resources/modelCompanionFiles';
import { findUnconfirmedOutsideFiles } from '@editor/resources/outsideFiles';
import { makePauses, runInSlices } from '@foundation/async/timeSlices';
import { downloadToLocalFile } from '@foundation/files/downloadUrlsToLocalFiles';
import { getUrlFileName, type UrlFile } from '@foundation/files/urlPaths';
import { optionalRequire } from '@foundation/optionalRequire';
import { encodeInSteps } from '@foundation/text/encodeInSteps';

const getModules = () => ({ fs: optionalRequire('fs')!, path: optionalRequire('path')! });

/** In characters: longer strings cross IPC faster as bytes. */
const longText = 100_000;

/** What the exporter writes in this window. */
let temporaryFolder: string | undefined;
const temporaryFolderPrefix = 'VNTMP-';
let exportsCount = 0;

/** What can't be removed, as while a virus scanner reads it, goes when the window closes. */
export async function removeTemporaryFiles(paths: readonly string[]): Promise<void> {
  for (const path of paths)
    await getModules()
      .fs.promises.remove(path)
      .catch((error) => console.warn('Unable to remove a temporary file:', error));
}

/**
 * The local file system with the synchronous interface that the core library needs. An IPC call takes milliseconds and
 * an export makes hundreds, so reads are prefetched with `prepare` and writes are buffered until `applyChanges`.
 * Anything else still works, only more slowly.
 */
export class LocalFileSystem {
  /** The files that weren't written, by reason. A preview runs without them; an export fails. */
  readonly skipped = {
    missing: [] as string[],
    unconfirmed: [] as string[],
    /** Destinations that are resources of the project. */
    ofProject: [] as string[],
  };
  private readonly shouldDownload: (url: string) => boolean;
  /** Nothing is written before `applyChanges`, so that a refused export leaves the previous one intact. */
  private readonly holdChanges: boolean;
  /** What this window has written last, by path: the same texts aren't sent again. */
  private readonly writtenTexts: Map<string, string> | null;
  /** URLs by the file that they are to be downloaded to. */
  private readonly urlFiles = new Map<string, string>();
  private readonly listedFolders: string[] = [];
  /** By folder. An export looks for thousands of scripts in that of the extensions' code. */
  private readonly filesIn = new Map<string, Set<string>>();
  private readonly files = new Set<string>();
  private readonly texts = new Map<string, string>();
  private readonly leftOutFiles = new Set<string>();
  private readonly resourceFiles = new Set<string>();
  private readonly companionFiles = new Map<string, string[]>();
  private changes: FileOperation[] = [];
  private failure: Error | null = null;

  constructor({
    shouldDownload = () => false,
    holdChanges = false,
    writtenTexts = null,
  }: {
    shouldDownload?: (url: string) => boolean;
    holdChanges?: boolean;
    writtenTexts?: Map<string, string> | null;
  } = {}) {
    this.writtenTexts = writtenTexts;
    this.holdChanges = holdChanges;
    this.shouldDownload = shouldDownload;
  }

  /** Makes it without blocking the page, which a synchronous call does for as long as the browser opens a window. */
  async prepareTemporaryFolder(): Promise<void> {
    if (temporaryFolder) return;
    const folder = await optionalRequire('system')!.promises.claimTemporaryFolder(temporaryFolderPrefix);
    // Another export may have been faster.
    temporaryFolder ??= folder;
  }

  /** Prefetches the listings of some folders, and the content of some files. */
  async prepare(request: { folders: string[]; texts: string[] }): Promise<void> {
    const { files, texts } = await getModules().fs.promises.survey(request);
    const { normalize } = getModules().path;
    this.listedFolders.push(...request.folders.map((folder) => `${normalize(folder)}/`));
    for (const { path } of files) this.files.add(normalize(path));
    for (const [path, text] of Object.entries(texts)) this.texts.set(normalize(path), text);
  }

  /**
   * To call before every preview and export. Files that the user hasn't confirmed are logged and not copied, and the
   * textures that lie beside 3D models are looked up.
   */
  async prepareResources(project: Project): Promise<void> {
    await linkEmbeddedResources(project);
    await this.leaveOutUnconfirmedFiles(project);
    const { resolve } = getModules().path;
    const folder = getProjectFolder(project);
    const resources = getAllResources(project.getResourcesManager()).map(({ kind, file }) => ({
      kind,
      path: isURL(file) ? file : resolve(folder, file),
    }));
    for (const { path } of resources) this.resourceFiles.add(path);
    const paths = resources
      .flatMap(({ kind, path }) => (kind === 'model3D' ? path : []))
      .filter((path) => (isURL(path) ? this.shouldDownload(path) : !this.leftOutFiles.has(path)));
    await Promise.all(
      paths.map(async (path) =>
        this.companionFiles.set(
          path,
          isURL(path)
            ? await findCompanionsOnWeb(path, (url) => this.downloadCompanions(url))
            : await findModelCompanionFiles(path),
        ),
      ),
    );
  }

  /**
   * Only the main process may ask for files of the web that a project names: it refuses those in the user's own network.
   * They are downloaded again for the game, once it is known that they replace nothing there.
   */
  private async downloadCompanions(modelUrl: string): Promise<string[]> {
    await this.prepareTemporaryFolder();
    const { fs, path } = getModules();
    const folder = path.join(temporaryFolder!, `model-${++exportsCount}`);
    const file = path.join(folder, 'model.glb');
    try {
      await fs.promises.makeFolder(folder);
      await downloadToLocalFile(modelUrl, file);
      const names = await readCompanionNames(file);
      const found = await Promise.all(
        names.map((name, index) =>
          downloadToLocalFile(getCompanionUrl(modelUrl, name), path.join(folder, String(index))).then(
            () => [name],
            () => [],
          ),
        ),
      );
      return found.flat();
    } finally {
      await removeTemporaryFiles([folder]);
    }
  }

  private async leaveOutUnconfirmedFiles(project: Project): Promise<void> {
    for (const { resourceName, path, realPath } of await findUnconfirmedOutsideFiles(project)) {
      this.leftOutFiles.add(path);
      console.warn(
        `The resource "${resourceName}" is left out: ${realPath} is outside of the project's folder, and was not confirmed in the editor.`,
      );
    }
  }

  /** Adds a file to those of the exporter. */
  write(path: string, content: string): void {
    this.operations.writeToFile(path, content);
  }

  /** The files that are still to be written or downloaded. */
  getDestinations(): string[] {
    const written = this.changes.flatMap((change) => {
      if (change.type === 'write') return change.path;
      return change.type === 'copy' ? change.destination : [];
    });
    return [...written, ...this.urlFiles.keys()];
  }

  /** The files of the project's resources, with the textures that lie beside its models. */
  getResourceFiles(): string[] {
    const { dirname, join } = getModules().path;
    const companions = [...this.companionFiles].flatMap(([model, names]) =>
      isURL(model) ? [] : names.map((name) => join(dirname(model), name)),
    );
    return [...this.resourceFiles, ...companions].filter((path) => path && !isURL(path));
  }

  /**
   * The scripts that are still to be copied, except for those of the runtime and of resources, are written as they are now:
   * edits and previews write the code of extensions anew.
   */
  async holdExtensionsCode(): Promise<void> {
    const { fs, path } = getModules();
    const isCode = (source: string): boolean => {
      const file = path.normalize(source);
      return (
        file.endsWith('.js') &&
        !this.resourceFiles.has(file) &&
        !this.listedFolders.some((folder) => file.startsWith(folder))
      );
    };
    const sources = this.changes.flatMap((change) =>
      change.type === 'copy' && isCode(change.source) ? change.source : [],
    );
    if (sources.length === 0) return;
    const { texts } = await fs.promises.survey({ folders: [], texts: sources });
    this.changes = this.changes.map((change) => {
      const content = change.type === 'copy' ? texts[change.source] : undefined;
      return change.type === 'copy' && content !== undefined
        ? { type: 'write', path: change.destination, content }
        : change;
    });
  }

  /** The files that are still to be copied, and don't exist. */
  findMissingSources(): Promise<string[]> {
    const { fs, path } = getModules();
    const sources = this.changes.flatMap((change) => (change.type === 'copy' ? change.source : []));
    return fs.promises.findMissing(sources.filter((source) => !this.files.has(path.normalize(source))));
  }

  /**
   * Rejects when something couldn't be written. Missing source files are only logged: the game can run without them.
   */
  async applyChanges(): Promise<void> {
    const changes = this.changes;
    this.changes = [];
    if (changes.length > 0) await this.send(changes);
    const { failure } = this;
    this.failure = null;
    if (failure) throw failure;
  }

  /** Long texts are encoded without blocking the page. */
  private async send(changes: FileOperation[]): Promise<void> {
    const { apply } = getModules().fs.promises;
    const pause = makePauses();
    const operations: FileOperation[] = [];
    for (const change of changes) {
      if (this.isWritten(change)) operations.push({ type: 'keep', path: change.path });
      else if (!isLongText(change)) operations.push(change);
      else operations.push({ ...change, content: await runInSlices(encodeInSteps([change.content])) });
      await pause();
    }
    this.noteWrittenTexts(changes);
    const failures = await apply(operations).catch((error) => {
      // Nobody knows which of them were written.
      this.writtenTexts?.clear();
      throw error;
    });
    // Something else has removed or replaced them since.
    const isLost = ({ index }: { index: number }) => operations[index]?.type === 'keep';
    const lost = failures.filter(isLost).map(({ index }) => changes[index]!);
    this.noteFailures(
      changes,
      failures.filter((failure) => !isLost(failure)),
    );
    if (lost.length > 0) this.noteFailures(lost, await apply(lost.map(encodeLongText)));
  }

  private isWritten(change: FileOperation): change is TextFile {
    return isTextFile(change) && this.writtenTexts?.get(change.path) === change.content;
  }
  private noteWrittenTexts(changes: readonly FileOperation[]): void {
    const { writtenTexts } = this;
    if (!writtenTexts) return;
    for (const change of changes) {
      if (change.type === 'clearFolder')
        for (const path of writtenTexts.keys()) if (path.startsWith(change.path)) writtenTexts.delete(path);
      if (change.type === 'copy') writtenTexts.delete(change.destination);
      if (isTextFile(change)) writtenTexts.set(change.path, change.content);
    }
  }

  getAllUrlFilesIn(folder: string): UrlFile[] {
    const beginning = getModules().path.normalize(folder);
    return [...this.urlFiles].flatMap(([filePath, url]) =>
      filePath.startsWith(beginning) ? [{ url, filePath }] : [],
    );
  }

  getTemporaryFolder(): string {
    return this.operations.getTempDir();
  }

  /** Returns the path of a folder in this window's temporary folder. Each export has its own: others may still run. */
  makeEmptyTemporaryFolder(name: string): string {
    const folder = getModules().path.join(this.getTemporaryFolder(), `${name}-${++exportsCount}`);
    this.operations.mkDir(folder);
    this.operations.clearDir(folder);
    return folder;
  }

  /** The object to pass to the core library. The caller owns it. */
  makeAbstractFileSystem(): AbstractFileSystemJS {
    return Object.assign(new vn.AbstractFileSystemJS(), this.operations);
  }

  private readonly operations = {
    mkDir: (path: string): boolean => {
      if (isURL(path)) return false;
      this.changes.push({ type: 'makeFolder', path });
      return true;
    },
    dirExists: (path: string): boolean => isURL(path) || this.ask((fs) => fs.exists(path)),
    clearDir: (path: string): void => {
      this.forget(path);
      this.changes.push({ type: 'clearFolder', path });
    },
    getTempDir: (): string => {
      temporaryFolder ??= optionalRequire('system')!.claimTemporaryFolder(temporaryFolderPrefix);
      return temporaryFolder;
    },

    fileNameFrom: (path: string): string => {
      const { basename } = getModules().path;
      if (!isURL(path)) return basename(path);
      return this.shouldDownload(path) ? getUrlFileName(path) : path;
    },
    dirNameFrom: (path: string): string => getModules().path.dirname(path),
    isAbsolute: (path: string): boolean => isURL(path) || path === '' || path[0] === '/' || path[1] === ':',
    makeAbsolute: (path: string, base: string): string => {
      if (isURL(path)) return path;
      return isURL(base) ? `${base}/${path}` : getModules().path.resolve(base, path);
    },
    makeRelative: (path: string, base: string): string =>
      isURL(path) ? path : getModules().path.relative(base, path),

    copyFile: (source: string, destination: string): boolean => {
      const { normalize } = getModules().path;
      if (this.leftOutFiles.has(normalize(source))) {
        this.skipped.unconfirmed.push(source);
        return true;
      }
      if (source !== destination && this.resourceFiles.has(normalize(destination))) {
        this.skipped.ofProject.push(destination);
        return true;
      }
      const url = isURL(source) ? source : this.urlFiles.get(normalize(source));
      if (url === undefined) {
        if (source !== destination) this.changes.push({ type: 'copy', source, destination });
        this.files.add(normalize(destination));
        return true;
      }
      if (!this.shouldDownload(url)) return true;
      if (isURL(destination)) {
        console.error(`Destination can't be a URL in copyFile (from ${source} to ${destination}).`);
        return false;
      }
      this.urlFiles.set(normalize(destination), url);
      return true;
    },
    writeToFile: (path: string, content: string): boolean => {
      const { normalize } = getModules().path;
      if (this.resourceFiles.has(normalize(path))) {
        this.skipped.ofProject.push(path);
        return true;
      }
      this.changes.push({ type: 'write', path, content });
      this.files.add(normalize(path));
      this.texts.set(normalize(path), content);
      return true;
    },
    readFile: (path: string): string => {
      const known = this.texts.get(getModules().path.normalize(path));
      if (known !== undefined) return known;
      try {
        return this.ask((fs) => fs.readText(path));
      } catch (error) {
        console.error(`readFile(${path}) failed: ${error}`);
        return '';
      }
    },
    readDir: (path: string, extension: string): VectorString => {
      const paths = new vn.VectorString();
      try {
        if (!this.ask((fs) => fs.exists(path))) return paths;
        for (const { name } of this.ask((fs) => fs.readFolder(path)))
          if (name.toLowerCase().endsWith(extension.toLowerCase())) paths.push_back(`${path}/${name}`);
      } catch (error) {
        console.error(`readDir(${path},${extension.toUpperCase()}) failed: ${error}`);
      }
      return paths;
    },
    getCompanionFiles: (modelPath: string): string[] => this.companionFiles.get(modelPath) ?? [],
    fileExists: (path: string): boolean => {
      const file = getModules().path.normalize(path);
      if (this.urlFiles.has(file) || this.files.has(file)) return true;
      if (this.listedFolders.some((folder) => file.startsWith(folder))) return false;
      const { basename, dirname } = getModules().path;
      return this.findFilesIn(dirname(file)).has(basename(file));
    },
  };

  private findFilesIn(folder: string): Set<string> {
    const known = this.filesIn.get(folder);
    if (known) return known;
    const entries = this.ask((fs) => (fs.exists(folder) ? fs.readFolder(folder) : []));
    const files = new Set(entries.filter(({ isFile }) => isFile).map(({ name }) => name));
    this.filesIn.set(folder, files);
    return files;
  }

  /** Falls back to the disk, after flushing the buffered writes unless they are held. */
  private ask<Answer>(question: (fs: ReturnType<typeof getModules>['fs']) => Answer): Answer {
    const { fs } = getModules();
    const changes = this.holdChanges ? [] : this.changes.splice(0);
    this.noteWrittenTexts(changes);
    if (changes.length > 0) this.noteFailures(changes, fs.apply(changes.map(encodeLongText)));
    return question(fs);
  }

  private noteFailures(changes: FileOperation[], failures: { index: number; error: Error }[]): void {
    for (const { index, error } of failures) {
      const change = changes[index]!;
      const isSourceMissing = change.type === 'copy' && (error as NodeJS.ErrnoException).code === 'ENOENT';
      const names = change.type === 'copy' ? [change.source, change.destination] : [change.path];
      console.error(`${change.type}(${names.join(', ')}) failed: ${error}`);
      if (isSourceMissing) this.skipped.missing.push(change.source);
      else this.failure ??= error;
    }
  }

  private forget(folder: string): void {
    const beginning = `${getModules().path.normalize(folder)}/`;
    for (const file of this.files) if (file.startsWith(beginning)) this.files.delete(file);
    for (const file of this.texts.keys()) if (file.startsWith(beginning)) this.texts.delete(file);
    this.filesIn.clear();
  }
}

type TextFile = { type: 'write'; path: string; content: string };
const isTextFile = (change: FileOperation): change is TextFile =>
  change.type === 'write' && typeof change.content === 'string';

const isLongText = (change: FileOperation): change is TextFile =>
  isTextFile(change) && change.content.length > longText;

const encodeLongText = (change: FileOperation): FileOperation =>
  isLongText(change) ? { ...change, content: new TextEncoder().encode(change.content) } : change;
