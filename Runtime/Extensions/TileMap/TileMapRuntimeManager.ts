import { type ResourceManager, reportError } from '@runtime/engine';
import { TileMapHelper } from './helper/TileMapHelper';
import type { EditableTileMap } from './internal/EditableTileMap';
import type { TileMapFiles } from './internal/readTileMapFiles';
import { inflateTileLayer } from './zlib-inflate';

interface ReadMap {
  readonly map: EditableTileMap | null;
  /** What it was read from, by resource: a file that is loaded again has another JSON. */
  readonly sources: ReadonlyMap<string, Source>;
}

interface Source {
  readonly data: unknown;
  /** Names the resources that it refers to. */
  readonly metadata: string | undefined;
}

const getSource = (resources: ResourceManager, name: string): Source => ({
  data: resources.json.get(name),
  metadata: resources.find(name)?.metadata,
});

/** By the JSON of their map file, so that they are freed with it. */
const readMaps = new WeakMap<object, Map<string, ReadMap>>();

function read(resources: ResourceManager, files: TileMapFiles): ReadMap {
  const sources = new Map<string, Source>();
  const getEmbeddedResources = (name: string) => resources.getEmbeddedResources(name);
  try {
    const reading = TileMapHelper.readTileMapFiles(files, getEmbeddedResources, inflateTileLayer);
    let step = reading.next();
    while (!step.done) {
      const source = getSource(resources, step.value);
      const { data } = source;
      sources.set(step.value, source);
      if (data === undefined) throw new Error(`The file "${step.value}" is missing.`);
      step = reading.next(data);
    }
    const { problem } = step.value;
    if (problem) reportError(`The tile map "${files.tilemapJsonFile}" lacks layers. ${problem}`);
    return { map: step.value, sources };
  } catch (error) {
    const reason = error instanceof Error ? error.message : error;
    reportError(`The tile map "${files.tilemapJsonFile}" can't be shown. ${reason}`);
    return { map: null, sources };
  }
}

/** The map in some files, shared by all who ask for it. Null, after a message, when it can't be read. */
export function getTileMapOfFiles(resources: ResourceManager, files: TileMapFiles): EditableTileMap | null {
  if (!files.tilemapJsonFile) return null;
  const data = resources.json.get(files.tilemapJsonFile);
  if (typeof data !== 'object' || data === null) return read(resources, files).map;

  const variants = readMaps.get(data) ?? new Map<string, ReadMap>();
  readMaps.set(data, variants);
  const key = `${files.levelIndex} ${files.tilesetJsonFile}`;
  const known = variants.get(key);
  const isCurrent = ([name, { data, metadata }]: [string, Source]) => {
    const now = getSource(resources, name);
    return now.data === data && now.metadata === metadata;
  };
  if (!known || ![...known.sources].every(isCurrent)) variants.set(key, read(resources, files));
  return variants.get(key)!.map;
}
