/*
 * Holds the simple options of a project in one `settings` record, with three lists of texts beside
 * it, and gives each option its accessors. A subclass merges the result of `saveSettings` into its
 * own record and passes the stored part back to `loadSettings`. Loading swaps the `settings`
 * object for another one but refills the lists in place, so a reference to a list stays valid
 * while one to `settings` goes stale.
 */
import { VectorString } from '../binding/collections';
import { type JsonRecord, readLike, readTexts } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import { newProject } from '../tables/savedFormat';
import { newUuid } from '../tables/uuid';

/** The settings of a project: its names, display and runtime options. */
export abstract class ProjectSettings extends SerializableObject {
  /**
   * Each project gets its own copy, so setters don't write into the shared defaults, and its own
   * UUID. The type follows from `newProject`, so a new option has to be added there first.
   */
  settings = { ...newProject, projectUuid: newUuid() };
  readonly authorIds = new VectorString();
  readonly authorUsernames = new VectorString();
  readonly categories = new VectorString();
  /** Where the project was opened or saved; not part of what is stored. */
  private projectFile = '';

  getName(): string {
    return this.settings.name;
  }
  /**
   * Like the other setters of this class, it stores the value as given, with no check of range or
   * spelling. Callers have to pass something that fits.
   */
  setName(name: string): void {
    this.settings.name = name;
  }
  getDescription(): string {
    return this.settings.description;
  }
  setDescription(description: string): void {
    this.settings.description = description;
  }
  getVersion(): string {
    return this.settings.version;
  }
  setVersion(version: string): void {
    this.settings.version = version;
  }
  getAuthor(): string {
    return this.settings.author;
  }
  setAuthor(author: string): void {
    this.settings.author = author;
  }
  /** Callers change these lists in place, like the two below. */
  getAuthorIds(): VectorString {
    return this.authorIds;
  }
  getAuthorUsernames(): VectorString {
    return this.authorUsernames;
  }
  getCategories(): VectorString {
    return this.categories;
  }
  getPackageName(): string {
    return this.settings.packageName;
  }
  setPackageName(name: string): void {
    this.settings.packageName = name;
  }
  getProjectUuid(): string {
    return this.settings.projectUuid;
  }
  setProjectUuid(uuid: string): void {
    this.settings.projectUuid = uuid;
  }
  /** It becomes another game, which doesn't share what players have saved. */
  resetProjectUuid(): void {
    // Both change in one step: a new UUID alone would leave the former `savesOwner` in the
    // settings.
    Object.assign(this.settings, { projectUuid: newUuid(), savesOwner: '' });
  }
  getSavesOwner(): string {
    return this.settings.savesOwner;
  }
  setSavesOwner(uuid: string): void {
    this.settings.savesOwner = uuid;
  }
  getTemplateSlug(): string {
    return this.settings.templateSlug;
  }
  setTemplateSlug(slug: string): void {
    this.settings.templateSlug = slug;
  }
  /**
   * Has no setter: `ProjectHelper` writes the value straight into `settings` when it creates a
   * project.
   */
  getInitialVNVersion(): string {
    return this.settings.initialVNVersion;
  }

  // --- Files

  getProjectFile(): string {
    return this.projectFile;
  }
  /**
   * Kept outside `settings`, so `loadSettings` doesn't reset it and a path set before loading is
   * still there afterwards.
   */
  setProjectFile(path: string): void {
    this.projectFile = path;
  }
  isFolderProject(): boolean {
    return this.settings.folderProject;
  }
  setFolderProject(isFolderProject: boolean): void {
    this.settings.folderProject = isFolderProject;
  }
  getLastCompilationDirectory(): string {
    return this.settings.latestCompilationDirectory;
  }
  setLastCompilationDirectory(path: string): void {
    this.settings.latestCompilationDirectory = path;
  }

  // --- On a screen

  getGameResolutionWidth(): number {
    return this.settings.windowWidth;
  }
  getGameResolutionHeight(): number {
    return this.settings.windowHeight;
  }
  /**
   * Takes both sides at once: 1280 and 720 become `windowWidth` 1280 and `windowHeight` 720.
   */
  setGameResolutionSize(width: number, height: number): void {
    Object.assign(this.settings, { windowWidth: width, windowHeight: height });
  }
  getOrientation(): string {
    return this.settings.orientation;
  }
  setOrientation(orientation: string): void {
    this.settings.orientation = orientation;
  }
  getSizeOnStartupMode(): string {
    return this.settings.sizeOnStartupMode;
  }
  /**
   * A project made by `ProjectHelper` starts with `scaleOuter` rather than with the default in
   * `newProject`.
   */
  setSizeOnStartupMode(mode: string): void {
    this.settings.sizeOnStartupMode = mode;
  }
  getAdaptGameResolutionAtRuntime(): boolean {
    return this.settings.adaptGameResolutionAtRuntime;
  }
  setAdaptGameResolutionAtRuntime(isAdapting: boolean): void {
    this.settings.adaptGameResolutionAtRuntime = isAdapting;
  }
  getScaleMode(): string {
    return this.settings.scaleMode;
  }
  setScaleMode(mode: string): void {
    this.settings.scaleMode = mode;
  }
  getPixelsRounding(): boolean {
    return this.settings.pixelsRounding;
  }
  setPixelsRounding(isRounding: boolean): void {
    this.settings.pixelsRounding = isRounding;
  }
  getAntialiasingMode(): string {
    return this.settings.antialiasingMode;
  }
  setAntialiasingMode(mode: string): void {
    this.settings.antialiasingMode = mode;
  }
  /**
   * The property's spelling is also that of the key in the saved record, since `saveSettings`
   * spreads `settings`. Renaming it would cut the link to values in files that exist.
   */
  isAntialisingEnabledOnMobile(): boolean {
    return this.settings.antialisingEnabledOnMobile;
  }
  setAntialisingEnabledOnMobile(isEnabled: boolean): void {
    this.settings.antialisingEnabledOnMobile = isEnabled;
  }
  areEffectsHiddenInEditor(): boolean {
    return this.settings.effectsHiddenInEditor;
  }
  setEffectsHiddenInEditor(areHidden: boolean): void {
    this.settings.effectsHiddenInEditor = areHidden;
  }

  // --- While it runs

  getMinimumFPS(): number {
    return this.settings.minFPS;
  }
  /**
   * Not compared with the maximum here, nor the maximum with it; the caller keeps the two in
   * order.
   */
  setMinimumFPS(fps: number): void {
    this.settings.minFPS = fps;
  }
  getMaximumFPS(): number {
    return this.settings.maxFPS;
  }
  setMaximumFPS(fps: number): void {
    this.settings.maxFPS = fps;
  }
  getSceneResourcesPreloading(): string {
    return this.settings.sceneResourcesPreloading;
  }
  setSceneResourcesPreloading(mode: string): void {
    this.settings.sceneResourcesPreloading = mode;
  }
  getSceneResourcesUnloading(): string {
    return this.settings.sceneResourcesUnloading;
  }
  setSceneResourcesUnloading(mode: string): void {
    this.settings.sceneResourcesUnloading = mode;
  }
  /**
   * This flag and the two below have no getter here. They are read from `settings`, and saved
   * along with it.
   */
  setPlayableWithKeyboard(isPlayable: boolean): void {
    this.settings.playableWithKeyboard = isPlayable;
  }
  setPlayableWithGamepad(isPlayable: boolean): void {
    this.settings.playableWithGamepad = isPlayable;
  }
  setPlayableWithMobile(isPlayable: boolean): void {
    this.settings.playableWithMobile = isPlayable;
  }
  getUseDeprecatedZeroAsDefaultZOrder(): boolean {
    return this.settings.useDeprecatedZeroAsDefaultZOrder;
  }
  setUseDeprecatedZeroAsDefaultZOrder(isUsing: boolean): void {
    this.settings.useDeprecatedZeroAsDefaultZOrder = isUsing;
  }
  getUseDeprecatedZeroAsDefaultStringVariable(): boolean {
    return this.settings.useDeprecatedZeroAsDefaultStringVariable;
  }
  setUseDeprecatedZeroAsDefaultStringVariable(isUsing: boolean): void {
    this.settings.useDeprecatedZeroAsDefaultStringVariable = isUsing;
  }

  /**
   * The lists are copied, so adding an author later doesn't alter a record that was saved before.
   * They come after the spread, so they win over any entry of the same name in `settings`.
   */
  protected saveSettings(): JsonRecord {
    return {
      ...this.settings,
      authorIds: [...this.authorIds.items],
      authorUsernames: [...this.authorUsernames.items],
      categories: [...this.categories.items],
    };
  }
  protected loadSettings(data: JsonRecord): void {
    // The whole object is replaced, not merged: no option of the former settings is carried over.
    this.settings = readLike(data, newProject);
    for (const key of ['authorIds', 'authorUsernames', 'categories'] as const) {
      // Without clearing, a second load would append: a list with `a` that loads `b` and `c` has
      // to end as `b`, `c`, not `a`, `b`, `c`. The list itself is kept because the getters hand it
      // out.
      this[key].clear();
      for (const text of readTexts(data, key)) this[key].push_back(text);
    }
  }
}
