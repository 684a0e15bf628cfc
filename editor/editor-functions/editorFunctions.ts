/** The tables of all tools. Agents see them in this order. */

import { aiServiceTools, getGameStarterSummary } from './model/aiServiceTools';
import type { EditorFunction, ProjectlessEditorFunction } from './model/EditorFunction';
import { changeGameplayTests } from './tools/changeGameplayTests';
import { changeInstancesRawJson } from './tools/changeInstancesRawJson';
import { changeScene } from './tools/changeScene';
import { createScene } from './tools/createScene';
import { describeInstances } from './tools/describeInstances';
import { changeCustomFunction } from './tools/extensions/changeCustomFunction';
import { createCustomFunction } from './tools/extensions/createCustomFunction';
import { changeCustomBehavior, createCustomBehavior } from './tools/extensions/customBehaviors';
import { changeCustomObject, createCustomObject } from './tools/extensions/customObjects';
import { changeExtensionProperties, createExtension } from './tools/extensions/extensions';
import { inspectExtensionTool } from './tools/extensions/inspectExtension';
import { generateEvents } from './tools/generateEvents';
import { initializeProject } from './tools/initializeProject';
import { inspectScene } from './tools/inspectScene';
import { addBehaviorTool } from './tools/objects/addBehavior';
import {
  changeBehaviorPropertyTool,
  inspectBehaviorPropertiesTool,
  removeBehaviorTool,
} from './tools/objects/behaviorProperties';
import { changeObjectPropertiesTool } from './tools/objects/changeObject';
import { createOrReplaceObjectTool } from './tools/objects/createObject';
import { inspectObjectPropertiesTool } from './tools/objects/inspectObject';
import {
  changeProjectPropertiesResources,
  inspectProjectPropertiesResources,
} from './tools/projectPropertiesResources';
import { put2dInstances, put3dInstances } from './tools/putInstances';
import { readFullDocs, readJavaScriptReferenceTool, searchDocs } from './tools/readDocs';
import { readEventsSource, readSceneEvents } from './tools/readEvents';
import { readGameProjectJson } from './tools/readGameProjectJson';
import { runGameplayTest } from './tools/runGameplayTest';
import { makeRunScript } from './tools/runScript';
import { addOrEditVariable, inspectVariables } from './tools/variableTools';

/** The tools that need an open project. One tool may have several names. */
export const editorFunctions: Readonly<Record<string, EditorFunction>> = {
  run_script: makeRunScript(() => editorFunctions),

  // Objects and behaviors
  create_or_replace_object: createOrReplaceObjectTool,
  create_object: createOrReplaceObjectTool,
  inspect_object_properties_effects: inspectObjectPropertiesTool,
  inspect_object_properties: inspectObjectPropertiesTool,
  change_object_properties_effects: changeObjectPropertiesTool,
  change_object_property: changeObjectPropertiesTool,
  add_behavior: addBehaviorTool,
  remove_behavior: removeBehaviorTool,
  inspect_behavior_properties: inspectBehaviorPropertiesTool,
  change_behavior_property: changeBehaviorPropertyTool,

  // Instances
  describe_instances: describeInstances,
  put_2d_instances: put2dInstances,
  put_3d_instances: put3dInstances,
  change_instances_raw_json: changeInstancesRawJson,

  // Events
  read_scene_events: readSceneEvents,
  read_events_source: readEventsSource,
  add_scene_events: generateEvents,
  generate_events: generateEvents,

  // Scenes, the project and variables
  read_game_project_json: readGameProjectJson,
  create_scene: createScene,
  inspect_scene_properties_layers_effects: inspectScene,
  change_scene_properties_layers_effects_groups: changeScene,
  inspect_project_properties_resources: inspectProjectPropertiesResources,
  change_project_properties_resources: changeProjectPropertiesResources,
  inspect_variables: inspectVariables,
  add_or_edit_variable: addOrEditVariable,

  // Extensions
  inspect_extension: inspectExtensionTool,
  create_extension: createExtension,
  change_extension_properties: changeExtensionProperties,
  create_custom_behavior: createCustomBehavior,
  change_custom_behavior: changeCustomBehavior,
  create_custom_object: createCustomObject,
  change_custom_object: changeCustomObject,
  create_custom_function: createCustomFunction,
  change_custom_function: changeCustomFunction,

  // Gameplay tests
  run_gameplay_test: runGameplayTest,
  change_gameplay_tests: changeGameplayTests,

  // Documentation
  read_full_docs: readFullDocs,
  search_docs: searchDocs,
  read_javascript_reference: readJavaScriptReferenceTool,

  ...aiServiceTools,
};

/**
 * Kept apart because these run with `project` being null, as `initialize_project` does when it
 * creates the first one. `run_script` is given a getter for `editorFunctions` alone, so a tool
 * listed here isn't in the table it receives. A tool that reads or edits the open project belongs
 * in the other table. Names should stay unique across both, since `findAnyTool` stops at the first
 * table that has the name.
 */
export const projectlessEditorFunctions: Readonly<Record<string, ProjectlessEditorFunction>> = {
  initialize_project: initializeProject,
  get_game_starter_summary: getGameStarterSummary,
};

/** Names come from outside, and "constructor" is no tool. */
export const findTool = <Tool>(table: Readonly<Record<string, Tool>>, name: string): Tool | undefined =>
  Object.hasOwn(table, name) ? table[name] : undefined;

/**
 * Looks in the project tools first and falls through to the others: `initialize_project` gives
 * undefined in the first table and is then found in the second. Both lookups go through
 * `findTool`, so an inherited name such as `constructor` ends as undefined instead of a function
 * of `Object`. The result may be of either type, so a caller that wants to run it still has to
 * find out whether it needs a project; for that, ask one table with `findTool`.
 */
export const findAnyTool = (name: string) =>
  findTool(editorFunctions, name) ?? findTool(projectlessEditorFunctions, name);
