/** The arguments of `generate_events`, and how the chat shows them. */

import { placementRelations } from '@editor/services/generatedEvents';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import * as z from 'zod';
import { renderEditAsDiff } from '../eventScript/sourceEdits';
import type { EditorFunctionRendering, EditorFunctionRenderOptions } from '../model/EditorFunction';
import { forAiService } from '../model/onlineArguments';
import {
  getEventsFunctionReferenceFromArgs,
  getSceneNameFromArgs,
  getScopeLabelFromArgs,
} from '../model/scopeArguments';
import { eventsScopeArguments, linkToSceneEvents } from './scopeEvents';

/**
 * Only the shape is checked here, and an unknown key is refused. The rules between fields, such as
 * a relation that needs a target, are checked once the target is looked up in the sheet. As every
 * field is optional, a batch without a script gets through and is refused by the compiler, unless
 * it is a deletion.
 */
const eventBatch = z.strictObject({
  event_script: z.string().max(1_000_000).optional().describe('The events to write, as EventScript.'),
  edits: z
    .array(
      z.strictObject({ old_string: z.string(), new_string: z.string(), replace_all: z.boolean().optional() }),
    )
    .max(200)
    .optional()
    .describe(
      "In place of `event_script`: exact replacements in the target's source, whose first line isn't indented, or in the code of a `js` event. They need one of the two `replace_…_sub_events` relations.",
    ),
  placement_relation: z
    .enum(placementRelations)
    .optional()
    .describe('Where the events go. Default: `append_to_end`, which takes no target.'),
  placement_target_event_id: z
    .string()
    .optional()
    .describe(
      'An id such as "event-2.1", as the sheet reads before this call, or the name of a group. `delete` takes several, separated by commas.',
    ),
  placement_expected_parent_event_id: z
    .string()
    .optional()
    .describe("Refuses the call if this isn't the target's parent."),
  expected_event_source: z
    .string()
    .optional()
    .describe("The target's first lines as you read them. Refuses the call if it reads differently now."),
  placement_rationale: z.string().optional().describe('Shown to the user.'),
  events_description: z.string().optional().describe(forAiService),
});

/**
 * A plain record of fields rather than a finished schema, which lets it take in the shared scope
 * arguments by spreading. The type of the parsed arguments below is therefore derived by wrapping
 * it in `z.ZodObject`.
 */
export const generateEventsArguments = {
  ...eventsScopeArguments,
  event_batches: z
    .array(eventBatch)
    .max(200)
    .optional()
    .describe('One for each place in the sheet. All are applied, or none.'),
  extension_names_list: z
    .string()
    .describe('Extensions to install from the store, separated by commas. Usually "".'),
  events_description: z.string().optional().describe(forAiService),
  objects_list: z.string().optional().describe(forAiService),
  placement_hint: z.string().optional().describe(forAiService),
  estimated_complexity: z.number().optional().describe(forAiService),
};

/**
 * The type after parsing, in which optional fields may be undefined.
 */
export type EventBatch = z.output<typeof eventBatch>;
export type GenerateEventsArguments = z.output<z.ZodObject<typeof generateEventsArguments>>;

/**
 * Lists what the chat shows when the call is unfolded: the description of the whole call, then the
 * batches in the order they were sent, then the hints. The edits of a batch are shown as one diff
 * each.
 */
function listDetails({ event_batches = [], ...args }: GenerateEventsArguments) {
  type Detail = [MessageDescriptor, string | undefined];
  const details: Detail[] = [
    [msg('Description'), args.events_description],
    ...event_batches.flatMap((batch): Detail[] => [
      [msg('Description'), batch.events_description],
      [msg('Events script'), batch.event_script],
      ...(batch.edits ?? []).map((edit): Detail => [msg('Edit'), `\n${renderEditAsDiff(edit)}`]),
      [msg('Placement'), batch.placement_relation],
      [msg('Target event'), batch.placement_target_event_id],
      [msg('Expected parent event'), batch.placement_expected_parent_event_id],
      [msg('Placement rationale'), batch.placement_rationale],
    ]),
    [msg('Generation hint'), args.placement_hint],
    [msg('Related objects'), args.objects_list],
  ];
  // Rows without text are dropped. A batch with just a script and a relation gives two rows,
  // "Events script" and "Placement".
  return details.flatMap(([label, text]) => (text ? { label, text } : []));
}

/**
 * Chooses the sentence for the call by where the events go. The `<0>` in a text marks the part
 * that `links[0]` makes clickable, so the two have to be changed together.
 */
function renderLine({ args, editorCallbacks }: EditorFunctionRenderOptions<GenerateEventsArguments>) {
  const scene_name = getSceneNameFromArgs(args);
  // Without a scene, the call is about a function of an extension, which gets a link, or about a
  // scope that can only be named by its label.
  if (!scene_name) {
    const reference = getEventsFunctionReferenceFromArgs(args);
    if (!reference) return { text: msg('Write events in {0}.', { 0: getScopeLabelFromArgs(args) }) };
    // What remains in `names` tells the callback which function to open in the extension.
    const { functionReference, extensionName, ...names } = reference;
    return {
      text: msg('Generate events in function <0>{0}</0>.', { 0: functionReference }),
      links: { 0: () => editorCallbacks.onOpenEventsFunctionsExtension(extensionName, names) },
    };
  }
  const links = linkToSceneEvents(editorCallbacks, scene_name);
  // A description wins over a placement hint: if both are given, the hint isn't in this line, but
  // still among the details.
  if (args.events_description)
    return { text: msg('Write events for scene <0>{scene_name}</0>.', { scene_name }), links };
  const placementHint = args.placement_hint;
  const text = placementHint
    ? msg('Adapt events in scene <0>{scene_name}</0> ("{placementHint}").', { scene_name, placementHint })
    : msg('Update events in scene <0>{scene_name}</0>.', { scene_name });
  return { text, links };
}

/**
 * The details are always announced but only built once they are to be shown, as scripts and diffs
 * can be long.
 */
export const renderGenerateEvents = (
  options: EditorFunctionRenderOptions<GenerateEventsArguments>,
): EditorFunctionRendering => ({
  ...renderLine(options),
  hasDetailsToShow: true,
  details: options.shouldShowDetails ? listDetails(options.args) : undefined,
});
