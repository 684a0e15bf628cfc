/*
 * Draws a JavaScript event as a code editor framed by the head and the tail of the function around
 * it. What it shows is read from the event on each render. Typed code and the expanded state go
 * back through editEvent, and the passed objects through the setter of an EventFieldPart. The
 * cursor and the scroll position are written straight to the event, outside editEvent. Handlers
 * around the editor decide whether a key, a wheel turn or a touch is for the editor or for the
 * sheet.
 */
import { CodeEditor } from '@editor/code-editor/CodeEditor';
import { getHelpLink } from '@foundation/helpLinks';
import { t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isCancelKey } from '@ui/keyboard/keys';
import clsx from 'clsx';
import { type KeyboardEvent, type SyntheticEvent, useRef } from 'react';
import { DownIcon, UpIcon } from '../icons';
import { useSheet } from '../model/useSheet';
import { editEvent } from '../operations/history';
import { useRowView } from '../tree/viewContexts';
import type { EventRendererProps } from './EventRenderersRegistry';
import { EventFieldPart } from './SentencePart';

/** Tab indents, so the keyboard needs another way out. An Escape that closes completions doesn't get here. */
function leaveOnEscape(press: KeyboardEvent<HTMLElement>): void {
  // The enclosing row takes the focus. Other keys pass through untouched.
  if (isCancelKey(press)) press.currentTarget.closest<HTMLElement>('.event-row')?.focus();
}

/** Scrolling the sheet would end wherever a code event gets under the pointer. */
function leaveToSheetWithoutFocus(event: SyntheticEvent<HTMLElement>): void {
  // It is bound to the capture phase, so stopping the event here keeps it from the editor inside.
  // The default action isn't prevented, so the browser can still scroll the sheet. Once something
  // inside has the focus, the event goes on to it.
  if (!event.currentTarget.matches(':focus-within')) event.stopPropagation();
}

/** The code, between two lines that spell out the function that it becomes. */
export function JsCodeEventRenderer({ event, idPrefix, disabled }: EventRendererProps) {
  const code = vn.asJsCodeEvent(event);
  const sheet = useSheet();
  // Set when the sheet belongs to an events function, which adds one more parameter to the text.
  const { eventsFunction } = useRowView().projectScopedContainersAccessor.getScope();
  /** All that is typed until the editor loses the focus is one undo step. */
  const spell = useRef({});
  const isExpanded = code.isEventsSheetExpanded();
  const helpLink = getHelpLink('/events/js-code');
  const objects = code.getParameterObjects();
  const parameters = (
    <>
      (runtimeScene
      <EventFieldPart
        field={{
          type: 'object',
          get: () => code.getParameterObjects(),
          set: (name) => code.setParameterObjects(name),
        }}
      >
        {objects
          ? `, objects /*${objects}*/`
          : ` /* ${t('Click here to choose objects to pass to JavaScript')} */`}
      </EventFieldPart>
      {eventsFunction && ', eventsFunctionContext'})
    </>
  );
  const wrapperClass = clsx('code-wrapper', disabled && 'commented-out');
  return (
    <div id={`${idPrefix}-js-code`}>
      <div className={wrapperClass}>
        {disabled && '/*'}(function{parameters} {'{'}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it takes a key that the editor inside has no use for */}
      <div
        className="code-area"
        onKeyDown={leaveOnEscape}
        onWheelCapture={leaveToSheetWithoutFocus}
        onTouchStartCapture={leaveToSheetWithoutFocus}
        onTouchMoveCapture={leaveToSheetWithoutFocus}
        onTouchEndCapture={leaveToSheetWithoutFocus}
      >
        <CodeEditor
          value={code.getInlineCode()}
          onChange={(text) => {
            // The editor may report after the event is gone, and a dead event must not be read.
            // Text that equals the stored code makes no edit, so it adds nothing to the history.
            if (code.isAlive && text !== code.getInlineCode())
              editEvent(sheet, event, () => code.setInlineCode(text), { mergeKey: spell.current });
          }}
          onBlur={() => {
            // A new object is a key that no earlier edit has, so the next typing starts its own
            // undo step.
            spell.current = {};
          }}
          width="100%"
          height={isExpanded ? 'max(200px, var(--sheet-height) - 100px)' : 200}
          initialScrollTop={code.getScrollTop()}
          initialCursorColumn={code.getCursorColumn()}
          initialCursorLine={code.getCursorLine()}
          saveEditorState={({ scrollTop, cursorColumn, cursorLine }) => {
            // The state can be saved as late as when the editor goes away, after the event was
            // deleted.
            if (!code.isAlive) return;
            code.setScrollTop(scrollTop);
            code.setCursorColumn(cursorColumn);
            code.setCursorLine(cursorLine);
          }}
        />
      </div>
      <div className={wrapperClass}>
        {'})'}
        {parameters}
        {';'}
        {helpLink && (
          <button type="button" className="add-link" onClick={() => EditorWindow.openExternalURL(helpLink)}>
            {`// ${t('Read the documentation and help')}`}
          </button>
        )}
        {disabled && '*/'}
      </div>
      <button
        type="button"
        className="add-link code-expander"
        aria-label={isExpanded ? t('Collapse') : t('Expand')}
        onClick={() => editEvent(sheet, event, () => code.setEventsSheetExpanded(!isExpanded))}
      >
        {isExpanded ? <UpIcon className="icon" /> : <DownIcon className="icon" />}
      </button>
    </div>
  );
}
