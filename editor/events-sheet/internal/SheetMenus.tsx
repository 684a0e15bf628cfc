/** The context menus of events and of instructions. They are built from the selection each time they open. */
import { eventTypes } from '@core/tables/eventTypes';
import { type ActionItemBuilder, useActionItems } from '@editor/commands/useActionItems';
import { t } from '@foundation/i18n';
import { editorKeyAccelerators } from '@ui/keyboard/editorKeyAccelerators';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useContext, useEffect, useRef } from 'react';
import { sheetActions, sheetCommands } from '../commands';
import { EventsFunctionExtractorContext } from '../EventsFunctionExtractorContext';
import { asLoopEvent, isTextEvent } from './model/eventContexts';
import { listAllEventTypes } from './model/listAllEventTypes';
import type { MenuRequest, Sheet } from './model/Sheet';
import { selectionHasAnything } from './model/selection';
import { useSheet } from './model/useSheet';
import {
  hasEventsInClipboard,
  hasInstructionsInClipboard,
  pasteEvents,
  pasteInstructions,
} from './operations/clipboard';
import {
  addNewEvent,
  extractEventsToFunction,
  openEventsContextAnalyzer,
  replaceSelectedEventType,
} from './operations/events';
import {
  getSelectedAwaitableActions,
  getSelectedConditions,
  toggleAwaitingActions,
} from './operations/instructions';
import {
  addLoopIndexVariable,
  addOrdering,
  removeLoopIndexVariable,
  removeOrdering,
} from './operations/loops';
import { collapseAll, expandToLevel } from './operations/select';
import { useZoom } from './useZoom';

/**
 * What the menu builders need from React. SheetMenus collects it while rendering, because the
 * builders run when a menu opens, where hooks can't be called.
 */
interface MenuContext {
  sheet: Sheet;
  zoom: ReturnType<typeof useZoom>;
  canExtract: boolean;
  itemOf: ActionItemBuilder<Sheet>;
}

const separator: MenuItemTemplate = { type: 'separator' };

/**
 * The options are spread last, so they can add to the item or override its label and click.
 */
const item = (label: string, click: () => unknown, options?: MenuItemTemplate): MenuItemTemplate => ({
  label,
  click,
  ...options,
});

/**
 * Shared by both menus. Copy, cut and delete come straight from the commands, while paste keeps
 * only the look of its action: each menu gives its own paste function and its own test of the
 * clipboard.
 */
const clipboardItems = (
  { sheet, itemOf }: MenuContext,
  paste: (sheet: Sheet) => void,
  canPaste: boolean,
): MenuItemTemplate[] => [
  itemOf(sheetActions.copy),
  itemOf(sheetActions.cut),
  { ...itemOf(sheetActions.paste), click: () => paste(sheet), enabled: canPaste },
  itemOf(sheetCommands.DELETE_SELECTION),
];

/**
 * Hidden, not disabled, while nothing is selected.
 */
const deselectItem = ({ sheet, itemOf }: MenuContext): MenuItemTemplate => ({
  ...itemOf(sheetActions.deselectAll),
  visible: selectionHasAnything(sheet.selection),
});

/** What the last selected event offers because it is a loop: in the menu itself, and under "Add". */
function buildLoopItems(sheet: Sheet): Record<'main' | 'add', MenuItemTemplate[]> {
  const items: ReturnType<typeof buildLoopItems> = { main: [], add: [] };
  // Only the last selected event counts, even if there are other loops in the selection. If it
  // isn't a loop, both lists stay empty.
  const loop = asLoopEvent(sheet.selection.selectedEvents.at(-1));
  if (!loop) return items;
  // A loop that has a counter variable offers its removal in the menu itself; one without offers
  // the variable under "Add". The two are never shown together.
  if (loop.getLoopIndexVariableName())
    items.main.push(item(t('Remove the Loop Counter Variable'), () => removeLoopIndexVariable(sheet, loop)));
  else items.add.push(item(t('Loop Counter Variable'), () => addLoopIndexVariable(sheet, loop)));
  // Ordering exists only for the for-each event, so this check has to come before the conversion
  // below.
  if (loop.getType() !== eventTypes.forEach) return items;
  const forEach = vn.asForEachEvent(loop);
  if (forEach.getOrderBy()) {
    items.main.push(item(t('Remove Ordering'), () => removeOrdering(sheet, forEach)));
  } else {
    // Unlike the counter variable, ordering can be added from both places, so the same action goes
    // into both lists.
    items.main.push(item(t('Add Ordering'), () => addOrdering(sheet, forEach)));
    items.add.push(item(t('Ordering'), () => addOrdering(sheet, forEach)));
  }
  return items;
}

/**
 * Standard and comment events have commands of their own above, so they are filtered out of the
 * full list of types to avoid offering them twice.
 */
const buildAddMenu = ({ sheet, itemOf }: MenuContext, loopItems: MenuItemTemplate[]) => [
  itemOf(sheetCommands.ADD_STANDARD_EVENT),
  itemOf(sheetCommands.ADD_SUBEVENT),
  separator,
  itemOf(sheetCommands.ADD_LOCAL_VARIABLE),
  ...loopItems,
  separator,
  itemOf(sheetCommands.ADD_COMMENT_EVENT),
  ...listAllEventTypes()
    .filter(({ type }) => type !== eventTypes.standard && type !== eventTypes.comment)
    .map(({ type, fullName }) => item(fullName, () => addNewEvent(sheet, type))),
];

/**
 * Only a standard event can become an Else, and the last selected event decides. The way back is
 * the item "Remove the Else" in buildEventMenu, which appears when that event is an Else.
 */
const buildReplaceMenu = ({ sheet, itemOf, canExtract }: MenuContext) => [
  item(t('Make it a Else for the previous event'), () => replaceSelectedEventType(sheet, eventTypes.else), {
    enabled: sheet.selection.selectedEvents.at(-1)?.type === eventTypes.standard,
  }),
  separator,
  item(t('Extract Events to a Function'), () => extractEventsToFunction(sheet), { enabled: canExtract }),
  itemOf(sheetCommands.MOVE_EVENTS_IN_NEW_GROUP),
  separator,
  item(t('Analyze Objects Used in this Event'), () => openEventsContextAnalyzer(sheet)),
];

/**
 * The level labels count from one but the argument from zero: "Level 1" expands to 0 and "Level 9"
 * to 8. "All" passes -1 instead of a level.
 */
const buildViewMenu = ({ sheet, zoom }: MenuContext) => [
  item(t('Zoom In'), () => zoom.zoomBy(1), {
    accelerator: editorKeyAccelerators.onZoomIn,
    enabled: zoom.canZoomIn,
  }),
  item(t('Zoom Out'), () => zoom.zoomBy(-1), {
    accelerator: editorKeyAccelerators.onZoomOut,
    enabled: zoom.canZoomOut,
  }),
  separator,
  item(t('Collapse All'), () => collapseAll(sheet)),
  {
    label: t('Expand All to Level'),
    submenu: [
      item(t('All'), () => expandToLevel(sheet, -1)),
      separator,
      ...Array.from({ length: 9 }, (_, level) =>
        item(t('Level {0}', { 0: level + 1 }), () => expandToLevel(sheet, level)),
      ),
    ],
  },
];

function buildEventMenu(context: MenuContext): MenuItemTemplate[] {
  const { sheet, itemOf } = context;
  const { selectedEvents } = sheet.selection;
  // The last text event of the selection is the one to edit, even when events of other types were
  // selected after it. Without one, the item is left out.
  const textEvent = selectedEvents.findLast(isTextEvent);
  // Built once and used in two places: the main items go into this menu and the others into its
  // "Add" submenu.
  const loopItems = buildLoopItems(sheet);
  return [
    ...(textEvent ? [item(t('Edit'), () => sheet.openDialog({ kind: 'eventText', event: textEvent }))] : []),
    ...clipboardItems(context, pasteEvents, hasEventsInClipboard()),
    itemOf(sheetActions.selectAll),
    deselectItem(context),
    itemOf(sheetCommands.TOGGLE_EVENT_DISABLED),
    item(t('Remove the Else'), () => replaceSelectedEventType(sheet, eventTypes.standard), {
      visible: selectedEvents.at(-1)?.type === eventTypes.else,
    }),
    ...loopItems.main,
    separator,
    { label: t('Add'), submenu: buildAddMenu(context, loopItems.add) },
    { label: t('Replace'), submenu: buildReplaceMenu(context) },
    separator,
    { label: t('Events Sheet'), submenu: buildViewMenu(context) },
  ];
}

/**
 * Serves conditions and actions alike, so the items that fit only one of them are shown only if
 * the selection contains it: inverting needs a selected condition, waiting a selected action that
 * can be awaited.
 */
const buildInstructionMenu = (context: MenuContext): MenuItemTemplate[] => {
  const { sheet, itemOf } = context;
  // Paste is enabled if the clipboard test succeeds for either of its two arguments, so one kind
  // of instruction is enough.
  return [
    ...clipboardItems(context, pasteInstructions, [true, false].some(hasInstructionsInClipboard)),
    deselectItem(context),
    {
      ...itemOf(sheetCommands.TOGGLE_CONDITION_INVERTED),
      visible: getSelectedConditions(sheet).length > 0,
    },
    item(t('Toggle Wait the Action to End'), () => toggleAwaitingActions(sheet), {
      visible: getSelectedAwaitableActions(sheet).length > 0,
    }),
  ];
};

export function SheetMenus() {
  const sheet = useSheet();
  // Made anew on each render, but it holds the sheet itself, from which the builders read the
  // selection when a menu opens. Extraction is available only where a provider supplies its
  // context.
  const context: MenuContext = {
    sheet,
    zoom: useZoom(),
    canExtract: !!useContext(EventsFunctionExtractorContext),
    itemOf: useActionItems(sheet),
  };
  const menu = useRef<ContextMenuHandle<MenuRequest['kind']>>(null);
  // The effect returns what subscribe returns, so React uses it as the cleanup when the sheet
  // changes or the component unmounts. The kind given to open comes back as the argument of
  // buildMenuTemplate, which chooses between the two menus.
  useEffect(() => sheet.menuRequested.subscribe(({ kind, x, y }) => menu.current?.open(x, y, kind)), [sheet]);
  return (
    <ContextMenu
      ref={menu}
      buildMenuTemplate={(_i18n, kind) => (kind === 'event' ? buildEventMenu : buildInstructionMenu)(context)}
    />
  );
}
