/*
 * Reads the types of effects that the platform's extensions declare into plain records, and holds
 * the rules on where each type may be used. The lists, the dialog for new effects and the store
 * button share these rules, so that they agree on what fits an object or a layer. It also reads
 * the effects of a container as an array and gives a new effect its first parameter values.
 */
import type { Effect, EffectMetadata, EffectsContainer, PlatformExtension, Project } from '@core/library';
import { mapFor, mapVector } from '@editor/project/mapFor';
import type { Schema } from '@editor/properties/schema/PropertiesEditorField';
import { effectPropertiesToSchema } from '@editor/properties/schema/propertiesMapToSchema';

/**
 * What the lists and filters need is copied out of `effectMetadata` once, so that they can search
 * and sort without asking the library again. The `effectMetadata` itself stays for the rest, such
 * as the default parameters.
 */
export interface EnumeratedEffectMetadata {
  extension: PlatformExtension;
  type: string;
  effectMetadata: EffectMetadata;
  fullName: string;
  description: string;
  isMarkedAsNotWorkingForObjects: boolean;
  isMarkedAsOnlyWorkingFor2D: boolean;
  isMarkedAsOnlyWorkingFor3D: boolean;
  /**
   * Describes the editable properties of any effect of this type. It isn't tied to one effect, so
   * the rows of all effects of the type can use it.
   */
  parametersSchema: Schema<Effect>;
}

export type EffectTarget = 'object' | 'layer';

/** Every type of effect, sorted by name. */
export const enumerateEffectsMetadata = (project: Project): EnumeratedEffectMetadata[] =>
  mapVector(project.getCurrentPlatform().getAllPlatformExtensions(), (extension) =>
    extension
      .getExtensionEffectTypes()
      .toJSArray()
      .map((type) => {
        const effectMetadata = extension.getEffectMetadata(type);
        return {
          extension,
          type: effectMetadata.getType(),
          effectMetadata,
          fullName: effectMetadata.getFullName(),
          description: effectMetadata.getDescription(),
          isMarkedAsNotWorkingForObjects: effectMetadata.isMarkedAsNotWorkingForObjects(),
          isMarkedAsOnlyWorkingFor2D: effectMetadata.isMarkedAsOnlyWorkingFor2D(),
          isMarkedAsOnlyWorkingFor3D: effectMetadata.isMarkedAsOnlyWorkingFor3D(),
          parametersSchema: effectPropertiesToSchema({
            defaultValueProperties: effectMetadata.getProperties(),
          }),
        };
      }),
  )
    .flat()
    .sort((a, b) => a.fullName.localeCompare(b.fullName));

/**
 * Returns undefined for a type that no extension declares. Callers have to cope with that, because
 * a project may hold effects of such a type.
 */
export const findEffectMetadataByType = (
  all: readonly EnumeratedEffectMetadata[],
  type: string,
): EnumeratedEffectMetadata | undefined => all.find((metadata) => metadata.type === type);

/** Effects of an unknown type count as working everywhere. Any rendering type but "2d" and "3d" means both. */
export const worksInDimension = (
  metadata: EnumeratedEffectMetadata | undefined,
  renderingType: string,
): boolean =>
  !(renderingType === '2d' && metadata?.isMarkedAsOnlyWorkingFor3D) &&
  !(renderingType === '3d' && metadata?.isMarkedAsOnlyWorkingFor2D);

/**
 * For an object the layer's rendering type is ignored: the effect must not be marked as unfit for
 * objects and must work in 2D. A type marked as 3D only is thus refused for an object, yet allowed
 * on a "3d" layer.
 */
export const isEffectAllowedForTarget = (
  metadata: EnumeratedEffectMetadata,
  target: EffectTarget,
  layerRenderingType: string,
): boolean =>
  target === 'object'
    ? !metadata.isMarkedAsNotWorkingForObjects && worksInDimension(metadata, '2d')
    : worksInDimension(metadata, layerRenderingType);

/**
 * Builds a new array in the order of the container at each call. The array doesn't follow later
 * additions or removals, so it has to be read again after a change.
 */
export const getEffects = (container: EffectsContainer): Effect[] =>
  mapFor(0, container.getEffectsCount(), (index) => container.getEffectAt(index));

export const getEffectNames = (container: EffectsContainer): string[] =>
  getEffects(container).map((effect) => effect.getName());

export const effectsHelpPagePaths: Record<EffectTarget, string> = {
  object: '/objects/effects',
  layer: '/interface/scene-editor/layer-effects',
};

/** Better values for new effects. The declared defaults stay, because stored effects rely on them. */
const newEffectParameters: Record<string, Record<string, string | number> | undefined> = {
  'Scene3D::DirectionalLight': { shadowRenderingMode: 'fittedToCameraView', shadowNormalBias: 1 },
};

/**
 * Meant for an effect that was just created, since it discards all parameters the effect has.
 * Afterwards each declared property has its default value, unless `newEffectParameters` gives a
 * better one.
 */
export function setEffectDefaultParameters(effect: Effect, effectMetadata: EffectMetadata): void {
  effect.clearParameters();
  const properties = effectMetadata.getProperties();
  for (const name of properties.keys().toJSArray()) {
    // The declared type picks the setter, whatever its case. Types other than number and boolean,
    // such as colors or choices, are stored as strings.
    const type = properties.get(name).getType().toLowerCase();
    const value = properties.get(name).getValue();
    // A default that can't be read as a number would give NaN, which becomes 0 here. "0.5" is
    // stored as 0.5, a blank default as 0.
    if (type === 'number') effect.setDoubleParameter(name, Number.parseFloat(value) || 0);
    else if (type === 'boolean') effect.setBooleanParameter(name, value === 'true');
    else effect.setStringParameter(name, value);
  }
  // Runs after the loop above because it must override the declared defaults: a new
  // 'Scene3D::DirectionalLight' ends with a `shadowNormalBias` of 1, whatever its metadata says.
  for (const [name, value] of Object.entries(newEffectParameters[effect.getEffectType()] ?? {}))
    if (typeof value === 'number') effect.setDoubleParameter(name, value);
    else effect.setStringParameter(name, value);
}
