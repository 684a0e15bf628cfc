/*
 * Shows a warning above nothing but the sheet of an extension function that the core checker
 * reports as calling itself. The check runs again when the scope or the revision of the sheet
 * changes, and the component renders nothing otherwise.
 */
import type { EventsScope } from '@editor/project/scope/EventsScope';
import { t } from '@foundation/i18n';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { useMemo } from 'react';
import { useSheet, useSheetState } from './model/useSheet';

function isOnlyCallingItself(scope: EventsScope): boolean {
  const { project, eventsBasedBehavior: behavior, eventsBasedObject: object, eventsFunction } = scope;
  const extension = scope.eventsFunctionsExtension;
  // Sheets outside extensions have no function to check. A function that is no longer alive is not
  // passed to the checker either.
  if (!extension || !eventsFunction?.isAlive) return false;
  const checker = vn.EventsFunctionSelfCallChecker;
  // The checker has a separate method for each kind of owner; a function with neither behavior nor
  // object is a free one.
  if (behavior)
    return checker.isBehaviorFunctionOnlyCallingItself(project, extension, behavior, eventsFunction);
  if (object) return checker.isObjectFunctionOnlyCallingItself(project, extension, object, eventsFunction);
  return checker.isFreeFunctionOnlyCallingItself(project, extension, eventsFunction);
}

export function RecursionWarning() {
  const { scope } = useSheet();
  const revision = useSheetState((state) => state.revision);
  // The scope can stay the same object while its events change, so the revision is what makes this
  // run again after an edit.
  const isShown = useMemo(() => isOnlyCallingItself(scope), [scope, revision]);
  if (!isShown) return null;
  return (
    <NoticeMessage kind="warning">
      {t(
        'This function calls itself (it is "recursive"). Ensure this is expected and there is a proper condition to stop it if necessary.',
      )}
    </NoticeMessage>
  );
}
