/** The editor's tools, as a chat model gets them. */
import type { ChatTool } from '@app/channels';
import { editorFunctions, projectlessEditorFunctions } from '@editor/editor-functions/editorFunctions';
import type { JsonSchema } from '@editor/editor-functions/model/EditorFunction';
import { isListedEditorFunction } from '@editor/editor-functions/runEditorFunctionCalls';
import { getGameplayHarnessGuide } from '@editor/preview/gameplayTests/harnessGuide';
import { bundledTemplates } from '@editor/storage/bundledTemplates';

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
  const types = [type ?? []].flat().filter((each) => each !== 'null');
  const alternatives =
    anyOf?.map(toPortableSchema) ?? (types.length > 1 ? types.map((each) => ({ type: each })) : undefined);
  return {
    ...(alternatives ? { anyOf: alternatives } : types[0] && { type: types[0] }),
    ...(description && { description }),
    ...(values && { enum: values }),
    ...(required && required.length > 0 && { required }),
    ...(properties && {
      properties: Object.fromEntries(
        Object.entries(properties).map(([name, each]) => [name, toPortableSchema(each)]),
      ),
    }),
    ...(items && { items: toPortableSchema(items) }),
  };
}

const makeTool = (name: string, description: string, parameters: JsonSchema): ChatTool => ({
  type: 'function',
  function: { name, description, parameters: { properties: {}, ...toPortableSchema(parameters) } },
});

/** Most games are made with these. Models get all others only when they ask for them, because each turn costs. */
const usualTools = new Set([
  'read_game_project_json',
  'read_events_source',
  'generate_events',
  'search_docs',
  'read_full_docs',
  'create_scene',
  'create_or_replace_object',
  'inspect_object_properties_effects',
  'change_object_properties_effects',
  'add_behavior',
  'inspect_behavior_properties',
  'change_behavior_property',
  'describe_instances',
  'put_2d_instances',
  'add_or_edit_variable',
  'run_script',
]);

/** For models that take little text. */
const fewestTools = new Set(['search_docs', 'generate_events', 'run_script']);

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

const listTools = (): [string, (typeof editorFunctions)[string]][] =>
  Object.entries(editorFunctions).filter(([name]) => isListedEditorFunction(name));

const getOtherToolNames = (described: ReadonlySet<string> = usualTools): string[] =>
  listTools().flatMap(([name]) => (described.has(name) ? [] : [name]));

/** What a model gets that asks for other tools. */
export function describeTools(names: unknown): string {
  const wanted = new Set([names].flat());
  const found = listTools().filter(([name]) => wanted.has(name));
  if (found.length === 0) return `No such tools. There are: ${getOtherToolNames().join(', ')}.`;
  const described = JSON.stringify(
    found.map(([name, { description, inputSchema }]) => ({
      name,
      description,
      arguments: toPortableSchema(inputSchema),
    })),
  );
  // Whoever plays the game needs it next: asking for it would cost another turn.
  return wanted.has('run_gameplay_test')
    ? `${described}\n\n${getGameplayHarnessGuide(vn.JsPlatform.get().extensions)}`
    : described;
}

const makeProjectTools = (described: ReadonlySet<string>): ChatTool[] => [
  ...(described === usualTools ? [updatePlan] : []),
  ...listTools()
    .filter(([name]) => described.has(name))
    .map(([name, { description, inputSchema }]) => makeTool(name, description, inputSchema)),
  makeTool(
    'describe_tools',
    `Returns the arguments of further tools, which you then run with \`call_tool\`, or by their names in \`run_script\` (not \`run_gameplay_test\`): ${getOtherToolNames(described).join(', ')}.`,
    {
      type: 'object',
      properties: { names: { type: 'array', items: { type: 'string' } } },
      required: ['names'],
    },
  ),
  makeTool('call_tool', 'Runs a tool that `describe_tools` has described.', {
    type: 'object',
    properties: {
      name: { type: 'string' },
      arguments_json: { type: 'string', description: 'The JSON text of an object with its arguments.' },
    },
    required: ['name', 'arguments_json'],
  }),
];

function makeStartTools(): ChatTool[] {
  const { description, inputSchema } = projectlessEditorFunctions['initialize_project']!;
  const templates = bundledTemplates.map(({ slug, shortDescription }) => `"${slug}": ${shortDescription}`);
  return [makeTool('initialize_project', `${description} Templates: ${templates.join(' ')}`, inputSchema)];
}

const projectTools = new Map<ReadonlySet<string>, ChatTool[]>();

/** The same ones each time: providers cache what a conversation has always begun with. */
export function getChatTools(hasProject: boolean, isShort: boolean): ChatTool[] {
  if (!hasProject) return makeStartTools();
  const described = isShort ? fewestTools : usualTools;
  const tools = projectTools.get(described) ?? makeProjectTools(described);
  projectTools.set(described, tools);
  return tools;
}
