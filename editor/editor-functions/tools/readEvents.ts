/*
 * Two reading tools turn events into text: one into the sentences of the editor, the other into
 * EventScript with ids, filters and a limited length. The second brings the extensions up to date,
 * resolves the scope to a list of events and perhaps a function, and describes what that function
 * can name in a header. The events get what the header leaves of the character budget. Notes from
 * the reader, on link targets and on broken events are then joined into one list.
 */
import type { EventsFunction, Project } from '@core/library';
import {
  eventsTextRenderingFailedMessage,
  renderEventsAsTextWithErrors,
} from '@editor/project/events/eventsAsText';
import { msg } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import * as z from 'zod';
import { readEventsAsEventScript } from '../eventScript/readEventScript';
import { describeBrokenEventsIn } from '../events/brokenEvents';
import { eventsScopeArguments, getScopeEventsList, linkToSceneEvents } from '../events/scopeEvents';
import { defineTool } from '../model/defineTool';
import { failure } from '../model/results';
import { getSceneNameFromArgs, getScopeLabelFromArgs, scopeArgument } from '../model/scopeArguments';
import { whenSet } from '../projectSummary/whenSet';
import { type ResolvedScope, resolveScope } from '../scopes/resolveScope';
import { getScopeEventsFunctionsContainer } from '../scopes/scopeOperations';

export const readSceneEvents = defineTool({
  description:
    'Reads all events of a scene as the sentences that the user sees in the editor. To change events, or for a large sheet, use `read_events_source`.',
  args: { scope: scopeArgument(['scene'], 'Whose events.') },
  returns: '{ eventsForSceneNamed: string; eventsAsText: string }',
  modifiesProject: false,
  renderForEditor: ({ args: { scope }, editorCallbacks }) => ({
    text: msg('Read events in scene <0>{scene_name}</0>.', { scene_name: scope.scene_name }),
    links: linkToSceneEvents(editorCallbacks, scope.scene_name),
  }),
  launchFunction({ project, args: { scope } }) {
    // The scope can only be a scene, so there is no function name to give.
    const { text, renderingErrors } = renderEventsAsTextWithErrors(
      getScopeEventsList(resolveScope(project, scope), null),
    );
    // A failed rendering comes back as this fixed text instead of an exception. Without the
    // comparison it would be passed on as if it were the content of the scene.
    if (text === eventsTextRenderingFailedMessage) {
      const detail = renderingErrors[0] ? ` (${renderingErrors[0].message})` : '';
      return failure(
        `Could not read the events of scene "${scope.scene_name}": rendering the events as text failed${detail}.`,
      );
    }
    // Errors can also come with a text that was rendered, so they are returned next to it. An
    // empty text is replaced by a sentence, which can't be mistaken for a lost result.
    return {
      success: true,
      eventsForSceneNamed: scope.scene_name,
      eventsAsText: text || 'This scene has no events.',
      ...whenSet({ eventsRenderingErrors: renderingErrors }),
    };
  },
});

/**
 * The default lets callers pass the result of an optional chain: a scope without extension,
 * behavior or object gives an empty list.
 */
const namesOf = (items: readonly { name: string }[] = []) => items.map(({ name }) => name);

/** What the events of a function can name. */
function getScopeSummary(scope: ResolvedScope, eventsFunction: EventsFunction) {
  const {
    eventsFunctionsExtension: extension,
    eventsBasedBehavior: behavior,
    eventsBasedObject: object,
  } = scope;
  // The `!` relies on the caller, which asks for a summary only when the scope gave a function,
  // and so has a container of functions.
  const { parameters } = eventsFunction.getParametersForEvents(getScopeEventsFunctionsContainer(scope)!);
  // Properties are those of the behavior or else of the object, and shared ones exist for
  // behaviors only. `childObjects` is left out entirely when the scope has no custom object, which
  // is why the renderer has a default for it.
  return {
    parameters: parameters.map((parameter) => ({ name: parameter.name, type: parameter.getType() })),
    properties: [
      ...namesOf((behavior ?? object)?.properties.properties),
      ...namesOf(behavior?.sharedProperties.properties),
    ],
    extensionVariables: {
      global: namesOf(extension?.globalVariables.variables),
      scene: namesOf(extension?.sceneVariables.variables),
    },
    ...(object && { childObjects: namesOf(object.getObjects().objects) }),
  };
}

/**
 * Writes the summary as lines starting with `#`, to stand above the script. When there is nothing
 * to name the result is an empty string, which the caller takes as no header at all.
 */
function renderScopeSummary(summary: ReturnType<typeof getScopeSummary>): string {
  const { parameters, properties, childObjects = [], extensionVariables } = summary;
  // Returns an array of one line or none, so that spreading it drops empty lists without leaving a
  // blank line.
  const list = (prefix: string, items: string[], separator = ', ') =>
    items.length > 0 ? [prefix + items.join(separator)] : [];
  // Both kinds share one line: a global BoatsCount and a scene variable Tide give `# extension
  // variables: global BoatsCount; scene Tide`.
  const variables = [
    ...list('global ', extensionVariables.global),
    ...list('scene ', extensionVariables.scene),
  ];
  return [
    ...list(
      '# parameters: ',
      parameters.map(({ name, type }) => `${name} (${type})`),
    ),
    ...list('# properties: ', properties),
    ...list('# child objects: ', childObjects),
    ...list('# extension variables: ', variables, '; '),
  ].join('\n');
}

/**
 * Works on the rendered text and not on the events, so a link that was collapsed, filtered out or
 * cut gets no note.
 */
function describeLinkTargets(project: Project, eventScript: string): string[] {
  // Matches a link at the start of a line, after its indentation and a possible `disabled `. The
  // quoted part may hold escaped quotes, and the id that follows it is left out.
  const links = eventScript.matchAll(/^[ \t]*(?:disabled )?link ("(?:[^"\\\n]|\\.)*")/gm);
  // The set keeps one note for each target, however many links lead to it. The quoted form is kept
  // beside the parsed one, as the notes repeat it with its escapes.
  return [...new Set(Array.from(links, ([, quoted]) => quoted!))].flatMap((quoted) => {
    let target: string;
    try {
      target = JSON.parse(quoted) as string;
    } catch {
      // An escape that JSON doesn't know, such as `\q`, makes the parsing throw. That link then
      // gets no note, and the reading goes on.
      return [];
    }
    // External events are looked up first, so they win over a scene of the same name.
    if (project.hasExternalEventsNamed(target))
      return `\`link ${quoted}\` includes the external events ${quoted}: read them with scope { type: "external_events", external_events_name: ${quoted} }.`;
    return project.hasLayoutNamed(target)
      ? `\`link ${quoted}\` includes the events of the scene ${quoted}: read them with scope { type: "scene", scene_name: ${quoted} }.`
      : `\`link ${quoted}\` names no external events nor scene of the project: it includes nothing.`;
  });
}

/**
 * Keeps the errors that are located in exactly the events being read, so that problems elsewhere
 * in the project don't fill the notes.
 */
const describeBrokenEventsOf = (scope: ResolvedScope, eventsFunction: EventsFunction | null): string[] =>
  describeBrokenEventsIn(scope.project, scope.eventsFunctionsExtension?.name, (error) => {
    // Functions of different behaviors or objects can share a name, so all three names must agree.
    // `?? undefined` turns null into undefined: for a function outside of behaviors and objects,
    // null would otherwise never equal the undefined that the scope gives.
    if (error.locationType === 'extension')
      return (
        error.functionName === eventsFunction?.name &&
        (error.behaviorName ?? undefined) === scope.eventsBasedBehavior?.name &&
        (error.objectName ?? undefined) === scope.eventsBasedObject?.name
      );
    // The remaining errors lie in scenes or external events, which can't concern a function.
    if (eventsFunction) return false;
    const name = error.locationType === 'scene' ? scope.layout?.name : scope.externalEvents?.name;
    // The name alone isn't enough, as a scene and external events may both be called "Level". The
    // second comparison also requires the same kind of place.
    return error.locationName === name && (error.locationType === 'scene') === !scope.externalEvents;
  });

/**
 * Kept apart from the tool so that `describeSceneReading` can derive the type of its arguments
 * from it. The range of `max_chars` is only described here: `launchFunction` moves values outside
 * of it to the nearest limit instead of refusing them.
 */
const sourceArguments = {
  ...eventsScopeArguments,
  event_ids: z
    .array(z.string())
    .optional()
    .describe('Only these events: ids such as "event-2.1", or names of groups.'),
  search: z.string().optional().describe('Only events whose source contains this text, in any case.'),
  object_names: z.array(z.string()).optional().describe('Only events that mention one of these objects.'),
  sub_events_depth: z
    .int()
    .min(0)
    .optional()
    .describe('Levels of sub-events to show. Default: 1 for the whole sheet, else all.'),
  max_chars: z
    .number()
    .min(0)
    .optional()
    .describe('From 2000 to 30000 (in a script, 1000000). Default: 12000.'),
  js_from_line: z.int().optional().describe('The first line to show of a `js` event that is too large.'),
};

/**
 * Chooses the sentence that the user sees for a call. A search or object names take precedence
 * over ids: searching "coins" within the group "Rules" mentions only the search. Empty texts and
 * lists count as not given.
 */
function describeSceneReading(args: z.output<z.ZodObject<typeof sourceArguments>>, sceneLink: string) {
  const { search: searchText, object_names = [], event_ids = [] } = args;
  const objectsText = object_names.join(', ');
  if (searchText && objectsText)
    return msg(
      'Read events source matching "{searchText}" and involving {objectsText} in scene <0>{sceneLink}</0>.',
      {
        searchText,
        objectsText,
        sceneLink,
      },
    );
  if (searchText)
    return msg('Read events source matching "{searchText}" in scene <0>{sceneLink}</0>.', {
      searchText,
      sceneLink,
    });
  if (objectsText)
    return msg('Read events source involving {objectsText} in scene <0>{sceneLink}</0>.', {
      objectsText,
      sceneLink,
    });
  if (event_ids.length === 1)
    return msg('Read source of 1 specific event in scene <0>{sceneLink}</0>.', { sceneLink });
  return event_ids.length > 1
    ? msg('Read source of {eventIdsCount} specific events in scene <0>{sceneLink}</0>.', {
        eventIdsCount: event_ids.length,
        sceneLink,
      })
    : msg('Read all events source in scene <0>{sceneLink}</0>.', { sceneLink });
}

export const readEventsSource = defineTool({
  description:
    'Reads the events of a scene, of external events or of a function as EventScript. The first line of each event ends with its id, which `generate_events` takes. What does not fit is collapsed, and `notes` say how to read it.',
  args: sourceArguments,
  returns:
    '{ eventScript: string; selectedEventIds: string[]; truncated?: true; notes?: string[]; jsCodeExcerpt?: { eventId: string; fromLine: number; toLine: number; totalLines: number; code: string } }',
  modifiesProject: false,
  renderForEditor({ args, editorCallbacks }) {
    // Only a scene gets a link to its events. Any other scope is described by its label, without
    // links.
    const sceneName = getSceneNameFromArgs(args);
    if (sceneName)
      return {
        text: describeSceneReading(args, sceneName),
        links: linkToSceneEvents(editorCallbacks, sceneName),
      };
    const [functionName, scopeLabel] = [args.function_name, getScopeLabelFromArgs(args)];
    return {
      text: functionName
        ? msg('Read events source of function {functionName} in {scopeLabel}.', { functionName, scopeLabel })
        : msg('Read events source in {scopeLabel}.', { scopeLabel }),
    };
  },
  async launchFunction({ project, args, ensureExtensionsUpToDate, isCalledFromScript }) {
    // Scenes call the functions of extensions too, whose metadata tells which arguments are written.
    await ensureExtensionsUpToDate();
    const scope = resolveScope(project, args.scope);
    const { eventsList, eventsFunction } = getScopeEventsList(scope, args.function_name);
    // Null for scenes and external events, which then have no header.
    const scopeSummary = eventsFunction && getScopeSummary(scope, eventsFunction);
    const header = scopeSummary ? renderScopeSummary(scopeSummary) : '';
    // `||` gives 0 the default too. So 0 becomes 12000, 1 becomes 2000, and 50000 becomes 30000,
    // but stays 50000 in a call from a script.
    const budget = clamp(args.max_chars || 12_000, 2000, isCalledFromScript ? 1_000_000 : 30_000);
    // The header is paid from the same budget, with one more character for the line break after
    // it: a header of 99 characters leaves 11900 of the default 12000. `Math.max` keeps a very
    // long header from making the limit negative.
    const { text, selectedEventIds, jsCodeExcerpt, truncated, notes, renderingErrors } =
      readEventsAsEventScript({
        eventsList,
        eventIds: args.event_ids,
        searchText: args.search,
        objectNames: args.object_names,
        subEventsDepth: args.sub_events_depth,
        jsFromLine: args.js_from_line,
        maxChars: Math.max(0, budget - (header ? header.length + 1 : 0)),
      });

    // The key that names the subject differs by kind of scope. The function is checked first, then
    // external events, and what remains is a scene.
    const [subject, emptyText] = eventsFunction
      ? [
          { eventsForScopeLabel: scope.label, functionName: eventsFunction.name, scopeSummary },
          'This function has no events.',
        ]
      : scope.externalEvents
        ? [
            { eventsForExternalEventsNamed: scope.externalEvents.name },
            'These external events have no events.',
          ]
        : [{ eventsForSceneNamed: scope.layout?.name }, 'This scene has no events.'];
    // The sentence for no events depends on the list, not on the text, so filters that match
    // nothing don't make a full scene look empty. `filter(Boolean)` avoids a blank first line when
    // there is no header. The reader's own notes come first, before those on links and broken
    // events.
    return {
      success: true,
      ...subject,
      eventScript: [header, eventsList.isEmpty() ? emptyText : text].filter(Boolean).join('\n'),
      selectedEventIds,
      ...whenSet({
        jsCodeExcerpt,
        truncated,
        notes: [
          ...notes,
          ...describeLinkTargets(project, text),
          ...describeBrokenEventsOf(scope, eventsFunction),
        ],
        eventsRenderingErrors: renderingErrors,
      }),
    };
  },
});
