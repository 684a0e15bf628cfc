import type { EventsScope } from '../events/EventsScope';
import { type EventsVisitor, walkProject } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import { renameInText } from '../expressions/namesInText';
import { quote } from '../parser/syntax';
import type { Project } from '../project/Project';

export interface Renaming {
  readonly oldName: string;
  readonly newName: string;
}

/** Renames one thing wherever events name it: in the sheets where it is known, and only real references to it. */
export function renameInEvents(
  project: Project,
  renaming: Renaming,
  isKnownIn: (scope: EventsScope) => boolean,
  isMeant: (use: NameUse, scope: EventsScope) => boolean,
): void {
  walkProject(project, {
    sheet: (_events, scope) => isKnownIn(scope),
    ...renamingVisitor(renaming, isMeant),
  });
}

/** The same, for callers that do their own walk. */
export function renamingVisitor(
  { oldName, newName }: Renaming,
  isMeant: (use: NameUse, scope: EventsScope) => boolean,
): EventsVisitor {
  // Fast path: most texts don't contain the name, and need no parsing.
  const written = quote(oldName).slice(1, -1);
  return {
    parameter: (text, at, scope) =>
      text.includes(oldName) || text.includes(written)
        ? renameInText(text, at, scope, (use) =>
            use.name === oldName && isMeant(use, scope) ? newName : use.name,
          )
        : text,
  };
}
