/** The list of events that the event tools work on. */
import type { EventsFunction, EventsList } from '@core/library';
import * as z from 'zod';
import type { EditorCallbacks } from '../model/EditorFunction';
import { scopeArgument } from '../model/scopeArguments';
import type { ResolvedScope } from '../scopes/resolveScope';
import { getEventsFunctionInScope } from '../scopes/scopeOperations';

export const eventsScopeArguments = {
  scope: scopeArgument(
    ['scene', 'external_events', 'extension', 'custom_behavior', 'custom_object'],
    'Whose events.',
  ),
  function_name: z
    .string()
    .optional()
    .describe('Required for an extension, a custom behavior or a custom object.'),
};

/** Throws if the scope needs a function and has none of that name. */
export function getScopeEventsList(
  scope: ResolvedScope,
  functionName: string | null | undefined,
): { eventsList: EventsList; eventsFunction: EventsFunction | null } {
  const sheet = scope.externalEvents ?? scope.layout;
  if (sheet) return { eventsList: sheet.getEvents(), eventsFunction: null };
  const eventsFunction = getEventsFunctionInScope(scope, functionName ?? undefined);
  return { eventsList: eventsFunction.getEvents(), eventsFunction };
}

/** The links of a chat line whose first marked part is a scene's name. */
export const linkToSceneEvents = (editorCallbacks: EditorCallbacks, sceneName: string) => ({
  0: () =>
    editorCallbacks.onOpenLayout(sceneName, {
      openEventsEditor: true,
      openSceneEditor: true,
      focusWhenOpened: 'events',
    }),
});
