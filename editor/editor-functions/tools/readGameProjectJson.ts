/*
 * The only tool here builds a simplified form of the project and lets `queryJsonByPath` pick,
 * filter and shorten a part of it. The project itself is never handed out.
 */
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { defineTool } from '../model/defineTool';
import { queryJsonByPath } from '../projectSummary/queryJsonByPath';
import { getSimplifiedProject } from '../projectSummary/simplifiedProject';

/**
 * The defaults are filled in before the query, so a call without arguments shows the whole
 * overview two levels deep, with strings of up to 200 characters.
 */
export const readGameProjectJson = defineTool({
  description:
    'Reads an overview of the project as JSON: properties, resources, globalObjects, globalObjectGroups, scenes (sceneName, objects, objectGroups, sceneVariables, layers, instancesOnSceneDescription), externalLayouts, externalEvents, globalVariables, extensions, tests. Events and single instances are not in it. Answers are kept to about 4000 tokens.',
  args: {
    path: z
      .string()
      .default('')
      .describe('Such as `scenes[0].objects` or `scenes[*].sceneName`. Empty for the whole.'),
    filter: z
      .strictObject({
        property: z.string(),
        value: z.union([z.string(), z.number(), z.boolean()]).optional(),
        startsWith: z.string().optional(),
        contains: z.string().optional(),
      })
      .optional()
      .describe(
        'Keeps the items of a list whose `property` has that `value`, or else starts with or contains a text.',
      ),
    maxDepth: z.int().min(0).max(100).default(2).describe('How many levels of lists and objects to show.'),
    maxStringLength: z.int().min(1).default(200),
    offset: z.int().min(0).default(0).describe('The first item of a list to show.'),
    limit: z.int().min(0).optional().describe('How many items of a list to show.'),
    countOnly: z.boolean().default(false).describe('Only count the items of a list.'),
  },
  returns: '{ result: any }',
  modifiesProject: false,
  renderForEditor: () => ({ text: msg('Inspect the game structure.') }),
  launchFunction({ project, args }) {
    // All arguments are passed on as they are, so their names must stay those of the options of
    // `queryJsonByPath`.
    const outcome = queryJsonByPath(getSimplifiedProject(project), args);
    // A failed query is already a result for the caller, with a message that helps to correct the
    // path.
    if (!outcome.success) return outcome;
    const { result, truncationWarning } = outcome;
    // Shortening isn't a failure: the warning goes into `message` beside the result, and the key
    // is absent when nothing was cut.
    return { success: true, result, ...(truncationWarning && { message: truncationWarning }) };
  },
});
