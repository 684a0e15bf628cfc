/*
 * Reads an object without changing it and returns its properties, behaviors, effects and default
 * size, with its whole configuration on request. The launch function collects the plain facts
 * first, then waits for the size and the raw JSON together and merges them into one result. The
 * raw part adds advice that depends on the type, plus facts read from image and model files; if
 * those files fail to load, the fields are left out and the call still succeeds.
 */
import type { Project, vnObject } from '@core/library';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { describeEffects } from '../../effects/effectChanges';
import { getObjectSizeInfo, objectSizeInfoType } from '../../instances/objectSizes';
import { addObjectSizeInfo } from '../../instances/sizeHints';
import { defineTool } from '../../model/defineTool';
import { getSceneNameFromArgs, getScopeLabelFromArgs } from '../../model/scopeArguments';
import { getBehaviorFacts, supportsEffects } from '../../objects/behaviorFacts';
import {
  asRecord,
  getAnimations,
  getFrames,
  type Json,
  toConfigurationJson,
} from '../../objects/configurationJson';
import { getObjectInScope } from '../../objects/findObjects';
import { objectsScopeArgument } from '../../objects/objectArguments';
import { getPropertyEntries, propertyEntryType } from '../../objects/properties';
import { getAnimationNames } from '../../projectSummary/simplifiedForms';
import { loadImageSize } from '../../resources/images';
import { resolveScope } from '../../scopes/resolveScope';

export const inspectObjectPropertiesTool = defineTool({
  description:
    'Read an object: its properties with their types and choices, behaviors, animations, effects and default size.',
  args: {
    scope: objectsScopeArgument,
    object_name: z.string(),
    include_raw_json: z
      .boolean()
      .optional()
      .describe(
        'Also return the whole configuration (animations, frames, points, collision masks), for `raw_json`.',
      ),
  },
  returns: `{ objectType: string; properties: Array<${propertyEntryType}>; behaviors: Array<{ behaviorName: string; behaviorType: string }>; animationNames?: string; effects?: Array<{ effectName: string; effectType: string }>; objectSizeInfo: ${objectSizeInfoType}; rawJson?: any; frameImageSizes?: Record<string, { width: number; height: number }>; modelAnimationSources?: string[] }`,
  modifiesProject: false,
  renderForEditor: ({ args }) => ({
    text: msg('Inspect <0>{object_name}</0> (in {scopeLabel}).', {
      object_name: args.object_name,
      scopeLabel: getScopeLabelFromArgs(args),
    }),
  }),
  // Unlike the creating tool this uses resolveScope, not the writable variant, as it only reads.
  async launchFunction({ project, args }) {
    const scope = resolveScope(project, args.scope);
    const name = args.object_name;
    const object = getObjectInScope(scope, name);
    // Fields that don't apply are undefined, so they disappear when the result is turned into
    // JSON. The deduplication key joins the place and the name, such as "Level-Hero", so objects
    // of the same name in two scenes have different keys.
    const result = {
      success: true,
      objectName: name,
      objectType: object.getType(),
      properties: getPropertyEntries(object.getConfiguration().getProperties()),
      behaviors: [...object.behaviors.values()].map((behavior) => ({
        behaviorName: behavior.getName(),
        behaviorType: behavior.getTypeName(),
        ...getBehaviorFacts(object, behavior),
      })),
      objectPropertiesDeduplicationKey: `${getSceneNameFromArgs(args) || scope.label}-${name}`,
      reminder: getReminder(object),
      animationNames: getAnimationNames(object) || undefined,
      effects: supportsEffects(object) ? describeEffects(project, object.getEffects()) : undefined,
    };
    // The two don't depend on each other, so they are loaded at the same time. Without
    // include_raw_json the empty object adds nothing to the result.
    const [size, raw] = await Promise.all([
      getObjectSizeInfo(object, project),
      args.include_raw_json ? describeRawJson(project, object) : {},
    ]);
    return addObjectSizeInfo({ ...result, ...raw }, { [name]: size });
  },
});

/**
 * Points to the tools that show what this one leaves out or only lists. An object with 2 variables
 * and no behavior gets one part; with both, the parts are joined by "and"; with neither, the
 * reminder is undefined.
 */
function getReminder(object: vnObject): string | undefined {
  const [variables, behaviors] = [object.getVariables().count(), object.getAllBehaviorNames().size()];
  // A count of zero makes its part false, which the filter removes.
  const parts = [
    variables > 0 && `${variables} variable(s) (inspect with \`inspect_variables\`)`,
    behaviors > 0 && `${behaviors} behavior(s) (inspect with \`inspect_behavior_properties\`)`,
  ].filter(Boolean);
  return parts.length > 0 ? `This object also has ${parts.join(' and ')}.` : undefined;
}

async function describeRawJson(project: Project, object: vnObject) {
  const rawJson = toConfigurationJson(object.getConfiguration());
  // The JSON is still useful when a file can't be read.
  const leaveOut = (error: unknown) => void console.warn('Could not load the files of an object:', error);
  // Each file lookup has its own catch, which logs the error and yields undefined, so a broken
  // image doesn't cost the caller the animation sources, or the reverse.
  return {
    rawJson,
    message: `\`rawJson\` is the configuration of "${object.getName()}" (not its name, behaviors, variables or effects): edit it and pass it complete, as a string, in \`raw_json\` of \`change_object_properties_effects\`.${getRawJsonAdvice(object.getType(), rawJson)}`,
    frameImageSizes: await getFrameImageSizes(project, rawJson).catch(leaveOut),
    modelAnimationSources: await getModelAnimationSources(project, rawJson).catch(leaveOut),
  };
}

/**
 * The first matching case wins, so the order matters. A Sprite that has frames gets advice about
 * coordinates and masks, while one without frames falls to the next test and gets the shape of an
 * animation instead.
 */
function getRawJsonAdvice(type: string, json: Json): string {
  const renameAdvice = ' Rename animations with `renamed_animations` (it updates the events).';
  if (getFrames(json).length > 0)
    return ' Frame coordinates are in image pixels (`frameImageSizes`); a custom collision mask needs `hasCustomCollisionMask: true` and `adaptCollisionMaskAutomatically: false`, with convex polygons. Rename animations or points with `renamed_animations`/`renamed_points` (they update the events).';
  if (type === 'Sprite')
    return ' An animation is `{ name, directions: [{ looping, timeBetweenFrames, sprites: [{ image }] }] }`, `image` being the name of an image resource (the other fields of a frame get their default values).';
  // With 8 columns in the atlas, for instance, the tile in row 2 and column 3 has the id 2 * 8 + 3
  // = 19, rows and columns being counted from 0.
  if (type === 'TileMap::SimpleTileMap')
    return ' `tilesWithHitBox` lists the ids (row * columnCount + column in the atlas) of the tiles with a full-tile hit box. The painted tiles are stored on each instance (`describe_instances` with `include_raw_json`).';
  // An empty list passes this test too, so a model without animations still gets the format for
  // adding one.
  if (Array.isArray(asRecord(json.content).animations))
    return ` An animation is \`{ name, source, loop }\`, \`source\` being one of \`modelAnimationSources\`.${renameAdvice}`;
  return getAnimations(json).length > 0 ? renameAdvice : '';
}

async function getFrameImageSizes(project: Project, json: Json) {
  // Frames often share an image, so the set makes sure that each one is loaded once.
  const names = [...new Set(getFrames(json).map(({ frame }) => String(frame.image)))];
  const sizes = await Promise.all(
    names.map(async (name) => [name, await loadImageSize(project, name)] as const),
  );
  // Images without a size are dropped. No frames at all gives undefined, whereas frames whose
  // sizes are all missing give an empty object.
  return names.length > 0 ? Object.fromEntries(sizes.filter(([, size]) => size)) : undefined;
}

/**
 * Lists the animation names found in the model or Spine file itself, which are the values that
 * source can take in the configuration.
 */
async function getModelAnimationSources(project: Project, json: Json): Promise<string[] | undefined> {
  const { modelResourceName, spineResourceName } = asRecord(json.content);
  if (!modelResourceName && !spineResourceName) return undefined;
  // Imported on demand, after the early return, so that inspecting an object without a model
  // doesn't load the renderer.
  const { CanvasResourcesLoader: loader } = await import('@editor/rendering/CanvasResourcesLoader');
  // A 3D model takes precedence if both names are set. The Spine loader wraps its data, hence
  // skeletonData.
  const source = modelResourceName
    ? await loader.get3DModel(project, String(modelResourceName))
    : (await loader.getSpineData(project, String(spineResourceName))).skeletonData;
  return source?.animations.map(({ name }) => name);
}
