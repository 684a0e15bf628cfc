import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { t } from '@foundation/i18n';
import Popover from '@mui/material/Popover';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { useAutofocusAllowed } from '@ui/window/useScreenType';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useMemo, useState } from 'react';
import type { EnumeratedExpression } from '../../catalogue/CatalogueEntry';
import { enumerateAllExpressions } from '../../catalogue/enumerateExpressions';
import { filterInstructionsForScope } from '../../catalogue/filterInstructionsForScope';
import { InstructionOrExpressionSelector } from '../../internal/InstructionOrExpressionSelector';
import { ParameterFields } from '../../parameters/internal/ParameterFields';
import { getParameters } from '../../parameters/parameterLookups';

interface ExpressionPickerProps {
  anchorEl: HTMLElement;
  expressionType: string;
  accessor: ProjectScopedContainersAccessor;
  /** With one value per declared parameter. */
  onDone: (expression: EnumeratedExpression, values: readonly string[]) => void;
  onCancel: () => void;
}

/** Lets the user pick an expression from the list of all, then fill in its parameters. */
export function ExpressionPicker(props: ExpressionPickerProps) {
  const [chosen, setChosen] = useState<EnumeratedExpression | null>(null);
  if (chosen) return <ExpressionParametersEditorDialog {...props} expression={chosen} />;
  const choose = (expression: EnumeratedExpression) => {
    if (getParameters(expression.metadata).some((parameter) => !parameter.isCodeOnly()))
      setChosen(expression);
    else props.onDone(expression, []);
  };
  return <ExpressionSelector {...props} onChoose={choose} />;
}

function ExpressionSelector(props: ExpressionPickerProps & { onChoose(entry: EnumeratedExpression): void }) {
  const { anchorEl, expressionType, accessor } = props;
  const { isMobile } = useWindowSize();
  const entries = useMemo(() => {
    const scope = accessor.getScope();
    return filterInstructionsForScope(enumerateAllExpressions(expressionType, scope.project), scope);
  }, [accessor, expressionType]);
  const size = { width: Math.max(anchorEl.offsetWidth, 320), height: isMobile ? 250 : 350 };

  return (
    <Popover
      open
      anchorEl={anchorEl}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      onClose={props.onCancel}
      slotProps={{ paper: { style: { ...size, display: 'flex', padding: 8, boxSizing: 'border-box' } } }}
    >
      <InstructionOrExpressionSelector
        id="expression-selector"
        label={t('Expressions')}
        entries={entries}
        iconSize={16}
        helpPagePath="/all-features/expressions-reference"
        focusOnMount
        onChoose={props.onChoose}
      />
    </Popover>
  );
}

function ExpressionParametersEditorDialog(
  props: ExpressionPickerProps & { expression: EnumeratedExpression },
) {
  const { expression, onCancel } = props;
  const { metadata } = expression;
  const [values, setValues] = useState(() => getParameters(metadata).map(() => ''));
  const isAutofocusAllowed = useAutofocusAllowed();
  const apply = () => props.onDone(expression, values);

  return (
    <Dialog
      open
      id="expression-parameters-editor-dialog"
      title={t('Enter the expression parameters')}
      maxWidth="sm"
      minHeight="sm"
      onRequestClose={onCancel}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onCancel} />,
        <DialogPrimaryButton key="apply" id="apply-button" primary label={t('Apply')} onClick={apply} />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath={metadata.getHelpPath()} />]}
    >
      <ColumnStack noMargin>
        <Text noMargin>{expression.description}</Text>
        <ParameterFields
          focusToken={isAutofocusAllowed ? 0 : null}
          parameters={getParameters(metadata)}
          values={values}
          onChange={(index, value) => setValues((current) => current.with(index, value))}
          expressionMetadata={metadata}
          expressionArguments={values}
          projectScopedContainersAccessor={props.accessor}
        />
      </ColumnStack>
    </Dialog>
  );
}
