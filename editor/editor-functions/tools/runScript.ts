/*
 * Offers the other tools to a script as functions, runs the script, and fits its outcome into a
 * result of limited size. Each call of the script goes through `launch`, which checks for a stop
 * and for read-only mode before it hands over to the tool. The calls share the context of this
 * one, and so its project: a later call sees what an earlier one did.
 */
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { defineTool, doesCallModifyProject } from '../model/defineTool';
import type { EditorFunction } from '../model/EditorFunction';
import { refuse } from '../model/results';
import { notCallableFromScriptsToolNames } from '../model/toolNames';
import { budgetRunScriptResult } from '../scripts/budgetRunScriptResult';
import { type ExposedScriptFunction, runEditorScript } from '../scripts/runEditorScript';

/** It is in the table whose tools it offers, so it gets that table late. */
export const makeRunScript = (getTools: () => Readonly<Record<string, EditorFunction>>): EditorFunction =>
  defineTool({
    description:
      'Run JavaScript that calls the other tools as async functions, to do many steps in one call: `await create_scene({ scene_name: "Menu" })`. Await every call. A failed call stops the script; what was done before stays applied. `return` or `console.log` what you want to read: the outputs of reading functions are not echoed. At most 600 calls; no files, network or timers.',
    args: {
      js_code: z
        .string({ error: 'run_script requires a `js_code` string argument (the JavaScript to run).' })
        .min(1)
        .describe('The body of an async function.'),
      omit_successful_calls: z
        .boolean()
        .optional()
        .describe(
          'Report only the calls that failed or gave warnings: shorter, when you return what you need.',
        ),
      title: z.string().optional().describe('A few words that tell the user what the script does.'),
    },
    modifiesProject: true,
    renderForEditor: ({ args: { title } }) => ({
      text: title ? msg('{title}', { title }) : msg('Run a script'),
    }),
    async launchFunction(context) {
      const isReadOnly = context.runScriptReadOnly;
      // The table is asked for at launch, when it is complete. In read-only mode, tools that are
      // marked as modifying aren't offered at all.
      const functions = Object.entries(getTools())
        .filter(
          ([name, tool]) =>
            !notCallableFromScriptsToolNames.has(name) && !(isReadOnly && tool.modifiesProject),
        )
        .map(
          ([name, tool]): ExposedScriptFunction => ({
            name,
            modifiesProject: tool.modifiesProject,
            // The default lets a script call a tool without any argument.
            async launch(args = {}) {
              // Checked at the start of each call: one that is already running isn't ended here,
              // but has the same signal in its context.
              if (context.signal?.aborted) refuse('The user stopped the script.');
              // Some tools, such as `run_gameplay_test`, are marked as not modifying and yet save
              // with certain arguments. The filter above lets them through, so each call has to be
              // checked with its own arguments.
              if (isReadOnly && doesCallModifyProject(tool, args)) refuse('The project is opened read-only');
              // The arguments of the script itself are replaced by those of the call.
              // `isCalledFromScript` lets tools behave differently: `read_events_source` then
              // allows up to 1000000 characters instead of 30000.
              return tool.launchFunction({ ...context, args, isCalledFromScript: true });
            },
          }),
        );
      const { js_code, omit_successful_calls = false } = context.args;
      return budgetRunScriptResult(await runEditorScript(js_code, functions), omit_successful_calls);
    },
  });
