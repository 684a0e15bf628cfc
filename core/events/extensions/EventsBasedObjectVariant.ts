/*
 * Bundles one look of a custom object: child objects, layers, instances, the filled area and
 * editor settings, with a name and asset store details. An EventsBasedObject has one of these as
 * its default variant and keeps the others in its variants container. The containers are created
 * with the variant, filled in place by load and released by destroyChildren, while the area is a
 * plain record that load replaces.
 */
import { EditorSettings } from '../../model/EditorSettings';
import { InitialInstancesContainer } from '../../model/instances/InitialInstancesContainer';
import { LayersContainer } from '../../model/layers/LayersContainer';
import { ObjectsContainer } from '../../model/objects/ObjectsContainer';
import type { Project } from '../../project/Project';
import { type JsonRecord, readLike, readRecord, readString, readWithin } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { newArea } from '../../tables/savedFormat';

/** A variant of a custom object: its children, their instances, and the area that they fill. */
export class EventsBasedObjectVariant extends SerializableObject {
  /** Empty for the default one. */
  name = '';
  /**
   * Copied so that setting a bound on this variant does not alter newArea, which other variants
   * start from and load uses as its pattern.
   */
  area = { ...newArea };
  readonly objects = new ObjectsContainer(ObjectsContainer.Object);
  readonly layers = new LayersContainer();
  readonly instances = new InitialInstancesContainer();
  readonly editorSettings = new EditorSettings();
  /** Set on variants that came from the asset store. */
  assetStoreAssetId = '';
  assetStoreOriginalName = '';

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getObjects(): ObjectsContainer {
    return this.objects;
  }
  getLayers(): LayersContainer {
    return this.layers;
  }
  getInitialInstances(): InitialInstancesContainer {
    return this.instances;
  }
  getAssociatedEditorSettings(): EditorSettings {
    return this.editorSettings;
  }
  getAssetStoreAssetId(): string {
    return this.assetStoreAssetId;
  }
  setAssetStoreAssetId(id: string): void {
    this.assetStoreAssetId = id;
  }
  getAssetStoreOriginalName(): string {
    return this.assetStoreOriginalName;
  }
  setAssetStoreOriginalName(name: string): void {
    this.assetStoreOriginalName = name;
  }

  getAreaMinX(): number {
    return this.area.minX;
  }
  getAreaMinY(): number {
    return this.area.minY;
  }
  getAreaMinZ(): number {
    return this.area.minZ;
  }
  getAreaMaxX(): number {
    return this.area.maxX;
  }
  getAreaMaxY(): number {
    return this.area.maxY;
  }
  getAreaMaxZ(): number {
    return this.area.maxZ;
  }
  setAreaMinX(value: number): void {
    this.area.minX = value;
  }
  setAreaMinY(value: number): void {
    this.area.minY = value;
  }
  setAreaMinZ(value: number): void {
    this.area.minZ = value;
  }
  setAreaMaxX(value: number): void {
    this.area.maxX = value;
  }
  setAreaMaxY(value: number): void {
    this.area.maxY = value;
  }
  setAreaMaxZ(value: number): void {
    this.area.maxZ = value;
  }

  /**
   * The children have no key of their own: the record of the objects container is spread among the
   * variant's fields. That is why load hands the whole data to objects, but a named member to the
   * layers and instances.
   */
  save(): JsonRecord {
    // The area is copied as well, so later changes to the bounds do not reach a record that was
    // already saved.
    return {
      name: this.name,
      area: { ...this.area },
      assetStoreAssetId: this.assetStoreAssetId,
      assetStoreOriginalName: this.assetStoreOriginalName,
      ...this.objects.save(),
      layers: this.layers.save(),
      instances: this.instances.save(),
      editorSettings: this.editorSettings.save(),
    };
  }
  load(data: JsonRecord, project?: Project): void {
    this.name = readString(data, 'name');
    const area = readRecord(data, 'area');
    // Puts a new record in place instead of changing the former one. Code that kept the old area
    // object no longer sees the bounds of this variant.
    this.area = readWithin('area', () => readLike(area, newArea));
    this.assetStoreAssetId = readString(data, 'assetStoreAssetId');
    this.assetStoreOriginalName = readString(data, 'assetStoreOriginalName');
    this.objects.load(data, project);
    this.layers.loadMember(data, 'layers');
    // Comes after the objects, which instances refer to by name.
    this.instances.loadMember(data, 'instances', project);
    this.editorSettings.loadMember(data, 'editorSettings');
  }

  /**
   * The name, the area and the asset store fields are plain values and need no release.
   */
  protected override destroyChildren(): void {
    this.objects.destroy();
    this.layers.destroy();
    this.instances.destroy();
    this.editorSettings.destroy();
  }
}
