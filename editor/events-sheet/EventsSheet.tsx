import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { firstEventAchievementId, giveBadge } from '@editor/account/badges';
import { useCommands } from '@editor/commands/useCommands';
import { EventsFunctionsExtensionsContext } from '@editor/extensions/EventsFunctionsExtensionsContext';
import { useMissedEdits } from '@editor/project/edits/useProjectEdits';
import { useResource3DPreviewUpdates } from '@editor/resources/resource3DPreview/useResource3DPreviewUpdates';
import {
  registerOnResourceExternallyChangedCallback,
  unregisterOnResourceExternallyChangedCallback,
} from '@editor/resources/resourcesWatcher';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { takeFocus } from '@editor/workbench/takeFocus';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useStoreValue } from '@foundation/Store';
import { useContext, useEffect, useImperativeHandle, useLayoutEffect } from 'react';
import { sheetCommands } from './commands';
import type { EventsSheetProps } from './EventsSheetProps';
import { InlineEditor } from './internal/dialogs/InlineEditor';
import { SheetDialogs } from './internal/dialogs/SheetDialogs';
import { followProject } from './internal/model/followProject';
import { Sheet } from './internal/model/Sheet';
import { SheetContext } from './internal/model/useSheet';
import {
  clearGlobalSearchResults,
  scrollToEventPath,
  setGlobalSearchResults,
} from './internal/operations/search';
import { selectAllEvents } from './internal/operations/select';
import { RecursionWarning } from './internal/RecursionWarning';
import { SheetMenus } from './internal/SheetMenus';
import { EventsSearchPanel } from './internal/search/EventsSearchPanel';
import { EventsSheetToolbar } from './internal/toolbar/EventsSheetToolbar';
import { EventsTree } from './internal/tree/EventsTree';
import { useSheetKeys } from './internal/useSheetKeys';

/** The editor of one list of events: those of a scene, of external events, or of a function. */
export const EventsSheet = (props: EventsSheetProps) => <SheetView key={props.events.ptr} {...props} />;

function useNewSheet(props: EventsSheetProps): Sheet {
  const latestProps = useLatestRef(props);
  const sheet = useLazyValue(() => new Sheet(() => latestProps.current));
  useLayoutEffect(() => followProject(sheet), [sheet]);
  useMissedEdits(() => sheet.refresh());
  const user = useContext(AuthenticatedUserContext);
  useEffect(() => sheet.eventAdded.subscribe(() => giveBadge(user, firstEventAchievementId)), [sheet, user]);

  // Sentences show metadata and thumbnails, which change without an edit.
  const extensions = useContext(EventsFunctionsExtensionsContext);
  const refresh = useStableCallback(() => {
    if (props.isActive) sheet.refresh();
  });
  useResource3DPreviewUpdates(refresh);
  useEffect(() => {
    const id = registerOnResourceExternallyChangedCallback(refresh);
    return () => unregisterOnResourceExternallyChangedCallback(id);
  }, []);
  useEffect(() => refresh, [extensions]);
  return sheet;
}

function SheetView(props: EventsSheetProps) {
  const { isActive, projectScopedContainersAccessor } = props;
  const sheet = useNewSheet(props);
  const onKeyDown = useSheetKeys(sheet);
  useCommands(sheetCommands, sheet);
  const isSearchPanelShown = useStoreValue(sheet.store, (state) => state.showSearchPanel);

  useLayoutEffect(() => {
    sheet.setActive(isActive);
    return isActive ? takeFocus(sheet.area.current, () => sheet.focus()) : undefined;
  }, [sheet, isActive]);

  useImperativeHandle(props.ref, () => ({
    selectAllEvents: () => selectAllEvents(sheet),
    scrollToEventPath: (path) => scrollToEventPath(sheet, path),
    setGlobalSearchResults: (...results) => setGlobalSearchResults(sheet, ...results),
    clearGlobalSearchResults: () => clearGlobalSearchResults(sheet),
  }));

  return (
    <SheetContext value={sheet}>
      <EditorToolbar>
        <EventsSheetToolbar />
      </EditorToolbar>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it takes the shortcuts of all that is inside */}
      <div
        ref={sheet.area}
        id="events-editor"
        className="vn-events-sheet"
        data-active={isActive ? 'true' : undefined}
        tabIndex={-1}
        style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0, minWidth: 0, outline: 0 }}
        onKeyDown={(press) => {
          if (!(press.target as Element).closest('.code-area')) onKeyDown(press);
        }}
      >
        <RecursionWarning />
        <EventsTree projectScopedContainersAccessor={projectScopedContainersAccessor} />
        {isSearchPanelShown && <EventsSearchPanel />}
      </div>
      {/* Outside of the area, so that their keys don't bubble to its shortcuts. */}
      <InlineEditor />
      <SheetMenus />
      <SheetDialogs />
    </SheetContext>
  );
}
