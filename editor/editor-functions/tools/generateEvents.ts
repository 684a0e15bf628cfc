/*
 * Runs the tool that writes events: it checks the request, has the events generated or compiled,
 * and applies the answer to the sheet as an undoable edit. `writeEvents` records what the targets
 * look like, calls `context.generateEvents` and hands the answer to `receiveGeneration`, which
 * finds the sheet again and compares it with that record before anything is applied. Since the
 * user can keep editing during the wait, nothing found before an `await` may be used for writing
 * after it. Edits of `js` code take a shorter path through `editCode`, without the service.
 */
import type { BaseEvent, EventsList } from '@core/library';
import type { StepCompanion } from '@editor/project/edits/History';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { type AiGeneratedEvent, type GenerationBatch, isWritten } from '@editor/services/generatedEvents';
import { untilAborted } from '@foundation/async/untilAborted';
import { findCodeProblems } from '../eventScript/compiler/findProblems';
import {
  collectEventsByPath,
  type EventsByPath,
  findEventPathsByAiGeneratedEventId,
} from '../eventScript/eventPaths';
import {
  applyJsCodeEdits,
  getEventSourceText,
  type PreparedEdits,
  prepareEventSourceEdits,
  renderEditedEventSnippet,
  replacesSubEvents,
} from '../eventScript/sourceEdits';
import { renderSingleEventAsEventScript } from '../eventScript/writeEventScript';
import { applyGeneratedEventOperations, overwritesSubEvents } from '../events/applyGeneratedEventOperations';
import { applyFixUps, checkFixUps } from '../events/fixUps';
import {
  type EventBatch,
  type GenerateEventsArguments,
  generateEventsArguments,
  renderGenerateEvents,
} from '../events/generateEventsArguments';
import { getScopeEventsList } from '../events/scopeEvents';
import { defineTool } from '../model/defineTool';
import type { EditorFunctionContext, EditorFunctionResult } from '../model/EditorFunction';
import { editAsTool } from '../model/editorChanges';
import { failure, getErrorMessage, quoteNames, refuse } from '../model/results';
import { whenSet } from '../projectSummary/whenSet';
import { resolveWritableScope } from '../scopes/resolveScope';

type Context = EditorFunctionContext<GenerateEventsArguments>;
type Target = ReturnType<typeof resolveTarget>;

/**
 * Counted in characters. A longer source is left out entirely rather than cut, because a shortened
 * one would look like the complete event.
 */
const maxSentSourceLength = 30_000;

/** Call it again after every await: the user may have deleted what it found. */
function resolveTarget({ project, args }: Context) {
  const scope = resolveWritableScope(project, args.scope);
  const { externalEvents, layout } = scope;
  // Checked before the list of events is looked up, since names in external events are resolved
  // against a scene.
  if (externalEvents && !layout)
    refuse(
      `External events "${externalEvents.name}" have no associated scene and no scene links to them: their events would have no objects nor variables. Add a \`link "${externalEvents.name}"\` event to the scene they are for first, or write the events in that scene.`,
    );
  return { scope, ...getScopeEventsList(scope, args.function_name) };
}

/**
 * Both ways of writing, generated events and `js` code, go through here, so each becomes one step
 * of the sheet's history. `companions` tie other changes to that step: variables added for the
 * events disappear when it is undone.
 */
const editEvents = <Result>(
  { scope, eventsList, eventsFunction }: Target,
  ids: string[],
  change: () => Result,
  companions?: readonly StepCompanion[],
) =>
  editAsTool(
    {
      kind: 'events',
      place: { ...scope, eventsFunction },
      events: eventsList,
      newOrChangedAiGeneratedEventIds: new Set(ids),
    },
    change,
    { companions },
  );

/** One entry for each batch: null for those without edits. */
function prepareEdits(eventsList: EventsList, batches: EventBatch[]): (PreparedEdits | null)[] {
  // Prepares the edits of all batches before refusing, so one call reports every problem at once.
  // The label with the batch number is left out for a single batch, where it would say nothing.
  const outcomes = batches.map((batch, index) =>
    prepareEventSourceEdits({
      eventsList,
      batch,
      batchLabel: batches.length > 1 ? `Batch ${index + 1}: ` : '',
    }),
  );
  const messages = outcomes.flatMap((outcome) => (outcome?.success === false ? outcome.message : []));
  if (messages.length > 0) refuse([...messages, 'Nothing was changed.'].join('\n'));
  // Batches without edits keep their place as null, because later code pairs edits and batches by
  // index.
  return outcomes.map((outcome) => (outcome?.success ? outcome : null));
}

/**
 * Pass null for `eventsList` when the ids in the edits may no longer point to the edited events.
 * The snippet then has to come from the prepared edits alone.
 */
const getSnippets = (eventsList: EventsList | null, edits: (PreparedEdits | null)[]) =>
  edits
    .filter((each) => each !== null)
    .map((preparedEdits) => ({
      eventId: preparedEdits.eventId,
      replacements: preparedEdits.replacementsSummary,
      snippet: renderEditedEventSnippet({ eventsList, preparedEdits }),
    }));

function editCode(target: Target, edits: (PreparedEdits | null)[]): EditorFunctionResult {
  const { eventsList } = target;
  // A batch without edits is null and fails this test too, so a `js` edit can't be mixed with a
  // script batch. Past this point the type guard has narrowed the list to real edits.
  if (!edits.every((each): each is PreparedEdits => !!each?.isJsCode))
    refuse(
      'The `edits` of a `js` event are applied directly, without generating events: give them in a `generate_events` call of their own, apart from the other batches. Nothing was changed.',
    );
  const ids = edits.map(({ eventId }) => eventId);
  // Each batch starts from the current code, so the second would undo the first.
  if (new Set(ids).size < ids.length)
    refuse('Give all `edits` of one `js` event in the same batch. Nothing was changed.');
  // The list of ids is empty because no generated event is involved. The loop lies inside one
  // edit, so changes to several `js` events are undone together.
  editEvents(target, [], () => {
    for (const preparedEdits of edits) applyJsCodeEdits({ eventsList, preparedEdits });
  });
  // Problems in the new code are reported as warnings after the change and don't prevent it.
  const warnings = edits.flatMap(({ eventId, editedText }) =>
    findCodeProblems(editedText).map((problem) => `${eventId}: ${problem}`),
  );
  return {
    success: true,
    message: `Changed the code of the \`js\` event(s) ${ids.join(', ')}.`,
    editedEventSnippets: getSnippets(eventsList, edits),
    ...whenSet({ warnings: warnings.join('\n') }),
  };
}

/**
 * `replacesSubEvents` has three outcomes: true and false both mean that the event is replaced,
 * with or without its sub-events, and undefined that it is not. Testing for truth would miss the
 * relation that keeps the sub-events.
 */
const replacesEvent = ({ placement_relation: relation }: EventBatch) =>
  replacesSubEvents(relation) !== undefined;

/** With its id, which is its position. The sub-events only count if the batch removes them. */
function getTargetSource(
  eventsList: EventsList,
  { placement_relation: relation, placement_target_event_id: target }: EventBatch,
): string | null {
  // A batch without a target gives null both before and after the wait, so it can't count as
  // changed.
  if (!target) return null;
  const includeSubEvents = relation === 'delete' || !!replacesSubEvents(relation);
  const getSource = (eventIdOrGroupName: string) =>
    getEventSourceText({ eventsList, eventIdOrGroupName, includeSubEvents });
  // A deletion can have several targets.
  const getSources = () => target.split(',').map((each) => getSource(each.trim()));
  // The whole text is tried first, since a group's name may contain a comma. If nothing is found
  // it is taken as a list, where a missing target adds an empty part: "event-0, event-9" gives the
  // source of event-0 and a line break.
  return getSource(target) ?? getSources().join('\n');
}

/** What the targets were when the generation began. */
interface FormerTargets {
  /** One for each batch. */
  sources: (string | null)[];
  /** Only if a service may choose targets by itself. */
  events: FormerEvents | null;
}

interface FormerEvents {
  eventsByPath: EventsByPath;
  /** An event that the user rewrites stays the same object. */
  contents: ReadonlyMap<BaseEvent, EventContent>;
}

interface EventContent {
  source: string;
  subEvents: readonly BaseEvent[];
}

/**
 * Copies the list of sub-events, because the snapshot would otherwise follow along when the user
 * adds or removes some.
 */
const readContent = (event: BaseEvent): EventContent => ({
  source: renderSingleEventAsEventScript(event, ''),
  subEvents: [...event.subEvents.events],
});

function readEvents(eventsList: EventsList): FormerEvents {
  const eventsByPath = collectEventsByPath(eventsList);
  return {
    eventsByPath,
    contents: new Map([...eventsByPath.values()].map((event) => [event, readContent(event)])),
  };
}

/**
 * Compares an event with its snapshot, and with `includeSubEvents` everything below it as well. An
 * event that has no snapshot counts as rewritten, as there is nothing to show that it's the same.
 */
function isRewritten(
  event: BaseEvent,
  contents: FormerEvents['contents'],
  includeSubEvents: boolean,
): boolean {
  const former = contents.get(event);
  const { source, subEvents } = readContent(event);
  if (former?.source !== source) return true;
  // First checks that the same object is at the same position, then goes down into it. `some` just
  // visits the present sub-events, so the comparison of lengths is needed to notice that the last
  // ones were removed.
  const isOther = (each: BaseEvent, index: number) =>
    each !== former.subEvents[index] || isRewritten(each, contents, true);
  return includeSubEvents && (subEvents.length !== former.subEvents.length || subEvents.some(isOther));
}

/** Returns a target of the answer where another event is now, or that would lose what the user has written. */
function findChangedTarget(
  eventsList: EventsList,
  former: FormerEvents,
  { changes }: AiGeneratedEvent,
): string | undefined {
  const present = collectEventsByPath(eventsList);
  const isChanged = (target: string, operationName: string): boolean => {
    // A target can be the id of an earlier generation or a position. The id is tried first;
    // otherwise "event-1.0" is read as the path "1.0".
    const [ownPath] = findEventPathsByAiGeneratedEventId(eventsList, target);
    const path = ownPath?.join('.') ?? target.replace(/^event-/, '');
    const event = present.get(path);
    // A position is compared by object: if it now holds another event than before, the target has
    // moved. This isn't asked of ids, which follow their event. A path that was empty before and
    // still is passes here, and applying the change reports it.
    if (!ownPath && former.eventsByPath.get(path) !== event) return true;
    // Undefined for operations that overwrite nothing, such as insertions, which a rewritten
    // target doesn't harm. False checks the event alone, true its sub-events too.
    const includeSubEvents = overwritesSubEvents.get(operationName);
    return !!event && includeSubEvents !== undefined && isRewritten(event, former.contents, includeSubEvents);
  };
  return changes
    .flatMap(({ operationName, operationTargetEvent }) =>
      (operationTargetEvent?.split(',') ?? []).map((target) => ({ target: target.trim(), operationName })),
    )
    .find(({ target, operationName }) => isChanged(target, operationName))?.target;
}

function toGenerationBatch(
  batch: EventBatch,
  edits: PreparedEdits | null,
  targetSource: string | null,
): GenerationBatch {
  // The source goes along just for batches that replace their target, where the answer has to be
  // consistent with what it replaces.
  const isSent = targetSource && replacesEvent(batch) && targetSource.length <= maxSentSourceLength;
  const placementTargetEventSource = isSent ? targetSource : null;
  // With edits, the script is the target's text after the edits, and the text before them serves
  // as the expected source. Without edits, both come from the batch as it was given.
  return {
    eventsDescription: batch.events_description ?? '',
    eventScript: edits?.eventScript ?? batch.event_script ?? null,
    placementRelation: batch.placement_relation ?? '(unspecified)',
    placementTargetEventId: batch.placement_target_event_id ?? null,
    placementExpectedParentEventId: batch.placement_expected_parent_event_id ?? null,
    placementRationale: batch.placement_rationale ?? null,
    expectedEventSource: edits ? placementTargetEventSource : (batch.expected_event_source ?? null),
    placementTargetEventSource,
    isEventScriptFromEdits: !!edits,
  };
}

function checkRequest({ args, relatedAiRequestId }: Context, batches: GenerationBatch[] | null): void {
  // Null means that the call has no `event_batches` at all and relies on its description, which
  // needs the AI service. An empty list is a different mistake with its own message further down.
  if (!batches) {
    if (!args.events_description)
      refuse('No events description provided. Give `event_batches`, each with an `event_script`.');
    if (!relatedAiRequestId)
      refuse(
        'Without the Kelvaro AI, events are only compiled from `event_script` batches: use `event_batches`.',
      );
    return;
  }
  if (batches.length === 0)
    refuse('No event batches provided. Provide one or more with a description of events to generate.');
  // A written batch can be compiled without the AI service. The others need both a description and
  // a related AI request, and one that lacks them stops the whole call.
  const withoutScript = batches.filter((batch) => !isWritten(batch));
  if (withoutScript.some((batch) => !batch.eventsDescription))
    refuse(
      'No events description/events script provided for some event batches. Provide one for each event(s) to generate.',
    );
  if (withoutScript.length > 0 && !relatedAiRequestId)
    refuse(
      'Without the Kelvaro AI, events are only compiled from `event_script`: give one for each batch (an `events_description` alone is not handled).',
    );
}

/**
 * Returns null if the answer can be applied. The order matters: an `error` is reported first,
 * because such an answer may well have no changes and would otherwise be taken for an impossible
 * request.
 */
function findGenerationFailure({
  error,
  changes,
  resultMessage,
}: AiGeneratedEvent): EditorFunctionResult | null {
  if (error)
    return failure(
      `Infrastructure error generating events (${error.message}). Try again or a different approach.`,
    );
  if (changes.length === 0)
    return failure(
      `Error generating events: ${resultMessage || 'No generated events and no other info given.'}\nTry again or a different approach.`,
    );
  // Compares with false on purpose, since a missing flag means that nothing was reported and not
  // that the events are invalid. One invalid change rejects the whole answer, so no half of it is
  // applied.
  if (!changes.some((change) => change.isEventsJsonValid === false || change.areEventsValid === false))
    return null;
  return {
    ...failure(
      `Generated events invalid: ${resultMessage || 'Likely the request is not possible.'}\nSee diagnostics; retry differently or use a different approach.`,
    ),
    generatedEventsErrorDiagnostics: changes
      .map(({ diagnosticLines = [] }) => diagnosticLines.join('\n'))
      .join('\n\n'),
  };
}

const describeInstallFailure = (reason: string): string =>
  `\n\nWarning: the events were added, but installing their missing resources failed (${reason}). Do NOT add the events again: add or fix the resources instead if needed.`;

/**
 * Runs when the events are already in the sheet, so it turns a failure into a warning instead of
 * throwing. Otherwise the caller would report that adding the events failed, and a retry would add
 * them twice.
 */
async function installResources({ searchAndInstallResources }: Context, { changes }: AiGeneratedEvent) {
  try {
    const resources = changes.flatMap(({ missingResources = [] }) => missingResources);
    const { results } = await searchAndInstallResources({ resources });
    const missing = results.filter(({ status }) => status === 'nothing-found');
    const failures = results
      .filter(({ status }) => status === 'error')
      .map(({ resourceName, error }) => `"${resourceName}": ${error}`);
    return {
      installed: results.filter(({ status }) => status === 'resource-installed'),
      warning:
        (missing.length > 0
          ? `\n\nWarning: no resource matching ${quoteNames(missing.map(({ resourceName }) => resourceName))} found in the free library. The action(s) referencing them will do nothing (e.g. no sound will play). Rework the event(s) with a different descriptive file name if needed.`
          : '') + (failures.length > 0 ? describeInstallFailure(failures.join('; ')) : ''),
    };
  } catch (error) {
    return { installed: [], warning: describeInstallFailure(getErrorMessage(error)) };
  }
}

async function applyGeneration(
  context: Context,
  target: Target,
  generation: AiGeneratedEvent,
  edits: (PreparedEdits | null)[],
): Promise<EditorFunctionResult> {
  const { id, changes, resultMessage } = generation;
  // Adds the missing variables and behaviors before the events that use them, and collects their
  // companions for the undo step of those events.
  const companions = changes.flatMap((change) => applyFixUps(target.scope, change));
  const { applied, errors } = editEvents(
    target,
    [id],
    () => applyGeneratedEventOperations(context.project, target.eventsList, changes, id),
    companions,
  );
  const output = `Generation output:\n\n${resultMessage || '(none)'}\n\n`;
  // The additions above have already been made at this point, which is why the message doesn't
  // claim that the project is unchanged.
  if (applied === 0)
    return {
      ...failure(
        `Events generated but not applied. ${output}Events were not changed (extensions, variables or behaviors needed by them may have been added); see errors.`,
      ),
      errors,
    };
  // Other batches may have moved an edited event away from its id.
  const editedEventSnippets = getSnippets(edits.length === 1 ? target.eventsList : null, edits);
  const { installed, warning } = await installResources(context, generation);
  const message =
    errors.length > 0
      ? `Events generated but some applies failed. ${output}See errors; verify event contents if needed.`
      : resultMessage || 'Modified or added event(s).';
  // One applied operation is enough for success. The message and `errors` tell about the others,
  // so that the applied part isn't written again.
  return {
    success: true,
    message: message + warning,
    ...whenSet({ newlyAddedResources: installed, editedEventSnippets, errors }),
  };
}

/**
 * Goes from checks that change no events to the one step that does. Extensions come first because
 * installing them takes an `await`; what follows, from finding the target to editing the sheet,
 * runs without another one, so the user can't change the sheet between the check and the edit. An
 * `await` added in between would break this.
 */
async function receiveGeneration(
  context: Context,
  generation: AiGeneratedEvent,
  former: FormerTargets,
  edits: (PreparedEdits | null)[],
): Promise<EditorFunctionResult> {
  const generationFailure = findGenerationFailure(generation);
  if (generationFailure) return generationFailure;
  try {
    for (const extensionName of new Set(
      generation.changes.flatMap(({ extensionNames = [] }) => extensionNames),
    ))
      await untilAborted(context.ensureExtensionInstalled({ extensionName }), context.signal);
  } catch (error) {
    return failure(
      `Error installing extensions: ${getErrorMessage(error)}. Try again or a different approach.`,
    );
  }

  let target: Target;
  try {
    target = resolveTarget(context);
  } catch (error) {
    return failure(
      `The events to write in are not available anymore: ${getErrorMessage(error)} Nothing was changed (no events, no variables, no behaviors). Check what the target became and retry.`,
    );
  }
  // Compares the text of each batch's target with the one recorded before the generation, by the
  // index of the batch. This also finds an event that merely moved, because its id is part of the
  // text.
  const stale = context.args.event_batches?.find(
    (batch, index) => getTargetSource(target.eventsList, batch) !== former.sources[index],
  );
  // Falls back to the targets in the answer, which may differ from those in the batches if the
  // service chose them.
  const staleTarget =
    stale?.placement_target_event_id ??
    (former.events && findChangedTarget(target.eventsList, former.events, generation));
  if (staleTarget)
    return failure(
      `The ${stale && replacesEvent(stale) ? 'event to replace' : 'target event'} ("${staleTarget}") changed while the events were being generated. Nothing was changed: read the events again and retry.`,
    );

  // Goes through all changes before the first addition is made. If one of them can't be made, for
  // example because the variables are open in a dialog, the earlier ones must not have been added
  // yet.
  try {
    for (const change of generation.changes) checkFixUps(target.scope, change);
  } catch (error) {
    return failure(getErrorMessage(error));
  }

  try {
    // The `await` is needed for the `catch` below: returning the bare promise would let its
    // rejection pass by.
    return await applyGeneration(context, target, generation, edits);
  } catch (error) {
    console.error(
      `Unexpected error when adding events from an AI Generated Event (id: ${generation.id}):`,
      error,
    );
    return failure(
      `Unexpected error adding generated events: ${getErrorMessage(error)}. Try a different approach.`,
    );
  }
}

async function writeEvents(context: Context): Promise<EditorFunctionResult> {
  const { args, toolOptions, relatedAiRequestId } = context;
  // Comes before `resolveTarget`, as whatever is found ahead of this wait could be outdated after
  // it.
  await context.ensureExtensionsUpToDate();
  const target = resolveTarget(context);
  const { scope, eventsList, eventsFunction } = target;
  const batches = args.event_batches ?? [];
  const edits = prepareEdits(eventsList, batches);
  if (edits.some((each) => each?.isJsCode)) return editCode(target, edits);
  // Recorded before the service is called. These texts go out with the request and are compared
  // again when the answer arrives.
  const sources = batches.map((batch) => getTargetSource(eventsList, batch));
  const eventBatches =
    args.event_batches?.map((batch, index) =>
      toGenerationBatch(batch, edits[index] ?? null, sources[index] ?? null),
    ) ?? null;
  checkRequest(context, eventBatches);
  // A snapshot of the whole sheet is needed as soon as one batch has no script, or if there are no
  // batches, since the answer can then name targets that the request didn't. With written batches,
  // `sources` covers the targets.
  const former = { sources, events: eventBatches?.every(isWritten) ? null : readEvents(eventsList) };

  try {
    const result = await context.generateEvents({
      scope: args.scope,
      functionName: eventsFunction?.name ?? null,
      sceneName: scope.layout?.name ?? '',
      eventsDescription: args.events_description ?? null,
      eventBatches,
      extensionNamesList: args.extension_names_list,
      objectsList: args.objects_list ?? '',
      existingEventsJson: toolOptions?.includeEventsJson ? serializeToJSON(eventsList) : null,
      placementHint: args.placement_hint ?? '',
      relatedAiRequestId,
      estimatedComplexity: args.estimated_complexity ?? null,
    });
    // Nothing may change once the user has stopped the AI.
    if ('generationAborted' in result || context.signal?.aborted) return { success: false, aborted: true };
    // An answer that never completed has no generated event, and so no id to report. From here on
    // the id is added to failures too.
    if (!result.generationCompleted)
      return failure(
        `Infrastructure error during events generation (${result.errorMessage}). Try again or a different approach.`,
      );
    const generation = result.aiGeneratedEvent;
    const { success, message, ...rest } = await receiveGeneration(context, generation, former, edits);
    return { success, message, aiGeneratedEventId: generation.id, ...rest };
  } catch (error) {
    console.error('Unexpected error when creating AI Generated Event:', error);
    return failure(
      `Unexpected error creating generated events: ${getErrorMessage(error)}. Try a different approach.`,
    );
  }
}

/**
 * Problems found before the service is called leave `writeEvents` through `refuse`, while later
 * ones come back as failure results. Both paths must keep the promise in the description that a
 * faulty script changes nothing.
 */
export const generateEvents = defineTool({
  description:
    'Writes, changes or deletes events (the rules of the game) in a scene, in external events or in a function. Events are written as EventScript: see its guide. The script is checked first: on a problem nothing changes, and `generatedEventsErrorDiagnostics` names the line and what was probably meant. Objects, layers, scenes and resources must exist; missing variables and behaviors are added.',
  args: generateEventsArguments,
  returns:
    '{ aiGeneratedEventId?: string; editedEventSnippets?: Array<{ eventId: string; replacements: string; snippet: string }> }',
  modifiesProject: true,
  renderForEditor: renderGenerateEvents,
  launchFunction: writeEvents,
});
