/** Which callers may use which tools. */
import { aiServiceTools } from './aiServiceTools';

/** The version of the tool definitions that MCP clients and the command line speak. */
export const toolsVersion = 'v22';

export const aiServiceHandledToolNames: ReadonlySet<string> = new Set([
  ...Object.keys(aiServiceTools),
  'get_game_starter_summary',
]);

/** Older names. They are in no list of tools, but the command line and scripts can still call them. */
export const mcpHiddenToolNames: ReadonlySet<string> = new Set([
  'create_object',
  'inspect_object_properties',
  'change_object_property',
  'remove_behavior',
  'add_scene_events',
]);

export const notCallableFromScriptsToolNames: ReadonlySet<string> = new Set([
  ...aiServiceHandledToolNames,
  'initialize_project',
  'run_script',
  // Its screenshots only reach an agent as the result of a tool.
  'run_gameplay_test',
  'save_project',
  'read_script_api_definition',
  'read_gameplay_test_harness_guide',
]);
