import { isAddress } from '../analysis/resources/freeFileName';
import { generateSceneCode, makeSharedSheets } from '../generation/generateSceneCode';
import type { SharedSheet } from '../generation/SharedSheets';
import type { Resource } from '../model/resources/Resource';
import { DiagnosticReport } from '../project/DiagnosticReport';
import type { Project } from '../project/Project';
import { hashText } from '../serialization/hashText';
import type { JsonRecord } from '../serialization/json';
import {
  getFilesLoadedLater,
  getSharedScripts,
  oggDecoder,
  type RuntimeFeature,
} from '../tables/runtimeScripts';
import type { GameData } from '../tables/savedFormat';
import type { AbstractFileSystemJS } from './AbstractFileSystemJS';
import { ExportError, GameFolder, safeFileName } from './GameFolder';
import { makeGameData } from './gameData';
import { UsedParts } from './UsedParts';
import { findUsedResources } from './usedResources';

/** A hot reload reloads those whose hash has changed. */
export type ScriptFile = { path: string; hash: number };

type Sheet = Pick<SharedSheet, 'name' | 'code'>;

/** One export of a game: all that it writes into the folder that holds the game's page. */
export class GameExport {
  readonly folder: GameFolder;
  /** Those of the page. */
  readonly scripts: ScriptFile[] = [];
  /** By the name of their scene: the game loads them when it needs them. */
  readonly sceneScripts: Record<string, ScriptFile[]> = {};
  parts?: UsedParts;

  constructor(
    readonly project: Project,
    private readonly files: AbstractFileSystemJS,
    /** The folder or the URL that holds the runtime's files. */
    private readonly runtime: string,
    folder: string,
  ) {
    this.folder = new GameFolder(files, folder);
  }

  /** Turns the events into scripts, and adds these with all that they need, in the order of the page. */
  addScripts(features: Iterable<RuntimeFeature>, hashOf: (includeFile: string) => number = () => 0): void {
    const scenes = this.generateScenes();
    const wanted = new Set(features);
    const parts = new UsedParts(
      this.project,
      scenes.flatMap(({ includeFiles }) => [...includeFiles]),
      { isInGameEdition: wanted.has('inGameEditor') },
    );
    this.parts = parts;

    if (parts.isInThreeDimensions()) wanted.add('threeDimensions');
    if (wanted.has('gameplayTests')) parts.addGameplayTestHelpers();
    const includeFiles = [...parts.includeFiles];
    const isOfRuntime = (path: string) => !this.files.isAbsolute(path);
    const ofRuntime = includeFiles.filter(isOfRuntime).map((path) => `${path}.js`);

    for (const path of getSharedScripts(wanted)) this.addOfRuntime(path);
    this.addSourceFiles('first');
    for (const path of ofRuntime) this.addOfRuntime(path);
    for (const path of includeFiles.filter((path) => !isOfRuntime(path)))
      this.addGenerated(path, hashOf(path));
    const sheets = new Set<Sheet>(scenes.flatMap((scene) => [...scene.sheets, scene]));
    const scripts = new Map(Array.from(sheets, (sheet) => [sheet, this.writeSheet(sheet)]));
    for (const scene of scenes)
      this.sceneScripts[scene.name] = [...scene.sheets, scene].map((sheet) => scripts.get(sheet)!);
    this.addSourceFiles('last');
    for (const path of [...parts.requiredFiles, ...ofRuntime.flatMap(getFilesLoadedLater)])
      this.copyOfRuntime(path);
  }

  /** Known once the scripts are added. */
  uses(extension: string): boolean {
    return this.parts?.getExtensions().some(({ name }) => name === extension) ?? false;
  }

  private writeSheet({ name, code }: Sheet): ScriptFile {
    // Users may give names that are too long for a file.
    const path = `scenes/${safeFileName(name.slice(0, 100))}.js`;
    return { path: this.folder.write(path, code), hash: hashText(code) };
  }
  private generateScenes() {
    const { layouts, diagnosticReport } = this.project;
    diagnosticReport.reports.length = 0;
    const shared = makeSharedSheets(this.project);
    return layouts.map((layout) => {
      const report = new DiagnosticReport(layout.name);
      diagnosticReport.reports.push(report);
      return { name: layout.name, ...generateSceneCode(this.project, layout, report, shared) };
    });
  }
  private addOfRuntime(path: string): void {
    this.scripts.push({ path: this.copyOfRuntime(path), hash: 0 });
  }
  /** Returns the path by which the game loads it. */
  copyOfRuntime(path: string): string {
    const source = `${this.runtime}/Runtime/${path}`;
    if (!this.files.fileExists(source)) throw new ExportError(`The game runtime has no file "${path}".`);
    return this.folder.add(source, path);
  }
  /** A function without code lacks its script: the game reports that when it is called. Those with a hash were written. */
  private addGenerated(source: string, hash: number): void {
    if (hash !== 0 || this.files.fileExists(source)) {
      const name = safeFileName(source.slice(source.search(/[^/\\]*$/)));
      // Some web hosts take a folder "functions" for code of the server, and leave it out.
      this.scripts.push({ path: this.folder.add(source, `code/${name}`), hash });
    } else console.warn(`The game lacks the script "${source}" of an extension, which isn't there.`);
  }
  /** Scripts that the authors of extensions wrote, for games that use these. */
  private addSourceFiles(position: 'first' | 'last'): void {
    const used = new Set(this.parts?.getExtensions().map(({ name }) => name));
    for (const { name, sourceFiles } of this.project.extensions)
      for (const { includePosition, resourceName } of used.has(name) ? sourceFiles.items : []) {
        const resource = this.project.resources.getResource(resourceName);
        if (resource.file && includePosition === position)
          this.scripts.push({ path: this.addResourceFile(resource), hash: 0 });
      }
  }

  /** A script of the desktop shell, where there is one. */
  addShellScript(source: string): void {
    if (source && this.files.fileExists(source))
      this.scripts.unshift({ path: this.folder.add(source, 'shell.js'), hash: 0 });
  }

  private findSource(file: string): string {
    return this.files.makeAbsolute(file, this.files.dirNameFrom(this.project.getProjectFile()));
  }
  /** Files kept by a browser have no file extension of their own. */
  private getFileName(resource: Resource, source: string): string {
    const fileName = this.files.fileNameFrom(source);
    return /\.[^./]+$/.test(fileName) ? fileName : resource.name + getNotedExtension(resource);
  }
  private addResourceFile(resource: Resource): string {
    const source = this.findSource(resource.file);
    const wanted = this.getFileName(resource, source);
    const companions = this.files.getCompanionFiles?.(source) ?? [];
    return companions.length > 0
      ? this.folder.addWithCompanions(source, safeFileName(wanted), companions)
      : this.folder.add(source, `assets/${safeFileName(wanted)}`);
  }

  /** Copies an image to where other programs look for it. They tell its format by the extension, which is added. */
  copyImage(name: string, folder: GameFolder, path: string): string {
    const resource = this.project.resources.getResource(name);
    const source = this.findSource(resource.file);
    const [extension = '.png'] = /\.\w+$/.exec(this.getFileName(resource, source)) ?? [];
    return folder.copy(source, path + extension.toLowerCase());
  }

  /** Copies the resource files, and returns the matching game data. */
  makeData(options?: { isInGameEdition: boolean }): ReturnType<typeof makeGameData> {
    const resources = findUsedResources(this.project, options);
    const names = new Set([
      ...resources.everywhere,
      ...[...resources.inScenes.values(), ...resources.ofObjects.values()].flatMap((some) => [...some]),
    ]);
    const files = new Map<string, string>();
    for (const resource of this.project.resources.resources) {
      const { name, file } = resource;
      if (file && names.has(name)) files.set(name, this.addResourceFile(resource));
    }
    if ([...files.values()].some((file) => /\.ogg$/i.test(file))) this.copyOfRuntime(oggDecoder);
    // Without scripts, it isn't known which extensions the game uses.
    const extensions = this.parts?.getExtensions() ?? this.project.getCurrentPlatform().extensions;
    return makeGameData(this.project, resources, files, new Set(extensions.map(({ name }) => name)));
  }

  /** Adds the files with which the in-game editor shows objects that a game doesn't draw. */
  addInGameEditorResources({ resources, usedResources }: ReturnType<typeof makeGameData>): void {
    for (const { objects } of this.project.getCurrentPlatform().extensions)
      for (const { inGameEditorResources } of objects.values())
        for (const { resourceName: name, kind, filePath } of inGameEditorResources) {
          resources.resources.push({ name, kind, file: this.copyOfRuntime(filePath) });
          usedResources.push({ name });
        }
  }

  writeData(data: GameData): void {
    this.folder.write('data.js', `vnrt.projectData = ${JSON.stringify(data)};\n`);
  }

  /**
   * Writes the game's page, and how the game starts in it.
   *
   * @param version a cache buster appended to the paths of the game's own scripts
   */
  writePage(options: JsonRecord, template = 'index.html', version = ''): void {
    const page = this.readTemplate(template);
    this.folder.write('options.js', `vnrt.runtimeGameOptions = ${JSON.stringify(options)};\n`);
    const tags = [...this.scripts.map(({ path }) => path), 'data.js', 'options.js'].map(
      (path) => `<script src="${escapeHtml(path)}${isAddress(path) ? '' : version}"></script>`,
    );
    this.folder.write(
      'index.html',
      page
        .replace('<!--GAME_NAME-->', () => escapeHtml(this.project.getName()))
        .replace('<!--SCRIPTS-->', () => tags.join('\n    ')),
    );
  }
  readTemplate(path: string): string {
    const text = this.files.readFile(`${this.runtime}/Runtime/${path}`);
    if (!text) throw new ExportError(`The game runtime has no file "${path}".`);
    return text;
  }
}

/** Without it, a server doesn't know the type of the file, and browsers refuse an SVG image. */
function getNotedExtension(resource: Resource): string {
  const { extension } = resource.parseMetadata();
  return typeof extension === 'string' && /^\.\w+$/.test(extension) && !resource.name.endsWith(extension)
    ? extension
    : '';
}

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
export const escapeHtml = (text: string): string => text.replace(/[&<>"]/g, (sign) => escapes[sign] ?? sign);
