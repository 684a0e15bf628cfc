import type { Project } from '@core/library';
import type { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import { readEmbeddedResources } from '../../editor/readEmbeddedResources';
import { type EditableTileMap, maxCellCount } from '../internal/EditableTileMap';
import { inflateTileLayer } from '../internal/inflate';
import { bytesPerTile, type Inflate } from '../internal/readTiledMap';
import { type EmbeddedResources, readTileMapFiles, type TileMapFiles } from '../internal/readTileMapFiles';

export interface LoadedTileMap {
  /** Undefined while it loads, null when it can't be read. Shared: never change it. */
  map?: EditableTileMap | null;
  /** Why it can't be read. */
  problem?: string;
  readonly settled: Promise<void>;
}

/** The limit for all maps of a project, which take 512 MB then. Small files can unpack to as many. */
const mostCells = 8 * maxCellCount;

const managers = new WeakMap<Project, TileMapManager>();

/** Loads the Tiled and LDtk maps of a project for the scene editor, each once. */
export class TileMapManager {
  private readonly maps = new Map<string, LoadedTileMap>();
  /** The cells of all these maps. What damaged ones unpacked to counts too, since reading them takes as long. */
  private cellCount = 0;

  private constructor(private readonly project: Project) {}
  static getManager(project: Project): TileMapManager {
    if (!managers.has(project)) managers.set(project, new TileMapManager(project));
    return managers.get(project)!;
  }

  getOrLoadTileMap(loader: typeof CanvasResourcesLoader, files: TileMapFiles): LoadedTileMap {
    const { tilemapJsonFile, tilesetJsonFile, levelIndex } = files;
    const names = [
      tilemapJsonFile,
      tilesetJsonFile,
      // Its own tilesets name images, too.
      ...Object.values(this.getEmbeddedResources(tilemapJsonFile)),
    ];
    const resources = names.map((name) => this.project.getResourcesManager().findResource(name));
    const key = JSON.stringify([levelIndex, names, resources.map((each) => [each?.file, each?.metadata])]);
    const known = this.maps.get(key);
    if (known) return known;

    const loaded: LoadedTileMap = {
      settled: this.read(loader, files).then(
        (read) => {
          loaded.map = read;
        },
        (error) => {
          console.error('Unable to load a Tilemap JSON data: ', error);
          loaded.map = null;
          loaded.problem = error instanceof Error ? error.message : String(error);
        },
      ),
    };
    this.maps.set(key, loaded);
    return loaded;
  }
  clearCaches(): void {
    this.maps.clear();
    this.cellCount = 0;
  }

  private async read(
    loader: typeof CanvasResourcesLoader,
    files: TileMapFiles,
  ): Promise<EditableTileMap | null> {
    if (!files.tilemapJsonFile) return null;
    const reading = readTileMapFiles(files, this.getEmbeddedResources, this.inflate);
    let step = reading.next();
    let countBefore = this.cellCount;
    while (!step.done) {
      const data = await loader.getResourceJsonData(this.project, step.value);
      countBefore = this.cellCount;
      step = reading.next(data);
    }
    this.cellCount = countBefore;
    this.claimCells(step.value.getCellCount());
    return step.value;
  }

  private readonly getEmbeddedResources = (name: string): EmbeddedResources =>
    readEmbeddedResources(this.project, name);
  private readonly inflate: Inflate = (bytes, compression, size) => {
    this.claimCells(size / bytesPerTile);
    return inflateTileLayer(bytes, compression, size);
  };

  /** At once, since many objects may wait for the same file. */
  private claimCells(count: number): void {
    if (this.cellCount + count > mostCells)
      throw new Error('The tile maps of this project are too large for the editor together.');
    this.cellCount += count;
  }
}
