/*
 * Lists the local variables of an event, one sentence for each, in the order of their container. A
 * sentence gives the name, type and value, or says that the variable is the loop counter. Nothing
 * is edited in place: a line opens the local variables dialog at its variable, by a double click,
 * by the validate key or, on a touch screen, by a single tap.
 */
import type { BaseEvent, Variable } from '@core/library';
import { getVariablesContainerSourceDrawing, getVariableTypeIcon } from '@editor/instructions/variableIcons';
import { mapFor } from '@editor/project/mapFor';
import { isCollectionVariable } from '@editor/project/variables';
import { variableTypes } from '@editor/variables/variableTypes';
import { i18n, Trans, t } from '@foundation/i18n';
import { isValidateKey } from '@ui/keyboard/keys';
import clsx from 'clsx';
import { asLoopEvent } from '../model/eventContexts';
import { useSheet } from '../model/useSheet';
import { useTreeView } from '../tree/viewContexts';

/**
 * Collections are handled first, since they are described by their number of children and not by a
 * value. Strings get quotes, which tells the text "5" from the number 5.
 */
function describeVariableValue(variable: Variable): string {
  if (isCollectionVariable(variable))
    return t('{0, plural, =0 {No children} one {1 child} other {# children}}', {
      0: variable.getChildrenCount(),
    });
  if (variable.getType() === vn.Variable.Boolean) return variable.getBool() ? t('True') : t('False');
  return variable.getType() === vn.Variable.String
    ? `"${variable.getString()}"`
    : String(variable.getValue());
}

function Declaration({
  variableName,
  variable,
  isLoopCounter,
}: {
  variableName: string;
  variable: Variable;
  /**
   * Whether the name equals the loop index variable of the event. For an event that isn't a loop
   * there is no such name to match, so it is false.
   */
  isLoopCounter: boolean;
}) {
  const LocalIcon = getVariablesContainerSourceDrawing(vn.VariablesContainer.Local);
  const TypeIcon = getVariableTypeIcon(variable.getType());
  // The keys are the numbers of the tags in the sentences below, so both have to change together.
  // Tags 0 and 1 serve both sentences, the others only the declaration.
  const components = {
    0: <span className="instruction-parameter variable" />,
    1: <LocalIcon className="icon" strokeWidth={1.75} />,
    2: <span className="instruction-parameter operator" />,
    3: <TypeIcon className="icon" />,
    4: (
      <span
        className={clsx('instruction-parameter', variable.getType() === vn.Variable.Number && 'number')}
      />
    ),
  };
  // A loop counter is drawn without type and value.
  if (isLoopCounter)
    return (
      <Trans
        id="Use <0><1/>{variableName}</0> as the loop counter"
        values={{ variableName }}
        components={components}
      />
    );
  // A type that isn't in the list gives no label, and the sentence then says "unknown".
  const typeLabel = variableTypes.find(({ type }) => type === variable.getType())?.label;
  return (
    <Trans
      id="Declare <0><1/>{variableName}</0> as <2><3/>{0}</2> with <4>{1}</4>"
      values={{
        variableName,
        0: typeLabel ? i18n._(typeLabel) : 'unknown',
        1: describeVariableValue(variable),
      }}
      components={components}
    />
  );
}

export function VariableDeclarationsList({
  event,
  idPrefix,
  disabled,
}: {
  event: BaseEvent;
  idPrefix: string;
  disabled: boolean;
}) {
  const sheet = useSheet();
  const { screenType } = useTreeView();
  const variables = event.getVariables();
  return (
    <div id={`${idPrefix}-variables`} className="local-variables-container">
      {mapFor(0, variables.count(), (index) => {
        // The same index gives the name here and the variable below, so both come from one entry
        // of the container.
        const variableName = variables.getNameAt(index);
        const open = () =>
          sheet.openDialog({ kind: 'localVariables', event, variableName, shouldCreate: false });
        // The name is the React key, so it has to be unique within the event. The element id goes
        // by position instead, and shifts when an earlier variable is removed.
        return (
          <div
            key={variableName}
            id={`${idPrefix}-variable-${index}`}
            role="button"
            tabIndex={0}
            className={clsx('instruction selectable', disabled && 'disabled-text')}
            onClick={() => screenType === 'touch' && open()}
            onDoubleClick={open}
            onKeyDown={(press) => {
              if (!isValidateKey(press)) return;
              press.preventDefault();
              open();
            }}
          >
            <Declaration
              variableName={variableName}
              variable={variables.getAt(index)}
              isLoopCounter={variableName === asLoopEvent(event)?.getLoopIndexVariableName()}
            />
          </div>
        );
      })}
    </div>
  );
}
