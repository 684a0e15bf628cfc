import { isAddress } from '../analysis/resources/freeFileName';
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
import type { AbstractFileSystemJS } from './AbstractFileSystemJS';
import { ExportError, GameFolder, safeFileName } from './GameFolder';
import { type GameDataParts, joinGameData, makeCommonData } from './gameData';
import type { PreparedGame } from './prepareGame';
import { UsedParts } from './UsedParts';

/** A hot reload reloads those whose hash has changed. */
export type ScriptFile = { path: string; hash: number };
type DataScript = ScriptFile & { name: string };

type Sheet = Pick<SharedSheet, 'name' | 'code' | 'hash'>;

/** One export of a game: all that it writes into the folder that holds the game's page. */
export class GameExport {
  readonly folder: GameFolder;
  /** Those of the page. */
  readonly scripts: ScriptFile[] = [];
  /** By the name of their scene: the game loads them when it needs them. */
  readonly sceneScripts: Record<string, ScriptFile[]> = {};
  /** What holds the data, if it is in several scripts. */
  readonly dataScripts: DataScript[] = [];
  parts?: UsedParts;
  private readonly projectFolder: string;

  constructor(
    readonly project: Project,
    private readonly files: AbstractFileSystemJS,
    /** The folder or the URL that holds the runtime's files. */
    private readonly runtime: string,
    folder: string,
    private readonly prepared: PreparedGame,
  ) {
    this.folder = new GameFolder(files, folder);
    this.projectFolder = files.dirNameFrom(project.getProjectFile());
  }

  /** Turns the events into scripts, and adds these with all that they need, in the order of the page. */
  addScripts(features: Iterable<RuntimeFeature>, hashOf: (includeFile: string) => number = () => 0): void {
    const { scenes } = this.prepared;
    this.project.diagnosticReport.reports.splice(
      0,
      Infinity,
      ...scenes.map(({ name, problems }) => new DiagnosticReport(name, problems)),
    );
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
    /** By name: scenes share them. */
    const shared = new Map<string, ScriptFile>();
    for (const scene of scenes) {
      const scripts = scene.sheets.map(({ sheet }) => {
        const script = shared.get(sheet.name) ?? this.writeSheet(sheet);
        shared.set(sheet.name, script);
        return script;
      });
      this.sceneScripts[scene.name] = [...scripts, this.writeSheet(scene)];
    }
    this.addSourceFiles('last');
    for (const path of [...parts.requiredFiles, ...ofRuntime.flatMap(getFilesLoadedLater)])
      this.copyOfRuntime(path);
  }

  /** Known once the scripts are added. */
  uses(extension: string): boolean {
    return this.parts?.getExtensions().some(({ name }) => name === extension) ?? false;
  }

  private writeSheet({ name, code, hash }: Sheet): ScriptFile {
    // Users may give names that are too long for a file.
    const path = `scenes/${safeFileName(name.slice(0, 100))}.js`;
    return { path: this.folder.write(path, code), hash };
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
    return this.files.makeAbsolute(file, this.projectFolder);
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

  /** Copies the resource files, and returns the matching game data. The scripts come before: they tell what is used. */
  makeData(): GameDataParts {
    const { resources, data } = this.prepared;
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
    const extensions = new Set(this.parts?.getExtensions().map(({ name }) => name));
    return { game: makeCommonData(this.project, resources, files, extensions), scenes: data };
  }

  /** Adds the files with which the in-game editor shows objects that a game doesn't draw. */
  addInGameEditorResources({ game: { resources, usedResources } }: GameDataParts): void {
    for (const { objects } of this.project.getCurrentPlatform().extensions)
      for (const { inGameEditorResources } of objects.values())
        for (const { resourceName: name, kind, filePath } of inGameEditorResources) {
          resources.resources.push({ name, kind, file: this.copyOfRuntime(filePath) });
          usedResources.push({ name });
        }
  }

  writeData(data: GameDataParts): void {
    this.folder.write('data.js', `vnrt.projectData = ${joinGameData(data)};\n`);
  }
  /** The same in several scripts, of which an update loads those that have changed. */
  writeDataInParts({ game, scenes }: GameDataParts): void {
    const script = `vnrt.registerGameData("game", ${JSON.stringify(game)});\n`;
    this.dataScripts.push({
      name: 'game',
      path: this.folder.write('data.js', script),
      hash: hashText(script),
    });
    for (const { kind, name, script, hash } of scenes) {
      const path = this.folder.write(`data/${safeFileName(name.slice(0, 100))}.js`, script);
      this.dataScripts.push({ name: `${kind}/${name}`, path, hash });
    }
  }

  /**
   * Writes the game's page, and how the game starts in it.
   *
   * @param version a cache buster appended to the paths of the game's own scripts
   */
  writePage(options: JsonRecord, template = 'index.html', version = ''): void {
    const page = this.readTemplate(template);
    const joined = 'vnrt.projectData = vnrt.joinGameData(vnrt.runtimeGameOptions.dataScripts);\n';
    this.folder.write(
      'options.js',
      `vnrt.runtimeGameOptions = ${JSON.stringify(options)};\n${this.dataScripts.length > 0 ? joined : ''}`,
    );
    const data = this.dataScripts.length > 0 ? this.dataScripts.map(({ path }) => path) : ['data.js'];
    const tags = [...this.scripts.map(({ path }) => path), ...data, 'options.js'].map(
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
