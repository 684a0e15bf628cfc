/** The kinds of resources that have nothing but their file. */
import { ImageResource } from './ImageResource';
import { Resource } from './Resource';

/**
 * The string handed to super is the sole link between this class and its kind: the lookup table
 * below reads it back from an instance.
 */
export class AudioResource extends Resource {
  constructor() {
    super('audio');
  }
}
export class FontResource extends Resource {
  constructor() {
    super('font');
  }
}
export class VideoResource extends Resource {
  constructor() {
    super('video');
  }
}
export class JsonResource extends Resource {
  constructor() {
    super('json');
  }
}
export class TilemapResource extends Resource {
  constructor() {
    super('tilemap');
  }
}
export class TilesetResource extends Resource {
  constructor() {
    super('tileset');
  }
}
export class BitmapFontResource extends Resource {
  constructor() {
    super('bitmapFont');
  }
}
export class Model3DResource extends Resource {
  constructor() {
    super('model3D');
  }
}
export class AtlasResource extends Resource {
  constructor() {
    super('atlas');
  }
}
export class SpineResource extends Resource {
  constructor() {
    super('spine');
  }
}
export class JavaScriptResource extends Resource {
  constructor() {
    super('javascript');
  }
}

/**
 * Each class is instantiated once while the module loads, just to read its kind, so these
 * constructors must work without arguments. A class missing from the list makes createResource
 * fall back to a plain Resource for its kind. If two classes had the same kind, the later one
 * would win.
 */
const classes = new Map(
  [
    AudioResource,
    ImageResource,
    FontResource,
    VideoResource,
    JsonResource,
    TilemapResource,
    TilesetResource,
    BitmapFontResource,
    Model3DResource,
    AtlasResource,
    SpineResource,
    JavaScriptResource,
  ].map((type) => [new type().kind, type]),
);

/** A resource of an unknown kind keeps what all kinds have. */
export function createResource(kind: string): Resource {
  // The match is exact: 'bitmapFont' gives a BitmapFontResource, 'bitmapfont' a plain Resource.
  const type = classes.get(kind);
  return type ? new type() : new Resource(kind);
}
