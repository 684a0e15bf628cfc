import { variantsOf } from '../analysis/objectsOf';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { PlatformExtension } from '../metadata/PlatformExtension';
import type { EffectsContainer } from '../model/effects/EffectsContainer';
import type { LayersContainer } from '../model/layers/LayersContainer';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { Project } from '../project/Project';
import { effectsSeenAlone, isInThreeDimensions } from '../tables/runtimeScripts';
import { JsPlatform } from '../vocabulary/JsPlatform';

/** What a game needs of the runtime and of its extensions: nothing else is exported with it. */
export class UsedParts {
  /** As declarations name them, in their order: scripts of the runtime, and generated ones by their absolute path. */
  readonly includeFiles = new Set<string>();
  /** Exported files that aren't scripts. */
  readonly requiredFiles = new Set<string>();
  private readonly objectTypes = new Set<string>();
  private readonly layerEffects = new Set<string>();
  private readonly platform = JsPlatform.get();

  /** @param ofEvents what the code of the scenes' events needs */
  constructor(
    private readonly project: Project,
    ofEvents: Iterable<string>,
    { isInGameEdition = false } = {},
  ) {
    this.addObjects(project.objects);
    for (const { objects, layers } of project.layouts) {
      this.addObjects(objects);
      this.addLayers(layers);
    }
    // The in-game editor shows custom objects by themselves.
    for (const { name, objects } of isInGameEdition ? project.extensions : [])
      for (const object of objects.entities) this.addObjectType(`${name}::${object.name}`);
    this.addIncludeFiles(ofEvents);
    this.addLifecycleFunctions();
    this.addNeedsOfGeneratedScripts();
    this.addLayerEffects();
  }

  /** Adds the scripts with which the extensions in use extend the harness of gameplay tests. */
  addGameplayTestHelpers(): void {
    for (const extension of this.platform.extensions)
      if (
        [...declarationsIn(extension)].some(({ includeFiles }) =>
          includeFiles.some((path) => this.includeFiles.has(path)),
        )
      )
        this.addIncludeFiles(extension.gameplayTestHelpers.map(({ path }) => path));
  }

  private addObjects({ objects }: ObjectsContainer): void {
    for (const { type, behaviors, effects } of objects) {
      for (const behavior of behaviors) {
        const metadata = MetadataProvider.getBehaviorMetadata(this.platform, behavior.type);
        this.addIncludeFiles(metadata.includeFiles);
        for (const path of metadata.requiredFiles) this.requiredFiles.add(path);
      }
      for (const { effectType } of effects.effects) this.addEffect(effectType);
      this.addObjectType(type);
    }
  }
  private addObjectType(type: string): void {
    if (this.objectTypes.has(type)) return;
    this.objectTypes.add(type);
    this.addIncludeFiles(MetadataProvider.getObjectMetadata(this.platform, type).includeFiles);
    const customObject = this.project.findEventsBasedObject(type);
    for (const variant of customObject ? variantsOf(customObject) : []) {
      this.addObjects(variant.objects);
      for (const layer of variant.layers.layers) this.addEffects(layer.effects);
    }
  }
  private addEffects({ effects }: EffectsContainer): void {
    for (const { effectType } of effects) this.addEffect(effectType);
  }
  private addEffect(type: string): void {
    this.addIncludeFiles(MetadataProvider.getEffectMetadata(this.platform, type).includeFiles);
  }
  private addLayers({ layers }: LayersContainer): void {
    for (const { effects } of layers)
      for (const { effectType } of effects.effects) this.layerEffects.add(effectType);
  }
  private addIncludeFiles(paths: Iterable<string>): void {
    for (const path of paths) this.includeFiles.add(path);
  }

  private getExtensionsOfProject(): PlatformExtension[] {
    const names = new Set(this.project.extensions.map(({ name }) => name));
    return this.platform.extensions.filter(({ name }) => names.has(name));
  }
  /**
   * The game calls them by itself, whether or not anything refers to their extension. Empty ones are included too: in a
   * running preview, they replace what they were.
   */
  private addLifecycleFunctions(): void {
    for (const { lifecycleFunctions } of this.getExtensionsOfProject())
      for (const { includeFiles } of lifecycleFunctions) this.addIncludeFiles(includeFiles);
  }

  /**
   * The declaration of an events-based function, behavior or object lists its own script first, then its direct
   * dependencies. Their dependencies are listed by their own declarations. What all of them need is listed once, by
   * their extension: an extension can have thousands of functions.
   */
  private addNeedsOfGeneratedScripts(): void {
    const needs = new Map<string, readonly (readonly string[])[]>();
    for (const extension of this.getExtensionsOfProject())
      for (const { includeFiles } of declarationsIn(extension))
        if (includeFiles[0]) needs.set(includeFiles[0], [extension.includeFiles, includeFiles]);
    const added = new Set<readonly string[]>();
    // Scripts added during the iteration are visited too.
    for (const path of this.includeFiles)
      for (const files of needs.get(path) ?? []) {
        if (!added.has(files)) this.addIncludeFiles(files);
        added.add(files);
      }
  }

  private addLayerEffects(): void {
    const isSeen = (type: string) =>
      this.isInThreeDimensions() ||
      !MetadataProvider.getEffectMetadata(this.platform, type).includeFiles.some(isScriptInThreeDimensions);
    const alone = [...this.layerEffects].filter((type) => effectsSeenAlone.includes(type));
    for (const type of alone) this.addEffect(type);
    for (const type of [...this.layerEffects].filter(isSeen)) this.addEffect(type);
  }

  /** The extensions of which the game has a script. */
  getExtensions(): PlatformExtension[] {
    const isUsed = ({ includeFiles }: WithScripts) =>
      includeFiles.some((path) => this.includeFiles.has(path));
    return this.platform.extensions.filter((extension) => [...declarationsIn(extension)].some(isUsed));
  }
  isInThreeDimensions(): boolean {
    return [...this.includeFiles].some(isScriptInThreeDimensions);
  }
}

const isScriptInThreeDimensions = (includeFile: string) => isInThreeDimensions(`${includeFile}.js`);

interface WithScripts {
  readonly includeFiles: readonly string[];
}
function* declarationsIn(extension: PlatformExtension): Generator<WithScripts> {
  const types = [...extension.objects.values(), ...extension.behaviors.values()];
  yield* [...extension.lifecycleFunctions, ...types, ...extension.effects.values()];
  for (const { actions, conditions, expressions, strExpressions } of [extension, ...types])
    for (const { items } of [actions, conditions, expressions, strExpressions]) yield* items.values();
}
