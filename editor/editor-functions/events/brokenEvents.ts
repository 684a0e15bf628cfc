/** Events that name what no longer exists. They stay in the project, and do nothing. */
import type { Project } from '@core/library';
import { hasUnappliedChanges } from '@editor/project/edits/edit';
import { type DiagnosticError, findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { getExtensions } from '@editor/project/extensions';
import { toEventId } from '../eventScript/eventPaths';
import type { EditorFunctionResult } from '../model/EditorFunction';

const maxListedEvents = 20;
const placeLabels = { scene: 'scene', 'external-events': 'external events', extension: 'function' };

/** Such as: scene "Level": event-0, event-2.1; external events "Menu": event-3. */
function listEvents(errors: readonly DiagnosticError[]): string {
  const idsByPlace = new Map<string, Set<string>>();
  for (const { locationType, locationName, eventPath } of errors.slice(0, maxListedEvents)) {
    const place = `${placeLabels[locationType]} "${locationName}"`;
    idsByPlace.set(place, (idsByPlace.get(place) ?? new Set()).add(toEventId(eventPath.join('.'))));
  }
  const places = Array.from(idsByPlace, ([place, ids]) => `${place}: ${[...ids].join(', ')}`);
  return places.join('; ') + (errors.length > maxListedEvents ? '; and others' : '');
}

/** Nothing while a dialog is open: events follow a rename on Apply, and a mend would break them when it is canceled. */
const describeErrors = (errors: readonly DiagnosticError[]): string[] =>
  errors.length > 0 && !hasUnappliedChanges()
    ? [
        `Some events use an object, variable, behavior, layer or instruction that doesn't exist, or a wrong value, and don't work: ${listEvents(errors)}.`,
      ]
    : [];

export const describeBrokenEvents = (project: Project): string[] =>
  describeErrors(findProjectDiagnosticErrors(project, []));

/** Only those of one scene, of external events or of a function. */
export function describeBrokenEventsIn(
  project: Project,
  extensionName: string | undefined,
  isMeant: (error: DiagnosticError) => boolean,
): string[] {
  const extensions = getExtensions(project).filter((extension) => extension.getName() === extensionName);
  return describeErrors(findProjectDiagnosticErrors(project, extensions).filter(isMeant));
}

/** Matches the code of a script, too: its calls are checked together. */
const breakingChange =
  /\b(delete_this_((custom_)?(object|behavior)|variable|layer|group|scene|function|property)|remove_behavior|changed_parameters|(function|expression)Type|change_custom_(behavior|object)\b.*\btype)\b/s;

const getKey = ({ locationName, eventPath, ...error }: DiagnosticError): string =>
  JSON.stringify([
    locationName,
    eventPath,
    error.isCondition,
    error.instructionType,
    'parameterIndex' in error && error.parameterIndex,
  ]);

/** Runs a call of a tool. If it deletes or changes what events use, its result tells which of them no longer work. */
export async function whileWatchingEvents(
  project: Project,
  call: string,
  launch: () => Promise<EditorFunctionResult>,
): Promise<EditorFunctionResult> {
  if (!breakingChange.test(call)) return launch();
  // Validating the events of all extensions would take long in a large project.
  const extensions = getExtensions(project).filter((extension) => call.includes(extension.getName()));
  const before = new Set(findProjectDiagnosticErrors(project, extensions).map(getKey));
  const result = await launch();
  const broken = project.isAlive
    ? findProjectDiagnosticErrors(
        project,
        extensions.filter((extension) => extension.isAlive),
      ).filter((error) => !before.has(getKey(error)))
    : [];
  if (broken.length === 0) return result;
  const note = `These events use what was deleted or changed, and no longer work: ${listEvents(broken)}. Change or delete them.`;
  return { ...result, warnings: [result['warnings'], note].filter(Boolean).join('\n') };
}
