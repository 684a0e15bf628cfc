/** Answers a request for events in the page, in place of the AI generation service: it compiles EventScript. */
import type { BaseEvent, EventsList, Project, ProjectScopedContainers } from '@core/library';
import { newUuid } from '@core/tables/uuid';
import { inEnglish } from '@editor/project/events/inEnglish';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import type { AiGeneratedEvent, GeneratedChange, GenerationBatch } from '@editor/services/generatedEvents';
import { truncateText } from '@foundation/text/truncateText';
import { CompiledScript } from '../eventScript/compiler/CompiledScript';
import { PlannedAdditions } from '../eventScript/compiler/PlannedAdditions';
import { type Problem, parseEventScript } from '../eventScript/compiler/parseEventScript';
import { collectEventsByPath, toEventId } from '../eventScript/eventPaths';
import { replacesSubEvents } from '../eventScript/sourceEdits';
import { splitLines } from '../eventScript/syntax';
import type { EventsGenerationRequest } from '../model/EditorFunctionServices';
import { getErrorMessage, refuse } from '../model/results';
import { resolveScope } from '../scopes/resolveScope';
import { makeScopeProjectScopedContainersAccessor } from '../scopes/scopeOperations';
import {
  checkConflict,
  checkElseKeepsIf,
  checkEventsFit,
  checkIfOfFirstElse,
  findPlacement,
  type Placement,
  removesTarget,
} from './placements';
import { getScopeEventsList } from './scopeEvents';

/** One batch on its way through the compiler. */
interface Job {
  batch: GenerationBatch;
  /** Empty when there is only one. */
  label: string;
  /**
   * Any entry makes the job invalid, and then no batch of the call is applied.
   */
  diagnostics: string[];
  /**
   * Stays unset if the target was refused. The later steps skip such a job.
   */
  placement?: Placement;
  /**
   * Stays unset for a deletion, and when the script has problems. It must be freed with
   * `delete()`, which `compileBatches` does.
   */
  script?: CompiledScript;
}

/**
 * Applies to each call of `describeProblems`, so a job can show more in total.
 */
const maxDiagnostics = 20;

const operationNames: Partial<Record<Placement['relation'], string>> = {
  append_to_end: 'insert_at_end',
  delete: 'delete_event',
};

function describeProblems({ batch, label }: Job, problems: readonly Problem[]): string[] {
  const lines = splitLines(batch.eventScript ?? '');
  const source = batch.isEventScriptFromEdits ? ' of the edited event' : '';
  const described = problems.slice(0, maxDiagnostics).map(({ line, message }, index) => {
    if (problems[index - 1]?.line === line) return `  ${message}`;
    const text = truncateText(lines[line - 1]?.trim() ?? '', 120);
    return `${label ? `${label}, line` : 'Line'} ${line}${source}: ${text}\n  ${message}`;
  });
  return problems.length > maxDiagnostics
    ? [...described, 'There are more problems after these.']
    : described;
}

/** Runs a step that refuses by throwing. */
function attempt(job: Job, step: () => void): void {
  // The error becomes a diagnostic of this job and the loop goes on, so one answer can report the
  // problems of several batches.
  try {
    step();
  } catch (error) {
    job.diagnostics.push((job.label && `${job.label}: `) + getErrorMessage(error));
  }
}

/**
 * Fills in the job's script, or its diagnostics. A script with problems is never compiled, and a
 * deletion needs none.
 */
function parseJob(job: Job, placement: Placement, additions: PlannedAdditions): void {
  const { relation, target, enclosingEvents } = placement;
  if (relation === 'delete') return;
  const { events, problems, omissionLines } = parseEventScript(
    job.batch.eventScript ??
      refuse('This build has no AI service to write events from a description: give an `event_script`.'),
  );
  // Has three values: true if the target's sub-events are replaced with it, false if they are
  // kept, undefined if the target isn't replaced at all. That is why it is compared with undefined
  // further down.
  const includeSubEvents = replacesSubEvents(relation);
  if (includeSubEvents) {
    const message =
      'This comment stands for events that the script lacks: they would be lost. Write them out, or use `replace_event_but_keep_existing_sub_events`.';
    problems.push(...omissionLines.map((line) => ({ line, message })));
  }
  job.diagnostics.push(...describeProblems(job, problems));
  if (problems.length > 0) return;
  // Assigned before the check that may throw: `compileBatches` frees only what it finds in
  // `job.script`.
  job.script = new CompiledScript(events, additions, enclosingEvents);
  checkEventsFit(placement, job.script.events.events);
  if (target && includeSubEvents !== undefined) job.script.keepDetailsOf(target, includeSubEvents);
}

/** Returns the warnings. What is wrong is in the diagnostics of the jobs. */
function compileJobs(jobs: Job[], root: EventsList, additions: PlannedAdditions): string[] {
  // Collected once, before any change: the ids in every batch refer to the sheet as it was before
  // the call, whatever the other batches do.
  const eventsByPath = collectEventsByPath(root);
  for (const job of jobs)
    attempt(job, () => {
      // Stored before parsing, so that the other batches are still checked against this placement
      // if its script turns out to be wrong.
      job.placement = findPlacement(job.batch, root, eventsByPath);
      parseJob(job, job.placement, additions);
    });
  // What stands in place of an event after the whole call: the script's events if a batch replaces
  // it, nothing if a batch deletes it, else the event itself.
  const getEventsAfterCall = (path: string, event: BaseEvent): readonly BaseEvent[] => {
    const job = jobs.find(
      ({ placement }) => placement && removesTarget(placement.relation) && placement.paths.includes(path),
    );
    return job ? (job.script?.events.events ?? []) : [event];
  };
  // A second pass, as it compares batches with each other and so needs the placements and scripts
  // of all of them.
  for (const job of jobs)
    attempt(job, () => {
      const { placement, script, diagnostics } = job;
      if (!placement) return;
      // Each pair is checked in both directions: `checkConflict` mostly looks at what the other
      // batch does to this one.
      for (const other of jobs)
        if (other !== job && other.placement) checkConflict(placement, other.placement, other.label);
      // Without a valid script, the job would look as if it had no events, and the checks for
      // `else` would mislead.
      if (diagnostics.length > 0) return;
      const events = script?.events.events ?? [];
      checkElseKeepsIf(placement, events, eventsByPath, getEventsAfterCall);
      const others = jobs
        .filter((other) => other !== job)
        .map((other) => ({ placement: other.placement, events: other.script?.events.events ?? [] }));
      checkIfOfFirstElse(placement, events, others, eventsByPath, getEventsAfterCall);
    });
  // All additions are planned before anything is checked: a batch may read a variable that a later one sets.
  for (const kind of ['actions', 'conditions'] as const)
    for (const { script } of jobs) script?.complete(kind);
  // Problems go to the job and block the call. Warnings are only returned, and end up in the
  // message of a successful call.
  return jobs.flatMap((job) => {
    if (!job.script || !job.placement) return [];
    const { problems, warnings } = job.script.check(job.placement.canStartWithElse);
    job.diagnostics.push(...describeProblems(job, problems));
    return describeProblems(job, warnings);
  });
}

/**
 * Serializes the events, so the result remains usable after the script is freed. Several targets
 * become one text, such as "event-2.1,event-3".
 */
const toChange = ({ placement, script, diagnostics }: Job): GeneratedChange => ({
  operationName: placement ? (operationNames[placement.relation] ?? placement.relation) : '',
  operationTargetEvent: placement?.paths.map(toEventId).join(','),
  generatedEvents: script && serializeToJSON(script.events),
  isEventsJsonValid: true,
  areEventsValid: diagnostics.length === 0,
  diagnosticLines: diagnostics,
});

/**
 * Ids are positions, so they shift after a deletion, an insertion beside an event, or a
 * replacement by more or fewer events than one. If event-1 becomes three events, the former
 * event-2 is event-4. Sub-events added at the end of a list, or events at the end of the sheet,
 * shift nothing.
 */
function describeSuccess(jobs: Job[], additions: readonly string[], warnings: readonly string[]): string {
  const movesEvents = jobs.some(({ placement, script }) => {
    const relation = placement?.relation ?? '';
    return (
      /^(delete|insert_(before|after))/.test(relation) ||
      (replacesSubEvents(relation) !== undefined && script?.events.getEventsCount() !== 1)
    );
  });
  const sentences = [
    'Modified or added event(s).',
    movesEvents && 'The ids of the events after them have changed.',
    additions.length > 0 && `Also added, as the events need them: ${additions.join(', ')}.`,
    warnings.length > 0 && `\nThese problems were already there, and remain:\n${warnings.join('\n')}`,
  ];
  return sentences.filter(Boolean).join(' ');
}

function compileBatches(
  batches: GenerationBatch[],
  root: EventsList,
  containers: ProjectScopedContainers,
  installableKinds: ReadonlySet<string>,
) {
  // Shared by all batches, so that what one script needs is known when the others are checked.
  const additions = new PlannedAdditions(containers, installableKinds);
  const jobs = batches.map(
    (batch, index): Job => ({
      batch,
      label: batches.length > 1 ? `Batch ${index + 1}` : '',
      diagnostics: [],
    }),
  );
  try {
    const warnings = compileJobs(jobs, root, additions);
    // One invalid batch is enough to refuse the call. Only the invalid ones are returned, with
    // their diagnostics.
    const invalid = jobs.filter(({ diagnostics }) => diagnostics.length > 0);
    if (invalid.length > 0)
      return {
        resultMessage: 'Nothing was changed: fix the problems and send the whole call again.',
        changes: invalid.map(toChange),
      };
    const { fixUps, missingResources } = additions;
    // The additions belong to the call as a whole, so only the first change carries them. On every
    // change, they would be repeated.
    const changes = jobs.map((job, index) => ({
      ...toChange(job),
      ...(index === 0 && { ...fixUps, missingResources }),
    }));
    return { resultMessage: describeSuccess(jobs, additions.descriptions, warnings), changes };
  } finally {
    // Runs for refused calls and thrown errors, too. `toChange` must have serialized the events by
    // now.
    for (const { script } of jobs) script?.delete();
    additions.delete();
  }
}

/** Only reads the project. Resources of the given kinds may be missing: whoever applies the events installs them. */
export function compileEventBatches(
  project: Project,
  request: EventsGenerationRequest,
  installableKinds: ReadonlySet<string> = new Set(),
): AiGeneratedEvent {
  const scope = resolveScope(project, request.scope);
  const { eventsList, eventsFunction } = getScopeEventsList(scope, request.functionName);
  // The status is "ready" even if the script was refused: problems are told by `resultMessage` and
  // by `areEventsValid` of the changes.
  const record = { id: newUuid(), status: 'ready' };
  const { eventBatches } = request;
  if (!eventBatches)
    return {
      ...record,
      resultMessage: 'This build has no AI service: give `event_batches` with an `event_script`.',
      changes: [],
    };
  // The containers are read during the whole compilation, so they are disposed of only in the
  // `finally` below.
  const { accessor, dispose } = makeScopeProjectScopedContainersAccessor(scope, eventsFunction);
  try {
    return {
      ...record,
      ...inEnglish(() => compileBatches(eventBatches, eventsList, accessor.get(), installableKinds)),
    };
  } finally {
    dispose();
  }
}
