import type { Project } from '@core/library';
import type { AtlasGrid } from '@editor/project/tileMap/tileSet';
import { getAllResources } from '@editor/resources/getAllResources';
import { howToAddResource } from './resourceAdditions';

export interface ImageSize {
  width: number;
  height: number;
}

/** Null when there is no such image, or its file can't be read. */
export async function loadImageSize(project: Project, name: string): Promise<ImageSize | null> {
  if (project.getResourcesManager().findResource(name)?.getKind() !== 'image') return null;
  // The renderer is large, and most calls of tools don't need it.
  const { CanvasResourcesLoader: loader } = await import('@editor/rendering/CanvasResourcesLoader');
  const texture = await loader.loadCanvasTexture(project, name);
  return texture === loader.getInvalidCanvasTexture()
    ? null
    : { width: texture.width, height: texture.height };
}

export async function computeTileMapAtlasGrid({
  project,
  atlasImage,
  tileSize,
}: {
  project: Project;
  atlasImage: string;
  tileSize: number;
}): Promise<{ success: true; grid: AtlasGrid } | { success: false; error: string }> {
  const size = await loadImageSize(project, atlasImage);
  if (!size) return { success: false, error: `The atlas image "${atlasImage}" could not be loaded.` };
  const { width, height } = size;
  const grid = { columnCount: Math.floor(width / tileSize), rowCount: Math.floor(height / tileSize) };
  return grid.columnCount > 0 && grid.rowCount > 0
    ? { success: true, grid }
    : {
        success: false,
        error: `The tile size ${tileSize} is larger than the atlas image (${width}x${height}).`,
      };
}

const normalizePath = (name: string): string => name.replace(/[\\/]+/g, '/').toLowerCase();
const getFileName = (name: string) => normalizePath(name).split('/').at(-1);

/** A sentence to append to a message: the name with the right slashes, case and folder, or how to add the image. */
export function suggestImageResourceName(project: Project, name: unknown): string {
  if (!name || typeof name !== 'string') return '';
  const names = getAllResources(project.getResourcesManager(), 'image').map((image) => image.getName());
  const namesakes = names.filter((each) => getFileName(each) === getFileName(name));
  const suggestion =
    namesakes.length === 1
      ? namesakes[0]
      : namesakes.find((each) => normalizePath(each) === normalizePath(name));
  return suggestion
    ? ` Did you mean "${suggestion}" (copy the name exactly as read)?`
    : ` ${howToAddResource}`;
}
