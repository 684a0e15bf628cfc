import { type EditOptions, edit } from '@editor/project/edits/edit';
import type { EventsScope } from '@editor/project/scope/EventsScope';

/** Changes what the scope's extension declares. A function that no extension holds yet is no part of the project. */
export function editExtension<Result>(
  scope: EventsScope,
  change: () => Result,
  options?: EditOptions,
): Result {
  const extension = scope.eventsFunctionsExtension;
  if (!extension) return change();
  return edit({ kind: 'extensions', place: scope, extensionNames: [extension.getName()] }, change, options);
}
