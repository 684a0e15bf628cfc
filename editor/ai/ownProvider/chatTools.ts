/** The editor's tools, as a chat model gets them. */
import type { ChatTool } from '@app/channels';
import { editorFunctions, projectlessEditorFunctions } from '@editor/editor-functions/editorFunctions';
import type { JsonSchema } from '@editor/editor-functions/model/EditorFunction';
import { isUsableArgument } from '@editor/editor-functions/model/onlineArguments';
import { isListedEditorFunction } from '@editor/editor-functions/runEditorFunctionCalls';
import { getGameplayHarnessGuide } from '@editor/preview/gameplayTests/harnessGuide';
import { bundledTemplates } from '@editor/storage/bundledTemplates';
import { declareFunctions } from './declareFunctions';

/** Some providers refuse a request for a keyword that they don't know. The editor checks the arguments itself. */
function toPortableSchema({
  type,
  description,
  enum: values,
  required,
  properties,
  items,
  anyOf,
}: JsonSchema): JsonSchema {
  // The type can be missing, one name or a list of names. All become a list here, without "null":
  // `['string', 'null']` leaves `['string']`, which is sent as the plain type "string".
  const types = [type ?? []].flat().filter((each) => each !== 'null');
  // If several types are left, each becomes an alternative: `['string', 'number']` turns into
  // `anyOf: [{ type: 'string' }, { type: 'number' }]`, so `type` is never sent as a list. An
  // `anyOf` that the schema has itself comes first, and then its `type` is left out.
  const alternatives =
    anyOf?.map(toPortableSchema) ?? (types.length > 1 ? types.map((each) => ({ type: each })) : undefined);
  // Builds a new object instead of copying the schema: a keyword that isn't named here is dropped,
  // at whatever depth, because nested schemas go through the same function.
  return {
    ...(alternatives ? { anyOf: alternatives } : types[0] && { type: types[0] }),
    ...(description && { description }),
    ...(values && { enum: values }),
    ...(required && required.length > 0 && { required }),
    ...(properties && {
      properties: Object.fromEntries(
        Object.entries(properties)
          .filter(([, each]) => isUsableArgument(each))
          .map(([name, each]) => [name, toPortableSchema(each)]),
      ),
    }),
    ...(items && { items: toPortableSchema(items) }),
  };
}

/**
 * The empty `properties` must come before the spread, so that those of the schema replace it. A
 * function without arguments still gets an object schema with `properties`.
 */
const makeTool = (name: string, description: string, parameters: JsonSchema): ChatTool => ({
  type: 'function',
  function: { name, description, parameters: { properties: {}, ...toPortableSchema(parameters) } },
});

/** Schemas are long: all else is called from scripts. */
const directTools = new Set(['search_docs', 'read_full_docs', 'generate_events', 'run_script']);

/** For models that take little text. */
const fewestTools = new Set(['search_docs', 'generate_events', 'run_script']);

/**
 * Most games are made with these functions and arguments. Models get the others only when they ask for them, because all
 * this goes along with each request.
 */
export const usualArguments: Readonly<Record<string, readonly string[]>> = {
  read_game_project_json: ['path', 'maxDepth'],
  read_events_source: ['scope', 'function_name', 'event_ids', 'search'],
  create_scene: ['scene_name', 'include_ui_layer', 'background_color', 'is_first_scene'],
  create_or_replace_object: [
    ...['scope', 'object_name', 'object_type', 'target_object_scope'],
    'duplicated_object_name',
  ],
  inspect_object_properties_effects: ['scope', 'object_name', 'include_raw_json'],
  change_object_properties_effects: [
    ...['scope', 'object_name', 'changed_properties', 'raw_json'],
    'delete_this_object',
  ],
  add_behavior: ['scope', 'object_name', 'behavior_type', 'behavior_name'],
  change_behavior_property: [
    ...['scope', 'object_name', 'behavior_name', 'changed_properties'],
    'delete_this_behavior',
  ],
  describe_instances: ['scope', 'filter_by_object_name'],
  put_2d_instances: [
    ...['scope', 'object_name', 'layer_name', 'existing_instance_ids', 'new_instances_count'],
    ...['brush_kind', 'brush_position', 'brush_end_position', 'brush_position_anchor', 'row_count'],
    ...['column_count', 'instances_size', 'instances_rotation', 'instances_z_order', 'instances_hidden'],
  ],
  add_or_edit_variable: ['scope', 'variable_scope', 'object_name', 'variables'],
};

/**
 * Its schema is written out here, not taken from `editorFunctions`. Only the full set has this
 * tool: `makeProjectTools` leaves it out for models that take little text.
 */
const updatePlan = makeTool(
  'create_or_update_plan',
  'Shows the user your plan for work of three or more steps, and your progress. Send all tasks each time.',
  {
    type: 'object',
    properties: {
      tasks: {
        type: 'array',
        items: {
          type: 'object',
          properties: {
            id: { type: 'string' },
            title: { type: 'string' },
            status: { type: 'string', enum: ['pending', 'in_progress', 'done', 'voided'] },
          },
          required: ['id', 'title', 'status'],
        },
      },
    },
    required: ['tasks'],
  },
);

/**
 * Both `makeProjectTools` and `describeTools` start from this list, so a function that
 * `isListedEditorFunction` turns down is neither offered nor described by them.
 */
const listTools = (): [string, (typeof editorFunctions)[string]][] =>
  Object.entries(editorFunctions).filter(([name]) => isListedEditorFunction(name));

/** What a model gets that asks for other tools. */
export function describeTools(names: unknown): string {
  // The argument comes from the model unchecked. With `flat`, the single name "add_behavior" works
  // like the list `["add_behavior"]`, and anything that is no name just matches nothing.
  const wanted = new Set([names].flat());
  const known = listTools().map(([name]) => name);
  // Filters the known names by the wanted ones, not the other way round: `declareFunctions` would
  // throw on a name that `editorFunctions` lacks. Names asked for twice also come out once, in the
  // order of the editor's list.
  const found = known.filter((name) => wanted.has(name));
  if (found.length === 0) return `No such tools. There are: ${known.join(', ')}.`;
  const described = declareFunctions(found);
  // Whoever plays the game needs it next: asking for it would cost another turn.
  return wanted.has('run_gameplay_test')
    ? `${described}\n\n${getGameplayHarnessGuide(vn.JsPlatform.get().extensions)}`
    : described;
}

/**
 * Splits the listed functions in three: the direct ones become tools of their own, those of
 * `usualArguments` are declared in the instructions, and the rest is only named in
 * `describe_tools`, to be looked up when needed.
 */
function makeProjectTools(isShort: boolean): ChatTool[] {
  const direct = isShort ? fewestTools : directTools;
  // Must agree with `getInstructions`, which leaves out the declarations of the usual functions if
  // `isShort` is set. So `add_behavior` counts as described in the full set, but in the short one
  // `describe_tools` has to name it, or the model would not learn of it.
  const described = new Set<string>([...direct, ...(isShort ? [] : Object.keys(usualArguments))]);
  const others = listTools().flatMap(([name]) => (described.has(name) ? [] : [name]));
  return [
    ...(isShort ? [] : [updatePlan]),
    ...listTools()
      .filter(([name]) => direct.has(name))
      .map(([name, { description, inputSchema }]) => makeTool(name, description, inputSchema)),
    makeTool(
      'describe_tools',
      `Returns the arguments of further tools. Call these by their names in \`run_script\`, or with \`call_tool\`; \`run_gameplay_test\` works only with \`call_tool\`. They are: ${others.join(', ')}.`,
      {
        type: 'object',
        properties: { names: { type: 'array', items: { type: 'string' } } },
        required: ['names'],
      },
    ),
    makeTool('call_tool', 'Runs one tool that you know the arguments of.', {
      type: 'object',
      properties: {
        name: { type: 'string' },
        arguments_json: { type: 'string', description: 'The JSON text of an object with its arguments.' },
      },
      required: ['name', 'arguments_json'],
    }),
  ];
}

function makeStartTools(): ChatTool[] {
  // The name must exist in `projectlessEditorFunctions`: if it were renamed there, this line would
  // throw for each chat without a project.
  const { description, inputSchema } = projectlessEditorFunctions['initialize_project']!;
  const templates = bundledTemplates.map(({ slug, shortDescription }) => `"${slug}": ${shortDescription}`);
  return [makeTool('initialize_project', `${description} Templates: ${templates.join(' ')}`, inputSchema)];
}

/**
 * Holds two lists at most, one for each value of `isShort`, for as long as the module is loaded.
 */
const projectTools = new Map<boolean, ChatTool[]>();

/** The same ones each time: providers cache what a conversation has always begun with. */
export function getChatTools(hasProject: boolean, isShort: boolean): ChatTool[] {
  // These are built again on each call, and `isShort` makes no difference to them.
  if (!hasProject) return makeStartTools();
  // Built at the first request of its kind, then handed out as the same array. Callers must not
  // change it, or later requests would get the change too.
  const tools = projectTools.get(isShort) ?? makeProjectTools(isShort);
  projectTools.set(isShort, tools);
  return tools;
}
