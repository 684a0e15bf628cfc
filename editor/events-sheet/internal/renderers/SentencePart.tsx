/** The parts of a sentence that can be clicked to edit them, and the marks that they can carry. */
import { isActivateKey } from '@ui/keyboard/keys';
import type { ReactNode } from 'react';
import type { EventField, InlineTarget } from '../model/SheetState';
import { useSheet } from '../model/useSheet';
import { openInlineEditor } from '../operations/inlineEditing';
import { useRowView, useTreeView } from '../tree/viewContexts';

/**
 * With isEmpty the children describe what is missing instead of being a value, so "name" is drawn
 * as "< name >".
 */
export const InvalidParameterValue = ({ children, isEmpty }: { children: ReactNode; isEmpty?: boolean }) => (
  <span className="instruction-invalid-parameter">
    {isEmpty ? (
      <>
        {'< '}
        {children}
        {' >'}
      </>
    ) : (
      children
    )}
  </span>
);

/**
 * The default is a non-breaking space, which gives the empty part a width to see and click.
 */
export const MissingParameterValue = ({ children = '\u00a0' }: { children?: ReactNode }) => (
  <span className="instruction-missing-parameter">{children}</span>
);

export const DeprecatedParameterValue = ({ children }: { children: ReactNode }) => (
  <span className="instruction-deprecated-parameter">{children}</span>
);

interface SentencePartProps {
  target: InlineTarget;
  /** Decides its colour. */
  className?: string;
  title?: string;
  children?: ReactNode;
}

export function SentencePart({ target, className = '', title, children }: SentencePartProps) {
  const sheet = useSheet();
  const { screenType } = useTreeView();
  return (
    <span
      role="button"
      tabIndex={0}
      title={title}
      className={`selectable instruction-parameter ${className}`}
      onClick={(click) => {
        // A Shift click returns before its propagation is stopped, so the elements around still
        // get it.
        if (click.shiftKey) return;
        // A tap on a selected instruction would also open its dialog.
        if (screenType === 'touch') click.stopPropagation();
        // The current target is this span even when the click hits an icon in it, so the editor
        // gets the whole part as its element.
        openInlineEditor(sheet, target, click.currentTarget);
      }}
      onKeyDown={(press) => {
        if (!isActivateKey(press)) return;
        // Without this, Space would also scroll. Stopping the key keeps the handlers of the row
        // from acting on it too.
        press.preventDefault();
        press.stopPropagation();
        openInlineEditor(sheet, target, press.currentTarget);
      }}
    >
      {children}
    </span>
  );
}

/**
 * Takes the event from the row's context, so it has to be drawn inside a row. Callers give only
 * the field with its get and set.
 */
export function EventFieldPart({
  field,
  ...props
}: Omit<SentencePartProps, 'target'> & { field: EventField }) {
  const { event } = useRowView();
  return <SentencePart target={{ kind: 'eventField', event, field }} {...props} />;
}
