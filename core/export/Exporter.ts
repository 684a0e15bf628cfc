import { BoundObject } from '../binding/BoundObject';
import type { Project } from '../project/Project';
import type { JsonRecord } from '../serialization/json';
import type { SerializerElement } from '../serialization/SerializerElement';
import { isLifecycleFunction } from '../tables/lifecycleFunctions';
import type { RuntimeFeature } from '../tables/runtimeScripts';
import type { AbstractFileSystemJS } from './AbstractFileSystemJS';
import type { ExportOptions } from './ExportOptions';
import { GameExport } from './GameExport';
import { ExportError, GameFolder } from './GameFolder';
import { type GameDataParts, joinGameData } from './gameData';
import type { PreviewExportOptions } from './PreviewExportOptions';
import { packages } from './packages';
import { type PreparedGame, prepareGameAtOnce } from './prepareGame';

/** Exports playable games: previews, folders for web servers, and projects for packaging tools. */
export class Exporter extends BoundObject {
  /** The last preview, reused for hot reloads. */
  private exported?: {
    readonly project: Project;
    readonly data: GameDataParts;
    readonly scripts: JsonRecord;
  };

  /**
   * @param runtimeRoot the folder or the URL in which the runtime's folder `Runtime` is
   * @param prepared the project's game, if it has not changed since
   */
  constructor(
    private readonly files: AbstractFileSystemJS,
    private readonly runtimeRoot: string,
    private readonly prepared?: PreparedGame,
  ) {
    super();
    files.assertComplete();
  }

  /** The code of a preview always is in its own folder, which is the one that callers give here. */
  setCodeOutputDirectory(_folder: string): void {}

  // --- Previews

  /** Throws when the preview can't be written. */
  exportProjectForPreview(options: PreviewExportOptions): boolean {
    const { project, folder, shouldClearExportFolder } = options;
    if (shouldClearExportFolder) this.files.clearDir(folder);
    const isInGameEdition = [...featuresOf(options)].includes('inGameEditor');
    const prepared = this.prepared ?? prepareGameAtOnce(project, { isInGameEdition });
    const game = new GameExport(project, this.files, this.runtimeRoot, folder, prepared);
    game.addScripts(featuresOf(options), (path) => options.getIncludeFileHash(path));
    game.addShellScript(options.desktopShellRemoteRequirePath);
    const data = game.makeData();
    if (isInGameEdition) game.addInGameEditorResources(data);
    game.writeDataInParts(data);
    const { scripts: scriptFiles, sceneScripts, dataScripts } = game;
    const lifecycleFunctions = findLifecycleFunctions(project);
    this.exported = {
      project,
      data,
      scripts: { scriptFiles, sceneScripts, dataScripts, lifecycleFunctions },
    };
    game.writePage(
      this.gameOptionsOf(options),
      'index.html',
      options.cacheBurst ? `?version=${options.cacheBurst}` : '',
    );
    return true;
  }
  exportProjectForCanvasPreview(options: PreviewExportOptions): boolean {
    return this.exportProjectForPreview(options);
  }

  /** The data for a running preview of the project. */
  serializeProjectData(project: Project, options: PreviewExportOptions, element: SerializerElement): void {
    if (this.exported?.project !== project) this.exportProjectForPreview(options);
    element.setPlain(JSON.parse(joinGameData(this.exported!.data)) as JsonRecord);
  }
  serializeRuntimeGameOptions(options: PreviewExportOptions, element: SerializerElement): void {
    element.setPlain(this.gameOptionsOf(options));
  }
  private gameOptionsOf(options: PreviewExportOptions): JsonRecord {
    return { ...options.getGameOptions(), ...this.exported?.scripts };
  }

  // --- Whole games

  /** False when the game can't be written. */
  exportWholeProject(options: ExportOptions): boolean {
    const { project, folder, target = 'web', fallbackAuthor, playServiceUrl, platformUrl } = options;
    const { gameFolder, page, finish } = packages[target];
    const wholeFolder = folder.replace(/\/$/, '') + gameFolder;
    const prepared = this.prepared ?? prepareGameAtOnce(project);
    const game = new GameExport(project, this.files, this.runtimeRoot, wholeFolder, prepared);
    const hasAuthor = project.authorIds.items.length > 0;
    try {
      game.addScripts([]);
      game.writeData(game.makeData());
      const gameOptions = {
        sceneScripts: game.sceneScripts,
        ...(fallbackAuthor && !hasAuthor && { fallbackAuthor }),
        ...(playServiceUrl && game.uses('Multiplayer') && { playServiceUrl }),
        ...(platformUrl && game.uses('Blockchain') && { platformUrl }),
      };
      // Web hosts may let browsers keep scripts for long, but not the page.
      game.writePage(gameOptions, page, `?version=${Date.now()}`);
      finish(game, new GameFolder(this.files, folder));
      return true;
    } catch (error) {
      if (!(error instanceof ExportError)) throw error;
      console.error(error.message);
      return false;
    }
  }
  exportWholeCanvasProject(options: ExportOptions): boolean {
    return this.exportWholeProject(options);
  }
  exportWholePixiProject(options: ExportOptions): boolean {
    return this.exportWholeProject(options);
  }
}

/** Those of extensions, by the names of these. */
const findLifecycleFunctions = ({ extensions }: Project): Record<string, string[]> =>
  Object.fromEntries(
    extensions.map(({ name, eventsFunctions: { functions } }) => [
      name,
      functions.map((each) => each.name).filter((each) => isLifecycleFunction('extension', each)),
    ]),
  );

function featuresOf(options: PreviewExportOptions): RuntimeFeature[] {
  const { debuggerConnection, isInGameEdition } = options.getGameOptions();
  const features: RuntimeFeature[] = debuggerConnection ? ['debugger'] : [];
  if (isInGameEdition) features.push('inGameEditor', 'threeDimensions');
  // Gameplay test previews are only recognisable by their folder.
  if (/gameplay-test-preview\/?$/.test(options.folder)) features.push('gameplayTests');
  return features;
}
