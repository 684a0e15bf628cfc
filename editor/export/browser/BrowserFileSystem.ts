/*
 * Keeps the files of an export in two maps: texts by path, and URLs by the path that they are to
 * be downloaded to. prepareResources has to finish first, because the operations handed to the
 * core library answer at once and can't wait for the web. The library then copies and writes
 * through those operations, which work on the maps of this one instance. Afterwards the caller
 * collects the result by path prefix, and finds in missingFiles the sources that were not found.
 */
import type { AbstractFileSystemJS, Project, VectorString } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { getAllResources } from '@editor/resources/getAllResources';
import { linkEmbeddedResources } from '@editor/resources/linkEmbeddedResources';
import { findCompanionsOnWeb, requestCompanions } from '@editor/resources/modelCompanionFiles';
import { runInPool } from '@foundation/async/runInPool';
import { getUrlFileName, type UrlFile } from '@foundation/files/urlPaths';
import type { TextFile } from '@foundation/files/zipArchives';
import { basename, dirname, normalize, relative, resolve } from 'pathe';

const mostModelsAtOnce = 6;

/** A file system in memory, for the exporter. Copies of URLs are only recorded, to be downloaded afterwards. */
export class BrowserFileSystem {
  /** Sources of copies that are neither URLs nor files here. */
  readonly missingFiles: string[] = [];
  readonly clearedFolders: string[] = [];
  /**
   * Paths from the constructor are kept as given, while copies and writes are stored under
   * normalized paths. fileExists normalizes what it is asked for, so the initial paths have to be
   * normalized already to be found.
   */
  private readonly texts: Map<string, string>;
  /** URLs by the file that they are to be downloaded to. */
  private readonly urls = new Map<string, string>();
  private readonly companionFiles = new Map<string, string[]>();

  constructor({ textFiles }: { textFiles: readonly TextFile[] }) {
    this.texts = new Map(textFiles.map(({ filePath, text }) => [filePath, text]));
  }

  /** To call before every preview and export: looks up the textures that lie beside 3D models on the web. */
  async prepareResources(project: Project): Promise<void> {
    await linkEmbeddedResources(project);
    // Models that are not at a URL are left out, so getCompanionFiles answers with an empty list
    // for them.
    const models = getAllResources(project.getResourcesManager()).filter(
      (resource) => resource.getKind() === 'model3D' && isURL(resource.getFile()),
    );
    // Each is in memory as a whole for a moment.
    await runInPool(models, mostModelsAtOnce, async ({ file }) => {
      this.companionFiles.set(file, await findCompanionsOnWeb(file, requestCompanions));
    });
  }

  /**
   * Compares plain strings: "/export" would also match "/exports/a.js", so end the prefix with a
   * slash to mean one folder. The result is a new array, which lets clearDir delete from the map
   * while it loops.
   */
  getAllTextFilesIn(prefix: string): TextFile[] {
    return [...this.texts].flatMap(([filePath, text]) =>
      filePath.startsWith(prefix) ? { filePath, text } : [],
    );
  }

  getAllUrlFilesIn(prefix: string): UrlFile[] {
    return [...this.urls].flatMap(([filePath, url]) =>
      filePath.startsWith(prefix) ? { filePath, url } : [],
    );
  }

  /** The object to pass to the core library. The caller owns it. */
  makeAbstractFileSystem(): AbstractFileSystemJS {
    // The operations are arrow functions, so they keep this instance as their "this" after being
    // assigned to another object. Objects made by several calls share the same files.
    return Object.assign(new vn.AbstractFileSystemJS(), this.operations);
  }

  private readonly operations = {
    // Folders exist only as the beginnings of paths, so there is nothing to create or to look up.
    mkDir: () => true,
    dirExists: () => true,
    clearDir: (path: string): boolean => {
      this.clearedFolders.push(path);
      for (const { filePath } of this.getAllTextFilesIn(path)) this.texts.delete(filePath);
      return true;
    },
    getTempDir: () => '/browser-file-system-tmp-dir',

    fileNameFrom: (path: string): string => (isURL(path) ? getUrlFileName(path) : basename(path)),
    // Normalizing would break the two slashes of a URL.
    dirNameFrom: (path: string): string => (isURL(path) ? path.replace(/\/[^/]*$/, '') : dirname(path)),
    isAbsolute: (path: string): boolean => isURL(path) || path.startsWith('/'),
    // With the base "game", "img/a.png" becomes "/game/img/a.png". A base that is a URL is only
    // joined with a slash, so ".." in the path stays.
    makeAbsolute: (path: string, base: string): string => {
      if (isURL(path)) return path;
      return isURL(base) ? `${base}/${path}` : resolve('/', base, path);
    },
    makeRelative: (path: string, base: string): string => {
      if (!isURL(path)) return relative(base, path);
      return path.startsWith(base) ? path.slice(base.length) : path;
    },

    copyFile: (source: string, destination: string): boolean => {
      if (isURL(destination)) {
        console.error(`Destination can't be a URL in copyFile (from ${source} to ${destination}).`);
        return false;
      }
      // A source can be a file that was itself copied from a URL. Its URL is then recorded for the
      // new destination too, so chained copies lead to the same download.
      const url = isURL(source) ? source : this.urls.get(source);
      const text = this.texts.get(source);
      if (url !== undefined) this.urls.set(normalize(destination), url);
      else if (text !== undefined) this.texts.set(normalize(destination), text);
      else {
        console.error(`File not found in copyFile (from ${source} to ${destination}).`);
        this.missingFiles.push(source);
        return false;
      }
      return true;
    },
    writeToFile: (path: string, text: string): boolean => {
      this.texts.set(normalize(path), text);
      return true;
    },
    // Only texts can be read. A file recorded as a URL has no content here, and gives an empty
    // string like an unknown path.
    readFile: (path: string): string => {
      if (!this.texts.has(path)) console.error(`Unknown file ${path}, returning an empty string`);
      return this.texts.get(path) ?? '';
    },
    // Lists the recorded URL copies whatever the folder, without the texts. Case is ignored:
    // ".png" also finds "A.PNG".
    readDir: (_path: string, extension: string): VectorString => {
      const paths = new vn.VectorString();
      for (const path of this.urls.keys())
        if (path.toLowerCase().endsWith(extension.toLowerCase())) paths.push_back(path);
      return paths;
    },
    getCompanionFiles: (modelUrl: string): string[] => this.companionFiles.get(modelUrl) ?? [],
    // A URL counts as existing without any request, so a dead one only shows up when it is
    // downloaded.
    fileExists: (path: string): boolean =>
      isURL(path) || this.texts.has(normalize(path)) || this.urls.has(normalize(path)),
  };
}
