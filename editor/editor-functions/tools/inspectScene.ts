/*
 * Reads the settings of a scene or of a custom object variant without changing the project. The
 * scope argument is resolved to an instances scope, whose `layout` and `eventsBasedObjectVariant`
 * decide which description goes into the result, while layers are read the same way for both. The
 * helpers return plain data that is merged into one flat object, so a key used by two of them
 * would be overwritten.
 */
import type { EventsBasedObjectVariant, Layout } from '@core/library';
import { getBackgroundColor } from '@editor/project/sceneSettings';
import { rgbStringToHexString } from '@foundation/colors';
import { msg } from '@foundation/i18n';
import { describeEffects } from '../effects/effectChanges';
import { defineTool } from '../model/defineTool';
import { getScopeLabel, instancesScopeTypes, scopeArgument } from '../model/scopeArguments';
import { whenSet } from '../projectSummary/whenSet';
import { asInstancesScope, type InstancesScope } from '../scopes/instancesScope';
import { resolveScope } from '../scopes/resolveScope';

export const inspectScene = defineTool({
  description:
    "Read a scene's properties, and its layers with their effects. For a custom object variant: its area, layers and object groups.",
  args: { scope: scopeArgument(instancesScopeTypes) },
  returns:
    '{ properties?: Record<string, string | number | boolean>; layers: Array<{ name: string; position: number; visible: boolean; effects: Array<{ effectName: string; effectType: string; effectProperties: Array<{ name: string; type: string; value?: string | number | boolean }> }> }>; area?: Record<"minX" | "minY" | "minZ" | "maxX" | "maxY" | "maxZ", number>; objectGroups?: Array<{ objectGroupName: string; objectNames: string[] }> }',
  modifiesProject: false,
  renderForEditor: ({ args: { scope } }) => ({
    text:
      scope.type === 'scene'
        ? msg("Read <0>{scene_name}</0>'s scene settings.", { scene_name: scope.scene_name })
        : msg('Read the settings of {0}.', { 0: getScopeLabel(scope) }),
  }),
  launchFunction({ project, args }) {
    const scope = asInstancesScope(resolveScope(project, args.scope));
    const { layout, eventsBasedObjectVariant: variant } = scope;
    // Spreading a missing `layout` or `variant` adds no keys, so the result has only the parts
    // that fit the scope.
    return {
      success: true,
      ...(layout && describeScene(scope, layout)),
      ...(variant && describeVariant(scope, variant)),
      layers: describeLayers(scope),
    };
  },
});

/**
 * `position` is the zero-based index in the container, so it changes when layers are reordered.
 */
const describeLayers = ({ project, layersContainer }: InstancesScope) =>
  layersContainer.layers.map((layer, position) => ({
    name: layer.getName(),
    position,
    visible: layer.getVisibility(),
    effects: describeEffects(project, layer.getEffects()),
  }));

/**
 * Resolution, orientation, scale mode and game name are read from the project, so they are the
 * same whichever scene is inspected.
 */
function describeScene({ project }: InstancesScope, scene: Layout) {
  const firstName = project.getFirstLayout();
  // If the project names "Menu" as its first scene but has no scene of that name, the one at index
  // 0 counts as first. `isFirstScene` then compares objects, not names.
  const first = project.hasLayoutNamed(firstName) ? project.getLayout(firstName) : project.getLayoutAt(0);
  return {
    propertiesLayersEffectsForSceneNamed: scene.getName(),
    properties: {
      name: scene.getName(),
      backgroundColor: rgbStringToHexString(getBackgroundColor(scene)),
      stopSoundsOnStartup: scene.stopSoundsOnStartup(),
      isFirstScene: scene === first,
      gameResolutionWidth: project.getGameResolutionWidth(),
      gameResolutionHeight: project.getGameResolutionHeight(),
      gameOrientation: project.getOrientation(),
      gameScaleMode: project.getScaleMode(),
      gameName: project.getName(),
    },
  };
}

/**
 * Object groups come from the events-based object when the scope has one, and from the variant
 * otherwise. Their names are spread into a new array, so the result doesn't hold the project's own
 * collection.
 */
const describeVariant = (scope: InstancesScope, variant: EventsBasedObjectVariant) => ({
  propertiesLayersEffectsForScopeLabel: scope.label,
  isDefaultVariant: scope.isDefaultVariant,
  area: {
    minX: variant.getAreaMinX(),
    minY: variant.getAreaMinY(),
    minZ: variant.getAreaMinZ(),
    maxX: variant.getAreaMaxX(),
    maxY: variant.getAreaMaxY(),
    maxZ: variant.getAreaMaxZ(),
  },
  objectGroups: (scope.eventsBasedObject ?? variant)
    .getObjects()
    .getObjectGroups()
    .groups.map((group) => ({ objectGroupName: group.getName(), objectNames: [...group.objectNames] })),
  ...whenSet({ assetStoreAssetId: variant.getAssetStoreAssetId() }),
});
