/*
 * Creates a project through the editor's `onCreateProject` callback and reports what it was
 * started from. The template argument is reduced to a slug or null, the callback runs under a
 * retry, and the new project is then read for its scenes' events if that was asked for. An error
 * while creating or reading ends in one shared failure result.
 */
import { renderEventsAsText } from '@editor/project/events/eventsAsText';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { defineProjectlessTool } from '../model/defineTool';
import { failure, refuse } from '../model/results';
import { getSceneNames } from '../scopes/resolveScope';

export const initializeProject = defineProjectlessTool({
  description: 'Create a new project, empty or from a starter template. Only while no project is open.',
  args: {
    project_name: z.string().describe('The name of the game.'),
    template_slug: z.string().describe('The slug of a starter template, or "empty".'),
    also_read_existing_events: z.boolean().optional().describe('Also return the events of every scene.'),
    project_file_url: z.string().optional().describe("The location of the template's project file."),
  },
  modifiesProject: true,
  renderForEditor: ({ args }) => ({
    text: msg('Set up the base for your project <0>{project_name}</0>.', args),
  }),
  async launchFunction({ args, editorCallbacks }) {
    // Letter case is ignored but spaces aren't, so "Empty" counts as empty while " empty" is
    // passed on as a slug. When this is true, a given `project_file_url` is dropped as well.
    const isEmpty = ['', 'none', 'empty'].includes(args.template_slug.toLowerCase());
    try {
      const { exampleSlug, createdProject } = await retryIfFailed({ times: 2 }, () =>
        editorCallbacks.onCreateProject({
          name: args.project_name,
          exampleSlug: isEmpty ? null : args.template_slug,
          projectFileUrl: isEmpty ? null : (args.project_file_url ?? null),
        }),
      );
      if (!createdProject) refuse('No project was created.');
      const readEvents = (name: string) =>
        [name, renderEventsAsText({ eventsList: createdProject.getLayout(name).getEvents() })] as const;
      // The slug reported here is the one the callback answered with, not the requested one, so a
      // null from it reads as an empty project.
      return {
        success: true,
        eventsAsTextByScene: args.also_read_existing_events
          ? Object.fromEntries(getSceneNames(createdProject).map(readEvents))
          : undefined,
        message: exampleSlug
          ? `Initialized project from template "${exampleSlug}".`
          : 'Initialized empty project (1 scene).',
        initializedProject: true,
        initializedFromTemplateSlug: exampleSlug ?? undefined,
        meta: { createdProject },
      };
    } catch (error) {
      console.error('[initialize_project] Failed:', error);
      return failure('Unable to initialize project (possibly a network error). Try again.');
    }
  },
});
