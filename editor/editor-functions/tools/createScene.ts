/*
 * Defines the tool that creates a scene, or an external layout when an existing scene is named as
 * its parent. It can be called again with the same name: an existing scene gets at most the layer
 * "UI" that it lacks, and an external layout already tied to the same scene is left alone. The
 * helpers check their input before they add anything. They return a message and meta data, which
 * the caller extends when the scene also becomes the first one.
 */
import type { Layer, Layout, Project } from '@core/library';
import { addItem } from '@editor/project/items/itemEdits';
import { projectItemKinds } from '@editor/project/items/projectItemKinds';
import { insertLayer } from '@editor/project/layerEdits';
import { setBackgroundColor } from '@editor/project/sceneSettings';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { defineTool } from '../model/defineTool';
import type { EditorFunctionRendering, EditorFunctionResult } from '../model/EditorFunction';
import { asTool, editAsTool } from '../model/editorChanges';
import { refuse } from '../model/results';
import { setGameProperty } from '../scenes/gameProperties';
import { parseBackgroundColor } from '../scenes/placeProperties';
import { getSceneNotFoundMessage } from '../scopes/resolveScope';

const createSceneArguments = z.object({
  scene_name: z.string().describe('The name of the new scene, or of the new external layout.'),
  include_ui_layer: z.boolean().optional().describe('Also adds a layer "UI", above the base layer.'),
  background_color: z.string().optional().describe('"255;128;0" or "#ff8000".'),
  is_first_scene: z.boolean().optional().describe('The game starts with it.'),
  as_external_layout_of_scene: z
    .string()
    .optional()
    .describe(
      'An existing scene. Creates an external layout instead: instances of the objects of that scene, which its events can create, such as one level of several.',
    ),
});

type Arguments = z.output<typeof createSceneArguments>;

export const createScene = defineTool({
  description:
    'Create an empty scene, or an external layout. One that exists already keeps its color: change it with `change_scene_properties_layers_effects_groups({ scope, changed_properties: [{ property_name: "backgroundColor", new_value: "#87ceeb" }] })`. Example: {"scene_name": "Level1", "include_ui_layer": true, "background_color": "#87ceeb", "is_first_scene": true}',
  args: createSceneArguments.shape,
  modifiesProject: true,
  renderForEditor({
    args: { scene_name, as_external_layout_of_scene: asExternalLayoutOfScene },
    editorCallbacks,
  }): EditorFunctionRendering {
    // Makes the same choice as launchFunction: a parent scene that is absent or empty means that a
    // scene is created.
    if (asExternalLayoutOfScene)
      return {
        text: msg(
          'Create external layout <0>{scene_name}</0> for scene <1>{asExternalLayoutOfScene}</1>. <2>Click to open it</2>.',
          { scene_name, asExternalLayoutOfScene },
        ),
        links: { 2: () => editorCallbacks.onOpenExternalLayout(scene_name) },
      };
    const tabs = { openEventsEditor: true, openSceneEditor: true, focusWhenOpened: 'scene' } as const;
    // The key in links is the number of the tag in the text, so <1> is the part that can be
    // clicked.
    return {
      text: msg('Create scene <0>{scene_name}</0>. <1>Click to open it</1>.', { scene_name }),
      links: { 1: () => editorCallbacks.onOpenLayout(scene_name, tabs) },
    };
  },
  launchFunction({ project, args }) {
    const { scene_name: name, as_external_layout_of_scene: sceneName } = args;
    // Only the check ignores spaces: a name that has other characters is used exactly as given.
    if (!name.trim()) refuse('`scene_name` cannot be empty: pass a name such as "Level1".');
    // Leaves before the code for scenes, so is_first_scene has no effect on an external layout;
    // createExternalLayout reports it as ignored.
    if (sceneName) return createExternalLayout(project, sceneName, args);
    const result = project.hasLayoutNamed(name) ? completeScene(project, args) : insertScene(project, args);
    if (!args.is_first_scene) return result;
    // By now the scene exists, whether it was just inserted or was already there, so an existing
    // scene can be made the first one too.
    setGameProperty(project, 'firstLayout', name);
    // The meta data is copied, then its flag is forced to true: completeScene may have returned
    // false, although setting the first scene is a change. The newSceneNames of an inserted scene
    // are kept.
    return {
      ...result,
      message: `${result.message} Also set as the first (startup) scene.`,
      meta: { ...result.meta, didModifyProject: true },
    };
  },
});

const insertUiLayer = (layout: Layout): Layer => insertLayer(layout.getLayers(), 'UI');

function insertScene(project: Project, args: Arguments): EditorFunctionResult {
  const { scene_name: name } = args;
  // Parsed before the scene is added, so that a refused color doesn't leave a half-made scene
  // behind. Without a color, the value is falsy and the background is left as it is.
  const color = args.background_color && parseBackgroundColor(args.background_color);
  addItem(project, projectItemKinds.scene, name, undefined, asTool);
  // Found again by its name, which launchFunction has checked to be free among the scenes.
  const layout = project.getLayout(name);
  // The layer and the color are set in one edit, separate from the one that adds the scene.
  editAsTool({ kind: 'layers', place: { project, layout }, isNewTypeUsed: true }, () => {
    if (args.include_ui_layer) insertUiLayer(layout);
    if (color) setBackgroundColor(layout, color);
  });
  return {
    success: true,
    message: `Created scene "${name}"${args.include_ui_layer ? ' with base layer + "UI" layer' : ''}.`,
    meta: { newSceneNames: [name] },
  };
}

function completeScene(
  project: Project,
  { scene_name: name, include_ui_layer }: Arguments,
): EditorFunctionResult {
  const layout = project.getLayout(name);
  // Nothing is added when the layer wasn't asked for or is already there. The flag then tells that
  // the project is unchanged, and a repeated call doesn't add a second "UI".
  if (!include_ui_layer || layout.getLayers().hasLayerNamed('UI'))
    return { success: true, message: `Scene "${name}" already exists.`, meta: { didModifyProject: false } };
  editAsTool({ kind: 'layers', place: { project, layout }, isNewTypeUsed: true }, () =>
    insertUiLayer(layout),
  );
  return { success: true, message: `Scene "${name}" already exists; added "UI" layer.` };
}

function createExternalLayout(project: Project, sceneName: string, args: Arguments): EditorFunctionResult {
  const { scene_name: name } = args;
  // These two checks throw before any edit, so a refused call adds no external layout.
  if (!project.hasLayoutNamed(sceneName))
    refuse(
      `${getSceneNotFoundMessage(project, sceneName)} \`as_external_layout_of_scene\` must name the existing scene whose objects and layers the external layout uses.`,
    );
  if (project.hasLayoutNamed(name))
    refuse(`A scene is already named "${name}": choose another name for the external layout.`);
  // Lists only the arguments that ask for something: is_first_scene set to false isn't mentioned.
  // With the UI layer and a color both given, the note starts with "include_ui_layer,
  // background_color ignored".
  const ignored = (['include_ui_layer', 'background_color', 'is_first_scene'] as const).filter(
    (key) => args[key],
  );
  const ignoredNote =
    ignored.length > 0
      ? ` (${ignored.join(', ')} ignored: an external layout has no layers or properties of its own).`
      : '';

  if (project.hasExternalLayoutNamed(name)) {
    // The same name with the same scene is a success without any change. With another scene, or
    // with none, the call is refused instead of moving the existing layout to the new scene,
    // because its instances rely on the objects and layers of the scene it has.
    const other = project.getExternalLayout(name).getAssociatedLayout();
    if (other !== sceneName)
      refuse(
        `External layout "${name}" already exists ${other ? `and is associated with scene "${other}"` : '(with no associated scene)'}. To change its scene, set its \`associatedScene\` property with \`change_scene_properties_layers_effects_groups\`.`,
      );
    return {
      success: true,
      message: `External layout "${name}" already exists (for scene "${sceneName}").${ignoredNote}`,
      meta: { didModifyProject: false },
    };
  }
  addItem(project, projectItemKinds['external-layout'], name, undefined, asTool);
  const externalLayout = project.getExternalLayout(name);
  // addItem receives only the kind and the name, so the link to the scene needs an edit of its
  // own. Until it is made, the instances of the layout have no scene to take objects and layers
  // from.
  editAsTool({ kind: 'properties', place: { project, externalLayout } }, () =>
    externalLayout.setAssociatedLayout(sceneName),
  );
  return {
    success: true,
    message: `Created external layout "${name}" for scene "${sceneName}".${ignoredNote} Its instances use the objects and layers of scene "${sceneName}": place them with \`put_2d_instances\`/\`put_3d_instances\` (or move existing ones with \`change_scene_properties_layers_effects_groups.move_instances\`) using scope { type: "external_layout", external_layout_name: "${name}" }. The scene creates them at runtime with the action \`CreateObjectsFromExternalLayout("${name}", 0, 0)\`.`,
    meta: { newExternalLayoutNames: [name] },
  };
}
