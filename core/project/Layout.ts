/*
 * Holds what makes up a scene: its objects, variables, layers, instances and events, its settings,
 * and the data that behaviors of the same name share. The containers live as long as the scene and
 * load refills them, while the settings are one plain record that load replaces. The shared data
 * follows the behaviors of the objects only when updateBehaviorsSharedData is called, so call it
 * after behaviors are added, renamed or removed. Entries that are no longer used are set aside
 * there, and loading forgets them.
 */
import { nullObject } from '../binding/BoundObject';
import { VectorString } from '../binding/collections';
import { adoptAll, replaceAll } from '../binding/namedList';
import { EventsList } from '../events/EventsList';
import { BehaviorsSharedData } from '../model/behaviors/BehaviorsSharedData';
import { EditorSettings } from '../model/EditorSettings';
import { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { Layer } from '../model/layers/Layer';
import { LayersContainer } from '../model/layers/LayersContainer';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import { type JsonRecord, readLike, readList, readString } from '../serialization/json';
import { type SaveList, SerializableObject } from '../serialization/SerializableObject';
import { newScene } from '../tables/savedFormat';
import type { Project } from './Project';

/** A scene of a game. */
export class Layout extends SerializableObject {
  static override readonly trackedName = 'Layout';

  name = '';
  /**
   * A copy for each scene: the setters write into this record, and without the copy they would
   * change the defaults of later scenes.
   */
  settings = { ...newScene };
  readonly objects = new ObjectsContainer(ObjectsContainer.Scene);
  readonly variables = new VariablesContainer(VariablesContainer.Scene);
  readonly layers = new LayersContainer();
  readonly instances = new InitialInstancesContainer();
  readonly events = new EventsList();
  readonly behaviorsSharedData: BehaviorsSharedData[] = [];
  /** Not saved, but used again when an object gets such a behavior back: one that is cut and pasted, for example. */
  private unusedSharedData: BehaviorsSharedData[] = [];
  readonly editorSettings = new EditorSettings();

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getObjects(): ObjectsContainer {
    return this.objects;
  }
  getVariables(): VariablesContainer {
    return this.variables;
  }
  getLayers(): LayersContainer {
    return this.layers;
  }
  getLayersCount(): number {
    return this.layers.getLayersCount();
  }
  getLayerAt(index: number): Layer {
    return this.layers.getLayerAt(index);
  }
  getInitialInstances(): InitialInstancesContainer {
    return this.instances;
  }
  getEvents(): EventsList {
    return this.events;
  }
  getAssociatedEditorSettings(): EditorSettings {
    return this.editorSettings;
  }

  getWindowDefaultTitle(): string {
    return this.settings.title;
  }
  setWindowDefaultTitle(title: string): void {
    this.settings.title = title;
  }
  getBackgroundColorRed(): number {
    return this.settings.r;
  }
  getBackgroundColorGreen(): number {
    return this.settings.v;
  }
  getBackgroundColorBlue(): number {
    return this.settings.b;
  }
  setBackgroundColor(red: number, green: number, blue: number): void {
    // Green is stored as `v`, because save writes the settings under their own keys.
    Object.assign(this.settings, { r: red, v: green, b: blue });
  }
  stopSoundsOnStartup(): boolean {
    return this.settings.stopSoundsOnStartup;
  }
  setStopSoundsOnStartup(isStopping: boolean): void {
    this.settings.stopSoundsOnStartup = isStopping;
  }
  getRenderer3DWorldScale(): number {
    return this.settings.renderer3DWorldScale;
  }
  setRenderer3DWorldScale(scale: number): void {
    this.settings.renderer3DWorldScale = scale;
  }
  getResourcesPreloading(): string {
    return this.settings.resourcesPreloading;
  }
  setResourcesPreloading(mode: string): void {
    this.settings.resourcesPreloading = mode;
  }
  getResourcesUnloading(): string {
    return this.settings.resourcesUnloading;
  }
  setResourcesUnloading(mode: string): void {
    this.settings.resourcesUnloading = mode;
  }

  // --- What the behaviors of a name share

  getAllBehaviorSharedDataNames(): VectorString {
    return new VectorString(this.behaviorsSharedData.map((data) => data.name));
  }
  hasBehaviorSharedData(name: string): boolean {
    return this.behaviorsSharedData.some((data) => data.name === name);
  }
  getBehaviorSharedData(name: string): BehaviorsSharedData {
    // An unknown name gives the null object instead of undefined. Use hasBehaviorSharedData to
    // tell the two apart.
    return this.behaviorsSharedData.find((data) => data.name === name) ?? nullObject(BehaviorsSharedData);
  }
  /**
   * Creates the missing shared data for the behaviors that the scene's objects and the global ones have now. A behavior
   * that was renamed keeps its values.
   */
  updateBehaviorsSharedData(project: Project): void {
    // The type wanted for each behavior name. Global objects come first and the first type wins:
    // if a global object has a `Move` of type A and a scene object a `Move` of type B, the name
    // stands for A. Default behaviors are left out, so they get no shared data.
    const types = new Map<string, string>();
    for (const { behaviors } of [...project.objects.objects, ...this.objects.objects])
      for (const { name, type, isDefault } of behaviors)
        if (!isDefault && !types.has(name)) types.set(name, type);
    // Name and type must both match. An entry whose name now belongs to a behavior of another type
    // counts as unused.
    const isUsed = ({ name, type }: BehaviorsSharedData) => types.get(name) === type;
    // A working copy: entries are added to it below, while the scene's own list stays as it is
    // until the end.
    const known = [...this.behaviorsSharedData];
    for (const [name, type] of types) {
      const isWanted = (data: BehaviorsSharedData) => data.name === name && data.type === type;
      if (known.some(isWanted)) continue;
      // A rename shows as an unused entry of the same type. With an entry `Move` of type A, and
      // objects that now have only `Walk` of type A, `Move` is unused and becomes `Walk`. From
      // then on it counts as used, so a second new name of type A can't take it as well.
      const renamed = known.find((data) => data.type === type && !isUsed(data));
      // A behavior of this name that was removed counts only if none was renamed to it.
      const former = this.unusedSharedData.find(isWanted);
      if (renamed) renamed.name = name;
      else if (former) known.push(former);
      else {
        // The name, type and project are set before the content is initialized.
        const data = Object.assign(new BehaviorsSharedData(), { name, type, project });
        data.initializeContent();
        known.push(data);
      }
    }
    // Entries that fell out of use leave the list here, but stay in `known` and so move to the
    // unused ones below. An entry that came back is in both `known` and the old unused list: the
    // set drops the duplicate, and the filter drops what is in use again.
    adoptAll(this.behaviorsSharedData, known.filter(isUsed));
    // The latest first.
    this.unusedSharedData = [...new Set([...known, ...this.unusedSharedData])].filter(
      (data) => !this.behaviorsSharedData.includes(data),
    );
  }

  save(): JsonRecord {
    return this.saveWith((list) => list.save());
  }
  /** The caller serializes the instances and the events, which are most of a scene. */
  saveWith(saveList: SaveList): JsonRecord {
    // The settings and the members of the objects container are spread into the scene's own
    // record, not nested, so their keys must not clash with the others here.
    return {
      name: this.name,
      ...this.settings,
      ...this.objects.save(),
      variables: this.variables.save(),
      layers: this.layers.save(),
      behaviorsSharedData: this.behaviorsSharedData.map((data) => data.saveEntry()),
      instances: saveList(this.instances),
      events: saveList(this.events),
      editorSettings: this.editorSettings.save(),
    };
  }
  load(data: JsonRecord, project?: Project): void {
    this.name = readString(data, 'name');
    this.settings = readLike(data, newScene);
    // Gets the whole record of the scene, because save spreads the container's members into it.
    this.objects.load(data, project);
    this.variables.loadMember(data, 'variables');
    this.layers.loadMember(data, 'layers');
    this.instances.loadMember(data, 'instances', project);
    this.events.loadMember(data, 'events');
    const sharedData = readList(data, 'behaviorsSharedData', (item) =>
      new BehaviorsSharedData().loadEntry(item, project),
    );
    // Replaced only once the whole list is read: an entry that can't be read throws before the old
    // ones are touched.
    replaceAll(this.behaviorsSharedData, sharedData);
    // What was set aside belonged to the scene before loading, and must not come back in the new
    // one.
    replaceAll(this.unusedSharedData, []);
    this.editorSettings.loadMember(data, 'editorSettings');
  }

  protected override destroyChildren(): void {
    const { objects, variables, layers, instances, events, editorSettings } = this;
    for (const child of [objects, variables, layers, instances, events, editorSettings]) child.destroy();
    // Includes the entries set aside, which no getter shows.
    for (const list of [this.behaviorsSharedData, this.unusedSharedData]) replaceAll(list, []);
  }
}
