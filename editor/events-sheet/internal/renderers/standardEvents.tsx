/*
 * Draws the body that standard, Else and loop events have in common, and the line that introduces
 * an Else. ElseEventRenderer puts that line above a whole StandardEventRenderer, while loops pass
 * theirs in as children, below the local variables. The disabled state and the id prefix are
 * handed down to each list.
 */
import { t } from '@foundation/i18n';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import type { EventRendererProps } from './EventRenderersRegistry';
import { InstructionsListView } from './InstructionsListView';
import { VariableDeclarationsList } from './VariableDeclarationsList';

/** Local variables, then the children, then conditions and actions side by side. Loops put their sentence in it. */
export function StandardEventRenderer({
  event,
  idPrefix,
  disabled,
  children,
}: EventRendererProps & { children?: ReactNode }) {
  // Else events and loops come through here as well, so this view has to give the conditions and
  // actions of those kinds too.
  const lists = vn.asStandardEvent(event);
  const shared = { idPrefix, disabled };
  return (
    <>
      {event.hasVariables() && <VariableDeclarationsList event={event} {...shared} />}
      {children}
      <div className="conditions-actions-container">
        <InstructionsListView
          instrsList={lists.getConditions()}
          isCondition
          className="conditions-container"
          {...shared}
        />
        <InstructionsListView
          instrsList={lists.getActions()}
          isCondition={false}
          className="actions-container"
          {...shared}
        />
      </div>
    </>
  );
}

/**
 * The title says "Else if" once there is at least one condition, and "Else" with none. An Else
 * without a fitting event before it is still drawn in full: only the tooltip and the class of the
 * title differ.
 */
export function ElseEventRenderer(props: EventRendererProps) {
  const { event, isValidElseEvent, disabled } = props;
  const explanation = isValidElseEvent
    ? t('This Else event will run if the previous event conditions are not met.')
    : t(
        'This Else event is not preceded by a standard event (or another Else), so it will run normally, like an event without an Else.',
      );
  return (
    <>
      <div className={clsx('else-text-container', !isValidElseEvent && 'invalid-else')}>
        <span title={explanation} className={clsx(disabled && 'disabled-text')}>
          {vn.asElseEvent(event).getConditions().size() > 0 ? t('Else if') : t('Else')}
        </span>
      </div>
      <StandardEventRenderer {...props} />
    </>
  );
}
