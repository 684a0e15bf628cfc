/** The tools that MCP clients get besides the editor functions. All of them work without a project. */

import { generationApi } from '@editor/services/generation';
import { findExample, listExamples } from '@editor/storage/exampleLibrary';
import { hasService } from '@foundation/services/serviceUrls';
import { getAppVersionWithHash } from '@foundation/version';
import * as z from 'zod';
import type { EditorHost } from '../EditorHost';
import { defineProjectlessTool } from '../model/defineTool';
import type { ProjectlessEditorFunction } from '../model/EditorFunction';
import { notLoggedInMessage } from '../model/EditorFunctionServices';
import { failure, refuse } from '../model/results';
import { toolsVersion } from '../model/toolNames';
import { howToAddResource } from '../resources/resourceAdditions';
import { runBatch } from '../runEditorFunctionCalls';
import { needsOnlineServicesMessage } from '../services/makeEditorFunctionServices';
import { describeOpenedProject, type McpToolDefinition } from './McpServer';

const maxListedTemplates = 60;

/**
 * Adapts an editor function that needs no project to the shape that the MCP server calls.
 * `readOnlyHint` is given only to tools that don't modify the project.
 */
const toServerTool = (
  host: EditorHost,
  name: string,
  tool: ProjectlessEditorFunction,
): McpToolDefinition => ({
  definition: {
    name,
    description: tool.description,
    inputSchema: tool.inputSchema,
    annotations: tool.modifiesProject ? undefined : { readOnlyHint: true },
  },
  // `runBatch` provides the environment that the calls of a batch share, and `args` is added to it
  // unchecked: `launchFunction` itself throws if the arguments don't match the schema. A result
  // without success becomes an error of the tool.
  async call(args) {
    const value = await runBatch(host, { runScriptReadOnly: true }, (request) =>
      tool.launchFunction({ ...request, args }),
    );
    return { value, isError: !value.success };
  },
});

/**
 * What differs between the two searches. `makeStoreSearch` turns each entry into a tool.
 */
interface StoreSearch {
  name: string;
  store: string;
  /** What to do with a result. */
  use: string;
  /** What to do in a build without the store. */
  otherWay: string;
  /**
   * Added to `search_terms`, which every search requires.
   */
  args: z.ZodRawShape;
}

/**
 * `name` is both the name of the MCP tool and the one sent to the lookup service, so changing it
 * here changes the request too.
 */
const storeSearches: StoreSearch[] = [
  {
    name: 'search_object_asset_store',
    store: 'asset store',
    use: 'Create a chosen object with `create_or_replace_object`, giving its `shortId` as `asset_id` (an effect goes on a 3D layer with `change_scene_properties_layers_effects_groups`).',
    otherWay: 'Create the object from scratch with `create_or_replace_object`.',
    args: { object_type: z.string().optional() },
  },
  {
    name: 'search_resource_store',
    store: 'resource store',
    use: 'Events and font properties that use the name of a sound or a font of the store get it.',
    otherWay: `Use a resource of the project (\`inspect_project_properties_resources\`). ${howToAddResource}`,
    args: { resource_kind: z.enum(['audio', 'font']).optional() },
  },
];

/**
 * The description is fixed when the tool is made: it explains how to use the results, or says that
 * online services are needed if the build has no generation service.
 */
const makeStoreSearch = (host: EditorHost, { name, store, use, otherWay, args: shape }: StoreSearch) =>
  defineProjectlessTool({
    description: `Search the ${store}. ${hasService('generation') ? use : needsOnlineServicesMessage('It')}`,
    args: { search_terms: z.string(), ...shape },
    modifiesProject: false,
    async launchFunction({ args }) {
      // A build without the service still lists the tool, so a call gets an answer that names
      // another way to reach the goal.
      if (!hasService('generation'))
        return failure(`${needsOnlineServicesMessage(`The ${store}`)} ${otherWay}`);
      // `refuse` throws, so `session` is never null below.
      const session = host.getSession() ?? refuse(notLoggedInMessage);
      const body = { name, arguments: args, toolsVersion, varnothVersionWithHash: getAppVersionWithHash() };
      // The output of the service is returned as the result of the tool, so its `success` decides
      // whether the agent sees an error.
      const { output } = await generationApi('POST /lookup-tool-call', { session, body });
      return output;
    },
  });

/**
 * Hidden in read-only mode, where a found object or resource couldn't be added to the project.
 */
export const makeLookupTools = (host: EditorHost): McpToolDefinition[] =>
  storeSearches.map((search) => ({
    ...toServerTool(host, search.name, makeStoreSearch(host, search)),
    isHiddenWhenReadOnly: true,
  }));

const listGameTemplates = defineProjectlessTool({
  description:
    'List the templates that a new project can start from with `create_project`. Only useful when no project is open.',
  args: {
    search: z.string().optional().describe('Words that the name, description or tags must all contain.'),
  },
  modifiesProject: false,
  async launchFunction({ args: { search = '' } }) {
    // An empty search gives one empty word, which every text includes, so all templates match.
    // "Platformer 3D" becomes "platformer" and "3d": both must occur, in any order and also inside
    // longer words.
    const words = search.toLowerCase().split(/\s+/);
    const matching = (await listExamples()).filter(({ name, shortDescription, tags }) => {
      const text = [name, shortDescription, ...tags].join(' ').toLowerCase();
      return words.every((word) => text.includes(word));
    });
    // Zero or negative when everything fits. With 75 matches, 60 are listed and the message
    // mentions 15 more; with 40 the value is -20 and there is no message.
    const omitted = matching.length - maxListedTemplates;
    return {
      success: true,
      templates: matching
        .slice(0, maxListedTemplates)
        .map(({ slug, name, shortDescription }) => ({ slug, name, shortDescription })),
      message: omitted > 0 ? `${omitted} more templates: use \`search\` to find others.` : undefined,
    };
  },
});

/**
 * The order matters: the check for an opened project and the search for the template come before
 * `createProject`, so a refused call or an unknown slug creates nothing.
 */
const makeCreateProject = (host: EditorHost) =>
  defineProjectlessTool({
    description: `Create a new game and open it in the editor. Only works when no project is open. The project is saved in the user's ${hasService('project') ? 'cloud projects if they are logged in and have room there, else in their projects folder' : 'projects folder'}; \`save_project\` saves later changes.`,
    args: {
      project_name: z
        .string({ error: 'Missing `project_name`.' })
        .trim()
        .min(1)
        .describe('The name of the game.'),
      template_slug: z
        .string()
        .trim()
        .optional()
        .describe('A `slug` from `list_game_templates`. Without it the project is empty, with one scene.'),
    },
    modifiesProject: true,
    async launchFunction({ args: { project_name: name, template_slug: slug } }) {
      const opened = host.getOpenedProject();
      if (opened)
        refuse(
          `Nothing was done: a project is already opened in the editor (${describeOpenedProject(opened)}). A new project can only be created when none is opened: work on this one, or ask the user to close it first.`,
        );
      // A slug that is empty after trimming counts as none: no template is looked up and the
      // project starts empty.
      const template = slug ? await findExample(slug) : null;
      if (slug && !template)
        return failure(`No game template with the slug "${slug}": use \`list_game_templates\` to find one.`);
      if (!(await host.createProject(name, template)))
        return failure('The project could not be created (possibly a network error). Try again.');
      const origin = slug ? `from the template "${slug}"` : 'empty (one scene)';
      // Read again after the creation, because the host decides whether the project goes to the
      // cloud or to a folder, and the answer must tell the agent which.
      const created = host.getOpenedProject();
      const place = created?.isCloudProject
        ? 'in the Kelvaro cloud projects of the user'
        : `as ${created?.location}`;
      return {
        success: true,
        message: `Created the project "${name}" ${origin}, opened in the editor and saved ${place}.`,
      };
    },
  });

/**
 * `opensProject` makes `callMcpTool` forget the project that the session knew, so that the next
 * call accepts the created one. `noOpenedProjectHint` ends up in the refusal that an agent gets
 * while no project is open.
 */
export const makeProjectCreationTools = (host: EditorHost): McpToolDefinition[] => [
  toServerTool(host, 'list_game_templates', listGameTemplates),
  {
    ...toServerTool(host, 'create_project', makeCreateProject(host)),
    opensProject: true,
    noOpenedProjectHint: 'if they want a new game, create it with `create_project`',
  },
];
