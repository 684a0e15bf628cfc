/** Groups and comments, whose text is typed in place. */
import type { BaseEvent } from '@core/library';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { highlightSearchMatches } from '@foundation/text/textRanges';
import { isCancelKey, isSubmitKey, isValidateKey } from '@ui/keyboard/keys';
import clsx from 'clsx';
import {
  type ChangeEvent,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useLayoutEffect,
  useRef,
} from 'react';
import { useSheet, useSheetState } from '../model/useSheet';
import { editEvent } from '../operations/history';
import { useTreeView } from '../tree/viewContexts';
import type { EventRendererProps } from './EventRenderersRegistry';

/** Comments and groups store it alike. */
export const getBackgroundColor = (event: BaseEvent): string =>
  `rgb(${vn.asGroupEvent(event).backgroundColor})`;

interface TextEditorProps {
  event: BaseEvent;
  value: string;
  /**
   * Called inside editEvent, so it should change the event and nothing else.
   */
  setValue(text: string): void;
  placeholder: string;
  isMultiline?: boolean;
}

/** Every key is stored at once, and all of them are one undo step. */
function TextEditor({ event, value, setValue, placeholder, isMultiline }: TextEditorProps) {
  const sheet = useSheet();
  const field = useRef<HTMLTextAreaElement & HTMLInputElement>(null);
  // Another event may have become the typed one before this field is left. The check keeps a late
  // call from ending the typing there.
  const stop = useStableCallback(() => {
    if (sheet.state.typedEvent === event) sheet.store.update({ typedEvent: null });
  });
  // Not a layout effect: a menu that added the event gives the focus back when it closes.
  useEffect(() => {
    // Runs once for each time that typing starts, and puts the caret behind the last character.
    // The focus must not scroll, or the sheet would jump.
    const element = field.current!;
    element.focus({ preventScroll: true });
    element.setSelectionRange(element.value.length, element.value.length);
    // A row that scrolls away gets no blur event, and would take the focus again when it comes back.
    return () => {
      // After a removal the element is no longer in the document when this runs. If effects are
      // only run again, as in Strict Mode, it is still there and typing goes on.
      if (!element.isConnected) stop();
    };
  }, []);
  useLayoutEffect(() => {
    if (!isMultiline || !field.current) return;
    // The height is reset first because scrollHeight is never less than the current height. Going
    // from 60px of text to 20px would otherwise leave the field at 60px. As a layout effect, this
    // is done before the browser paints.
    field.current.style.height = 'auto';
    field.current.style.height = `${field.current.scrollHeight}px`;
  }, [isMultiline, value]);

  const props = {
    ref: field,
    value,
    placeholder,
    spellCheck: false,
    // The ref object stays the same while this field is mounted and is a new one the next time, so
    // each round of typing is its own undo step.
    onChange: ({ target }: ChangeEvent<{ value: string }>) =>
      editEvent(sheet, event, () => setValue(target.value), { mergeKey: field }),
    // It keeps the focus when only the window loses it.
    onBlur({ currentTarget }: FocusEvent) {
      // When the window loses the focus, the field is still the active element of its document, so
      // typing isn't ended.
      if (currentTarget !== currentTarget.ownerDocument.activeElement) stop();
    },
    onKeyDown(press: KeyboardEvent<HTMLElement>) {
      // A comment ends on the submit key and a group name on the validate key. The cancel key ends
      // both, and keeps the text, as it is stored already.
      if (!isCancelKey(press) && !(isMultiline ? isSubmitKey : isValidateKey)(press)) return;
      press.preventDefault();
      // Giving the focus to the row blurs the field, and onBlur then ends the typing.
      press.currentTarget.closest<HTMLElement>('.event-row')?.focus({ preventScroll: true });
    },
  };
  return isMultiline ? (
    <textarea id="comment-title" aria-label={t('Comment')} rows={1} {...props} />
  ) : (
    <input aria-label={placeholder} {...props} />
  );
}

interface TextEventProps extends TextEditorProps {
  id: string;
  className: string;
  color: string;
  disabled: boolean;
}

/**
 * Shows plain text with the search matches marked, or the editor while this event is the typed
 * one. The sheet holds a single typedEvent, so starting here ends the typing elsewhere.
 */
function TextEvent({ id, className, color, disabled, ...editorProps }: TextEventProps) {
  const { event, value, placeholder, isMultiline } = editorProps;
  const sheet = useSheet();
  const isTyped = useSheetState((state) => state.typedEvent === event);
  const { highlightedSearchText, highlightedSearchMatchCase: matchCase } = useTreeView();
  const onClick = ({ shiftKey }: MouseEvent) => {
    // A Shift click doesn't start typing and is left to the elements around.
    if (!shiftKey) sheet.store.update({ typedEvent: event });
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the row takes the Enter key
    <div
      id={id}
      className={className}
      style={{ color, backgroundColor: getBackgroundColor(event) }}
      onClick={onClick}
    >
      {isTyped ? (
        <TextEditor {...editorProps} />
      ) : (
        <span className={clsx(disabled && 'disabled-text')} data-editable-text="true">
          {value
            ? highlightSearchMatches(value, highlightedSearchText, { matchCase })
            : !isMultiline && placeholder}
        </span>
      )}
    </div>
  );
}

export function GroupEventRenderer({ event, idPrefix, disabled }: EventRendererProps) {
  const group = vn.asGroupEvent(event);
  // The text is black on a light background, judged by the mean of the three channels. For 255,
  // 220, 140 the mean is 205, so it is black; for 200, 200, 200 it is exactly 200, so it stays
  // white.
  const [red, green, blue] = group.backgroundColor;
  return (
    <TextEvent
      id={`${idPrefix}-group-${group.isFolded() ? 'folded' : 'unfolded'}`}
      className="group-event"
      color={(red + green + blue) / 3 > 200 ? 'black' : 'white'}
      disabled={disabled}
      event={event}
      value={group.getName()}
      setValue={(name) => group.setName(name)}
      placeholder={t('<Enter group name>')}
    />
  );
}

/**
 * The text colour is the comment's own, where a group derives it from its background. As a
 * multiline text, an empty comment shows its placeholder only while it is typed in.
 */
export function CommentEventRenderer({ event, idPrefix, disabled }: EventRendererProps) {
  const comment = vn.asCommentEvent(event);
  return (
    <TextEvent
      id={`${idPrefix}-comment`}
      className="comment-event"
      color={`rgb(${comment.textColor})`}
      disabled={disabled}
      event={event}
      value={comment.getComment()}
      setValue={(text) => comment.setComment(text)}
      placeholder="..."
      isMultiline
    />
  );
}
