import type { Project, Resource } from '@core/library';
import { defaultFontFamily } from '@core/tables/defaultFont';
import { type MessageDescriptor, msg } from '@foundation/i18n';

export interface ResourceKindMetadata {
  kind: string;
  displayName: MessageDescriptor;
  /** In lower case, without the dot. Several kinds can have the same. */
  fileExtensions: string[];
  /** It belongs to the caller. */
  createNewResource(): Resource;
}

/** In the order of all lists of kinds. */
export const allResourceKinds: readonly ResourceKindMetadata[] = [
  {
    kind: 'audio',
    displayName: msg('Audio'),
    fileExtensions: ['aac', 'm4a', 'wav', 'mp3', 'ogg'],
    createNewResource: () => new vn.AudioResource(),
  },
  {
    kind: 'image',
    displayName: msg('Image'),
    fileExtensions: ['png', 'jpg', 'jpeg', 'webp'],
    createNewResource: () => new vn.ImageResource(),
  },
  {
    kind: 'font',
    displayName: msg('Font'),
    fileExtensions: ['ttf', 'otf'],
    createNewResource: () => new vn.FontResource(),
  },
  {
    kind: 'video',
    displayName: msg('Video'),
    fileExtensions: ['mp4', 'webm'],
    createNewResource: () => new vn.VideoResource(),
  },
  {
    kind: 'json',
    displayName: msg('Json'),
    fileExtensions: ['json'],
    createNewResource: () => new vn.JsonResource(),
  },
  {
    kind: 'tilemap',
    displayName: msg('Tile Map'),
    fileExtensions: ['json', 'ldtk', 'tmj'],
    createNewResource: () => new vn.TilemapResource(),
  },
  {
    kind: 'tileset',
    displayName: msg('Tile Set'),
    fileExtensions: ['json', 'tsj'],
    createNewResource: () => new vn.TilesetResource(),
  },
  {
    kind: 'bitmapFont',
    displayName: msg('Bitmap Font'),
    fileExtensions: ['fnt', 'xml'],
    createNewResource: () => new vn.BitmapFontResource(),
  },
  {
    kind: 'model3D',
    displayName: msg('3D model'),
    fileExtensions: ['glb'],
    createNewResource: () => new vn.Model3DResource(),
  },
  {
    kind: 'atlas',
    displayName: msg('Atlas'),
    fileExtensions: ['atlas'],
    createNewResource: () => new vn.AtlasResource(),
  },
  {
    kind: 'spine',
    displayName: msg('Spine skeleton'),
    fileExtensions: ['json', 'skel'],
    createNewResource: () => new vn.SpineResource(),
  },
  {
    kind: 'javascript',
    displayName: msg('JavaScript file'),
    fileExtensions: ['js'],
    createNewResource: () => new vn.JavaScriptResource(),
  },
];

export const getResourceKindMetadata = (kind: string): ResourceKindMetadata | undefined =>
  allResourceKinds.find((metadata) => metadata.kind === kind);

/** It belongs to the caller. Null for an unknown kind. */
export const createNewResource = (kind: string): Resource | null =>
  getResourceKindMetadata(kind)?.createNewResource() ?? null;

export const isImageResourceSmooth = (project: Project, resourceName: string): boolean =>
  project.getResourcesManager().getResource(resourceName).isSmooth();

/** For every new resource, before a project gets it. */
export function applyResourceDefaults(project: Project, resource: Resource): void {
  if (resource instanceof vn.ImageResource) resource.setSmooth(project.getScaleMode() !== 'nearest');
}

/** Some objects start with the font that games use where there is none: it is no missing resource. */
export const isDefaultFont = (kind: string, name: string): boolean =>
  kind === 'font' && name === defaultFontFamily;
