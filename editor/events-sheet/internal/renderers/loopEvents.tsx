/*
 * Draws the repeat, while and for-each-child-variable events. Each hands its own sentence to
 * StandardEventRenderer as children, which places it between the local variables and the ordinary
 * conditions and actions. The clickable parts are EventFieldParts whose get and set work on the
 * event itself, so no copy of a value is kept here. The variable containers of the row are used to
 * validate the repeat count, to choose icons and to find the types that a loop stores.
 */
import type { Expression } from '@core/library';
import { getVariablesContainerSourceDrawing } from '@editor/instructions/variableIcons';
import { getIteratorTypes } from '@editor/project/variables';
import { Trans, t } from '@foundation/i18n';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import type { EventField } from '../model/SheetState';
import { useRowView } from '../tree/viewContexts';
import type { EventRendererProps } from './EventRenderersRegistry';
import { InstructionsListView } from './InstructionsListView';
import { EventFieldPart, InvalidParameterValue, MissingParameterValue } from './SentencePart';
import { StandardEventRenderer } from './standardEvents';

export const EventLabel = ({ disabled, children }: { disabled: boolean; children: ReactNode }) => (
  <div className="event-label">
    <span className={clsx(disabled && 'disabled-text')}>{children}</span>
  </div>
);

/**
 * Draws the text as it was typed, marked as invalid if the validator reports an error. An empty
 * expression is drawn as missing and never reaches the validator.
 */
export function NumberExpression({ expression }: { expression: Expression }) {
  const containers = useRowView().projectScopedContainers;
  const text = expression.getPlainString();
  if (!text) return <MissingParameterValue />;
  // This component creates the validator and has to delete it. The number of errors is read before
  // that, since the object can't be used afterwards.
  const validator = new vn.ExpressionValidator(vn.JsPlatform.get(), containers, 'number', '', '');
  expression.getRootNode().visit(validator);
  const isValid = validator.getAllErrors().size() === 0;
  validator.delete();
  return isValid ? text : <InvalidParameterValue>{text}</InvalidParameterValue>;
}

export function RepeatEventRenderer(props: EventRendererProps) {
  const repeat = vn.asRepeatEvent(props.event);
  // The count is read and written as plain text, so an expression that isn't valid yet can be
  // stored too.
  const field: EventField = {
    type: 'number',
    get: () => repeat.getRepeatExpression().getPlainString(),
    set: (text) => repeat.setRepeatExpressionPlainString(text),
  };
  const count = (
    <EventFieldPart field={field} className="number">
      <NumberExpression expression={repeat.getRepeatExpression()} />
    </EventFieldPart>
  );
  return (
    <StandardEventRenderer {...props}>
      <EventLabel disabled={props.disabled}>
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the count in it takes the keys */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the count in it takes the keys */}
        <span
          className="selectable"
          onClick={({ target, currentTarget }) => {
            // A click on the words around the count is passed on to the count. That second click
            // may bubble up to here again, now with the count as its target, and the contains
            // check keeps it from being sent once more.
            const part = currentTarget.querySelector<HTMLElement>('[role="button"]');
            if (!part?.contains(target as Node)) part?.click();
          }}
        >
          <Trans id="Repeat <0/> times:" components={{ 0: count }} />
        </span>
      </EventLabel>
    </StandardEventRenderer>
  );
}

/**
 * The while conditions are a list of their own, apart from the ordinary conditions that
 * StandardEventRenderer draws below. The "-while" suffix keeps the ids of the two lists apart.
 */
export const WhileEventRenderer = (props: EventRendererProps) => (
  <StandardEventRenderer {...props}>
    <EventLabel disabled={props.disabled}>{t('While these conditions are true:')}</EventLabel>
    <InstructionsListView
      instrsList={vn.asWhileEvent(props.event).getWhileConditions()}
      isCondition
      className="conditions-container"
      idPrefix={`${props.idPrefix}-while`}
      disabled={props.disabled}
    />
    <EventLabel disabled={props.disabled}>{t('Repeat these:')}</EventLabel>
  </StandardEventRenderer>
);

/**
 * One variable of a loop, with the icon of the place where it is declared. Only a stored string
 * sets a type for a new variable; any other stored type leaves it undefined.
 */
function VariablePart({
  isCollection,
  storedType,
  ...access
}: Pick<EventField, 'get' | 'set'> & {
  /**
   * Set for the variable that is looped over. It limits the field to collections and makes an
   * empty name count as missing.
   */
  isCollection?: boolean;
  /** The type of what the loop stores in the variable. */
  storedType?: number;
}) {
  const variables = useRowView().projectScopedContainers.getVariablesContainersList();
  const name = access.get();
  const source = variables.getVariablesContainerFromVariableNameOnly(name).getSourceType();
  const { Unknown, Scene } = vn.VariablesContainer;
  // A name whose container isn't known gets the scene icon, so there is an icon in each case.
  const SourceIcon = getVariablesContainerSourceDrawing(source === Unknown ? Scene : source);
  // The loop needs its collection, so that placeholder carries the mark of a missing value. The
  // variables that it stores to may stay empty, and their placeholder is plain text.
  const placeholder = isCollection ? (
    <MissingParameterValue>{t('<Select a variable>')}</MissingParameterValue>
  ) : (
    t('<Select a variable> (optional)')
  );
  return (
    <EventFieldPart
      field={{
        ...access,
        type: 'variable',
        expressionTypeExtraInfo: isCollection ? 'collection' : undefined,
        newVariableType: storedType === vn.Variable.String ? 'string' : undefined,
      }}
      className="name-and-icon-container scenevar"
    >
      <SourceIcon className="icon" strokeWidth={1.75} />
      {name || placeholder}
    </EventFieldPart>
  );
}

export function ForEachChildVariableEventRenderer(props: EventRendererProps) {
  const loop = vn.asForEachChildVariableEvent(props.event);
  const variables = useRowView().projectScopedContainers.getVariablesContainersList();
  // The types come from the collection's current name on each render, so choosing another
  // collection also changes what a new value or name variable is offered as.
  const stored = getIteratorTypes(loop.getIterableVariableName(), variables);
  return (
    <StandardEventRenderer {...props}>
      <EventLabel disabled={props.disabled}>
        <Trans
          id="For every child in <0/>, store the child in variable <1/>, the child name in <2/> and do:"
          components={{
            0: (
              <VariablePart
                isCollection
                get={() => loop.getIterableVariableName()}
                set={(name) => loop.setIterableVariableName(name)}
              />
            ),
            1: (
              <VariablePart
                storedType={stored.value}
                get={() => loop.getValueIteratorVariableName()}
                set={(name) => loop.setValueIteratorVariableName(name)}
              />
            ),
            2: (
              <VariablePart
                storedType={stored.key}
                get={() => loop.getKeyIteratorVariableName()}
                set={(name) => loop.setKeyIteratorVariableName(name)}
              />
            ),
          }}
        />
      </EventLabel>
    </StandardEventRenderer>
  );
}
