/*
 * Describes an object type: what InstructionsOwner-style declarations need comes from the base
 * class, and this one adds the default configuration, 3D rendering, the store tag and in-game
 * editor resources. PlatformExtension creates it with its own namespace, then declarations fill it
 * in through chained setters.
 */
import type { ObjectConfiguration } from '../model/objects/ObjectConfiguration';
import { InGameEditorResourceMetadata } from './InGameEditorResourceMetadata';
import { TypeMetadata } from './TypeMetadata';

/** A type of object. */
export class ObjectMetadata extends TypeMetadata {
  protected override readonly ownParametersCount = 1;
  assetStoreTag = '';
  private renderedIn3D = false;
  readonly inGameEditorResources: InGameEditorResourceMetadata[] = [];

  constructor(
    namespace: string,
    /** Copied for each new object of the type; the base of all objects has none. */
    readonly configuration: ObjectConfiguration | undefined,
  ) {
    super(namespace);
  }

  getAssetStoreTag(): string {
    return this.assetStoreTag;
  }
  setAssetStoreTag(tag: string): this {
    this.assetStoreTag = tag;
    return this;
  }
  isRenderedIn3D(): boolean {
    return this.renderedIn3D;
  }
  markAsRenderedIn3D(): this {
    this.renderedIn3D = true;
    return this;
  }
  /**
   * The resource is in the list as soon as it is returned, and the caller fills it in afterwards.
   * Unlike the setters, this ends the chain on the object.
   */
  addInGameEditorResource(): InGameEditorResourceMetadata {
    const resource = new InGameEditorResourceMetadata();
    this.inGameEditorResources.push(resource);
    return resource;
  }
}
