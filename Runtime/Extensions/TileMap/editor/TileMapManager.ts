import type { Project } from '@core/library';
import type { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import { type EditableTileMap, maxCellCount } from '../internal/EditableTileMap';
import { inflateTileLayer } from '../internal/inflate';
import { type EmbeddedResources, readTileMapFiles, type TileMapFiles } from '../internal/readTileMapFiles';

export interface LoadedTileMap {
  /** Undefined while it loads, null when it can't be read. Shared: never change it. */
  map?: EditableTileMap | null;
  /** Why it can't be read. */
  problem?: string;
  readonly embedded: EmbeddedResources;
  readonly settled: Promise<void>;
}

/** Of all maps of a project, which take 512 MB then. Small files can unpack to as many. */
const mostCells = 8 * maxCellCount;

const managers = new WeakMap<Project, TileMapManager>();

/** Loads the Tiled and LDtk maps of a project for the scene editor, each once. */
export class TileMapManager {
  private readonly maps = new Map<string, LoadedTileMap>();

  private constructor(private readonly project: Project) {}
  static getManager(project: Project): TileMapManager {
    if (!managers.has(project)) managers.set(project, new TileMapManager(project));
    return managers.get(project)!;
  }

  getOrLoadTileMap(loader: typeof CanvasResourcesLoader, files: TileMapFiles): LoadedTileMap {
    const { tilemapJsonFile, tilesetJsonFile, levelIndex } = files;
    const [map, tileset] = [tilemapJsonFile, tilesetJsonFile].map((name) =>
      this.project.getResourcesManager().findResource(name),
    );
    const key = JSON.stringify([
      tilemapJsonFile,
      tilesetJsonFile,
      levelIndex,
      map?.file,
      map?.metadata,
      tileset?.file,
    ]);
    const known = this.maps.get(key);
    if (known) return known;

    const embedded = readEmbeddedResources(map?.metadata);
    const loaded: LoadedTileMap = {
      embedded,
      settled: this.read(loader, files, embedded).then(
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
  }

  private async read(
    loader: typeof CanvasResourcesLoader,
    files: TileMapFiles,
    embedded: EmbeddedResources,
  ): Promise<EditableTileMap | null> {
    if (!files.tilemapJsonFile) return null;
    const reading = readTileMapFiles(files, embedded, inflateTileLayer);
    let step = reading.next();
    while (!step.done) step = reading.next(await loader.getResourceJsonData(this.project, step.value));
    const loadedCount = [...this.maps.values()].reduce((sum, { map }) => sum + (map?.getCellCount() ?? 0), 0);
    if (loadedCount + step.value.getCellCount() > mostCells)
      throw new Error('The tile maps of this project are too large for the editor together.');
    return step.value;
  }
}

function readEmbeddedResources(metadata: string | undefined): EmbeddedResources {
  try {
    return JSON.parse(metadata || '{}').embeddedResourcesMapping ?? {};
  } catch (error) {
    console.warn('Malformed metadata in a tilemap object:', error);
    return {};
  }
}
