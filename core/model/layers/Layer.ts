/*
 * Keeps a layer's name, its settings and its effects, and converts them to and from saved data.
 * The settings live in one object with the shape of `newLayer`, which supplies the initial values
 * and serves as the model for loading. The named accessors and the generic pair work on that same
 * object, so a value set through one is seen through the other. Values are stored as given,
 * without checks of their range.
 */
import { type JsonRecord, readLike, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { type LayerData, newLayer } from '../../tables/savedFormat';
import { EffectsContainer } from '../effects/EffectsContainer';

/** A layer of a scene, with its camera and its effects. The base layer has no name. */
export class Layer extends SerializableObject {
  /** Changed through the container, which finds layers by name. */
  name = '';
  /**
   * A copy for each layer: writing into `newLayer` itself would change the defaults of layers
   * created later.
   */
  settings = { ...newLayer };
  readonly effects = new EffectsContainer();

  getName(): string {
    return this.name;
  }
  /**
   * Changes this layer only. Instances refer to their layer by name and keep the former one until
   * they are updated.
   */
  setName(name: string): void {
    this.name = name;
  }
  /** Settings that need no method of their own. */
  getSetting<Name extends keyof typeof newLayer>(name: Name): (typeof newLayer)[Name] {
    return this.settings[name];
  }
  /**
   * The type parameter ties the value to the setting: a number for a boolean setting doesn't
   * compile.
   */
  setSetting<Name extends keyof typeof newLayer>(name: Name, value: (typeof newLayer)[Name]): void {
    this.settings[name] = value;
  }
  getEffects(): EffectsContainer {
    return this.effects;
  }
  /** `2d`, `3d` or `2d+3d`; an empty string means both. */
  getRenderingType(): string {
    return this.settings.renderingType;
  }
  setRenderingType(type: string): void {
    this.settings.renderingType = type;
  }
  getVisibility(): boolean {
    return this.settings.visibility;
  }
  setVisibility(isVisible: boolean): void {
    this.settings.visibility = isVisible;
  }
  isLocked(): boolean {
    return this.settings.locked;
  }
  setLocked(isLocked: boolean): void {
    this.settings.locked = isLocked;
  }

  isLightingLayer(): boolean {
    return this.settings.isLightingLayer;
  }
  setLightingLayer(isLighting: boolean): void {
    this.settings.isLightingLayer = isLighting;
  }
  isFollowingBaseLayerCamera(): boolean {
    return this.settings.followBaseLayerCamera;
  }
  setFollowBaseLayerCamera(isFollowing: boolean): void {
    this.settings.followBaseLayerCamera = isFollowing;
  }
  getAmbientLightColorRed(): number {
    return this.settings.ambientLightColorR;
  }
  getAmbientLightColorGreen(): number {
    return this.settings.ambientLightColorG;
  }
  getAmbientLightColorBlue(): number {
    return this.settings.ambientLightColorB;
  }
  /**
   * Sets the three components together, while they are stored as separate settings and read one by
   * one.
   */
  setAmbientLightColor(red: number, green: number, blue: number): void {
    Object.assign(this.settings, {
      ambientLightColorR: red,
      ambientLightColorG: green,
      ambientLightColorB: blue,
    });
  }

  getCameraType(): string {
    return this.settings.cameraType;
  }
  setCameraType(type: string): void {
    this.settings.cameraType = type;
  }
  getDefaultCameraBehavior(): string {
    return this.settings.defaultCameraBehavior;
  }
  setDefaultCameraBehavior(behavior: string): void {
    this.settings.defaultCameraBehavior = behavior;
  }
  getCamera3DNearPlaneDistance(): number {
    return this.settings.camera3DNearPlaneDistance;
  }
  /**
   * Independent of the far plane distance, so the two can be set in either order.
   */
  setCamera3DNearPlaneDistance(distance: number): void {
    this.settings.camera3DNearPlaneDistance = distance;
  }
  getCamera3DFarPlaneDistance(): number {
    return this.settings.camera3DFarPlaneDistance;
  }
  setCamera3DFarPlaneDistance(distance: number): void {
    this.settings.camera3DFarPlaneDistance = distance;
  }
  getCamera3DFieldOfView(): number {
    return this.settings.camera3DFieldOfView;
  }
  setCamera3DFieldOfView(degrees: number): void {
    this.settings.camera3DFieldOfView = degrees;
  }
  getCamera2DPlaneMaxDrawingDistance(): number {
    return this.settings.camera2DPlaneMaxDrawingDistance;
  }
  setCamera2DPlaneMaxDrawingDistance(distance: number): void {
    this.settings.camera2DPlaneMaxDrawingDistance = distance;
  }

  save(): LayerData {
    // The settings lie flat beside the name in the saved data, not in a member of their own;
    // `load` therefore reads them from the same record.
    return { name: this.name, ...this.settings, effects: this.effects.save() };
  }
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    // Replaces the settings object as a whole, so code shouldn't hold on to the former one.
    this.settings = readLike(data, newLayer);
    // The effects container stays the same object and is filled again, so a reference from
    // `getEffects` remains usable after loading.
    this.effects.loadMember(data, 'effects');
  }

  protected override destroyChildren(): void {
    this.effects.destroy();
  }
}
