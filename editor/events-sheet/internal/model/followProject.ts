import type { BaseEvent, BoundObject } from '@core/library';
import type { EditKind } from '@editor/project/edits/EditTarget';
import { openHistory, type ProjectEdit, subscribeToEdits } from '@editor/project/edits/edit';
import { closeInlineEditor } from '../operations/inlineEditing';
import type { Sheet } from './Sheet';
import type { InlineEditing, SearchHighlight, SheetDialog } from './SheetState';
import { emptyEventsSelection, withoutDeadItems } from './selection';

const historyMaxSize = 100;

/** No sentence depends on these. */
const unrelatedKinds: readonly EditKind[] = ['instances', 'editorSettings', 'functionTexts', 'test'];

/** Opens the history, and keeps the sheet in step with every edit. Returns the function that stops both. */
export function followProject(sheet: Sheet): () => void {
  const closeHistory = openHistory(sheet.editTarget, historyMaxSize);
  const unsubscribe = subscribeToEdits((edit) => {
    const { target, refactors } = edit;
    const isOwn = target.kind === 'events' && target.events === sheet.events;
    if (!isOwn && !refactors && !affectsSentences(edit)) return;
    dropDeadItems(sheet);
    if (isOwn && edit.origin === 'tool')
      onEventsModifiedOutsideEditor(sheet, target.newOrChangedAiGeneratedEventIds);
    // A cancel must not bring back names that no longer exist.
    if (refactors) sheet.state.inlineEditing?.remember();
    if (isOwn)
      sheet.refresh(
        edit.changed && edit.origin !== 'user' ? withScopedSubEvents(edit.changed) : edit.changed,
      );
    else if (sheet.props.isActive) sheet.refresh();
  });
  return () => {
    unsubscribe();
    closeHistory();
  };
}

/** The local variables of a changed event may be others now, which changes what is valid below it. */
function withScopedSubEvents(changed: Iterable<object>): Set<BaseEvent> {
  const events = new Set(changed as Iterable<BaseEvent>);
  const addSubEvents = ({ subEvents }: BaseEvent) => {
    for (const event of subEvents.events) {
      events.add(event);
      addSubEvents(event);
    }
  };
  for (const event of [...events]) if (event.isAlive && event.canHaveVariables()) addSubEvents(event);
  return events;
}

const affectsSentences = ({ target, isDraft }: ProjectEdit) =>
  !isDraft && target.kind !== 'events' && !unrelatedKinds.includes(target.kind);

function onEventsModifiedOutsideEditor(sheet: Sheet, aiGeneratedEventIds: Iterable<string> = []): void {
  const kept = sheet.shouldRestartAiHighlight ? [] : sheet.state.highlightedAiGeneratedEventIds;
  sheet.shouldRestartAiHighlight = false;
  // What was typed so far is kept.
  closeInlineEditor(sheet);
  sheet.store.update({
    selection: emptyEventsSelection,
    highlightedAiGeneratedEventIds: new Set([...kept, ...aiGeneratedEventIds]),
  });
}

/** Undo, tools and refactorings destroy events: nothing in the state may point at them afterwards. */
function dropDeadItems(sheet: Sheet): void {
  sheet.store.update((state) => {
    const isDialogDead = hasDeadTarget(state.dialog) || isOutdatedExtraction(state.dialog);
    return {
      selection: withoutDeadItems(state.selection),
      dialog: isDialogDead ? null : state.dialog,
      wasDialogInterrupted: state.wasDialogInterrupted || isDialogDead,
      inlineEditing: hasDeadTarget(state.inlineEditing) ? null : state.inlineEditing,
      searchHighlight: state.searchHighlight && withoutDeadResults(state.searchHighlight),
      areSearchResultsDirty: true,
    };
  });
}

function hasDeadTarget(editor: SheetDialog | InlineEditing | null): boolean {
  if (!editor) return false;
  const targets: (BoundObject | undefined)[] = 'events' in editor ? [...editor.events] : [];
  if ('event' in editor) targets.push(editor.event);
  if ('instrsList' in editor) targets.push(editor.instrsList, editor.instruction);
  return targets.some((target) => target && !target.isAlive);
}

/** The function is made of the events as they were: it would lack what has changed since, when it replaces them. */
const isOutdatedExtraction = (dialog: SheetDialog | null): boolean =>
  dialog?.kind === 'extraction' &&
  JSON.stringify(dialog.events.map((event) => event.save())) !== JSON.stringify(dialog.serializedEvents);

function withoutDeadResults(highlight: SearchHighlight): SearchHighlight {
  const results = highlight.results.filter((event) => event.isAlive);
  if (results.length === highlight.results.length) return highlight;
  const focusOffset = results.indexOf(highlight.results[highlight.focusOffset ?? -1]!);
  return { ...highlight, results, focusOffset: focusOffset < 0 ? null : focusOffset };
}
