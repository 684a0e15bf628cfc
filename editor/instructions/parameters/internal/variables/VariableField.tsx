import type { VariablesContainer } from '@core/library';
import type { VariablesDialogProps } from '@editor/variables/dialogs/VariablesEditorDialog';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { NestedDialogs } from '@ui/dialogs/NestedDialogs';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { EditIcon, OpenInNewIcon } from '@ui/icons/icons';
import { type ReactNode, useState } from 'react';
import type { AdditionalAction } from '../../../expressions/ExpressionAutocompletion';
import { ExpressionField } from '../../../expressions/ExpressionField';
import { getExpressionPlace, validateExpression } from '../../../expressions/internal/analyzeExpression';
import type { ParameterFieldProps, VariableEditorRequest } from '../../ParameterFieldProps';
import { findVariablesContainer } from '../../variableSources';
import { getFieldId } from '../fields/fieldHelpers';

type OpenEditor = (request: VariableEditorRequest) => void;

interface VariableFieldProps {
  field: ParameterFieldProps;
  /** The variable parameter type. */
  type: string;
  idSuffix?: string;
  variablesContainers: readonly VariablesContainer[];
  /** Absent when variables can't be edited from here. */
  renderDialog?: (props: VariablesDialogProps) => ReactNode;
}

function toTypeName(variableType: number): VariableEditorRequest['variableType'] {
  if (variableType === vn.Variable.String) return 'string';
  return variableType === vn.Variable.Boolean ? 'boolean' : 'number';
}

/** The type of variable that the instruction works on, or "Unknown". */
function getInstructionVariableType({ instruction }: ParameterFieldProps): number {
  const type = instruction?.getType() ?? '';
  if (type === 'ReadStringFromStorage') return vn.Variable.String;
  return vn.VariableInstructionSwitcher.getSwitchableInstructionVariableType(type);
}

/** The commands that follow the completions, by where the typed variable is declared. */
function getCommands(
  { field, type }: VariableFieldProps,
  text: string,
  container: VariablesContainer | undefined,
  editVariables: OpenEditor | undefined,
): [id: string, label: MessageDescriptor, open: OpenEditor | undefined][] {
  const editParameters =
    type === 'variableOrPropertyOrParameter' ? field.editEventsFunctionParameter : undefined;
  const editProperties = type.startsWith('variableOrProperty')
    ? field.openEventsBasedEntityPropertyEditorDialog
    : undefined;
  const source = container?.getSourceType();
  if (source === vn.VariablesContainer.Parameters)
    return [['edit-parameters', msg('Edit parameters...'), editParameters]];
  if (source === vn.VariablesContainer.Properties)
    return [['edit-properties', msg('Edit properties...'), editProperties]];
  if (container) return [['edit-variables', msg('Edit variables...'), editVariables]];
  if (text === '')
    return [
      ['edit-or-add-properties', msg('Edit or add properties...'), editProperties],
      ['edit-or-add-variables', msg('Edit or add variables...'), editVariables],
    ];
  return [
    ['add-parameter', msg('Add parameter...'), editParameters],
    ['add-property', msg('Add property...'), editProperties],
    ['add-variable', msg('Add variable...'), editVariables],
  ];
}

/** An expression field for a variable path, from which the variable can be edited or created. */
export function VariableField(props: VariableFieldProps) {
  const { field, type, renderDialog } = props;
  const [request, setRequest] = useState<VariableEditorRequest | null>(null);

  const getActions = (text: string): AdditionalAction[] => {
    const container = findVariablesContainer(props.variablesContainers, text);
    return getCommands(props, text, container, renderDialog && setRequest).flatMap(([id, label, open]) =>
      open
        ? {
            id,
            translatableValue: label,
            renderIcon: () => <EditIcon />,
            onClick: () => {
              field.onChange(text);
              const variableType = field.instruction
                ? toTypeName(getInstructionVariableType(field))
                : (field.newVariableType ?? 'number');
              open({ variableName: text, shouldCreate: text !== '' && !container, variableType });
            },
          }
        : [],
    );
  };

  const renderButton = () => (
    <RaisedButton
      primary
      icon={<OpenInNewIcon />}
      title={t('Edit variables...')}
      aria-label={t('Edit variables...')}
      disabled={!renderDialog}
      onClick={() => setRequest({ variableName: field.value, shouldCreate: false, variableType: null })}
    />
  );

  return (
    <>
      <ExpressionField
        {...field}
        id={getFieldId(field, props.idSuffix)}
        expressionType={type}
        shouldHideExpressionListButton
        onGetAdditionalActions={getActions}
        renderExtraButton={field.isInline ? undefined : renderButton}
      />
      {needsTypeChoice(field, type) && <UseAsSelect field={field} />}
      {request && (
        <NestedDialogs>
          {renderDialog?.({
            project: field.projectScopedContainersAccessor.getScope().project,
            initiallySelectedVariable: request,
            onCancel: () => setRequest(null),
            onApply: (path, createdName) => {
              // Events follow the renames of variables that existed before. This one is only named here.
              const value = createdName ? field.value.replace(/^[^.[]*/, createdName) : field.value;
              if (path?.startsWith(value)) field.onChange(path);
              else if (value !== field.value) field.onChange(value);
              setRequest(null);
              // The variable may have another type now.
              field.onInstructionTypeChanged?.();
            },
          })}
        </NestedDialogs>
      )}
    </>
  );
}

/** The declaration doesn't say whether a number, a text or a boolean is meant: a child of an array, for instance. */
function needsTypeChoice(field: ParameterFieldProps, type: string): boolean {
  const { instruction, value } = field;
  const switcher = vn.VariableInstructionSwitcher;
  if (field.isInline || !field.onInstructionTypeChanged || !instruction || !value) return false;
  if (!switcher.isSwitchableVariableInstruction(instruction.getType())) return false;
  const containers = field.projectScopedContainersAccessor.get();
  const declaredType = switcher.getVariableTypeFromParameters(vn.JsPlatform.get(), containers, instruction);
  const primitiveTypes: number[] = [vn.Variable.Number, vn.Variable.String, vn.Variable.Boolean];
  return (
    !primitiveTypes.includes(declaredType) &&
    !validateExpression(value, getExpressionPlace(field, type)).errorText
  );
}

const UseAsSelect = ({ field }: { field: ParameterFieldProps }) => (
  <SelectField
    fullWidth
    floatingLabelText={t('Use as...')}
    value={getInstructionVariableType(field)}
    onChange={(_event, _index, value) => {
      vn.VariableInstructionSwitcher.switchVariableInstructionType(field.instruction!, Number(value));
      field.onInstructionTypeChanged?.();
    }}
  >
    <SelectOption value={vn.Variable.Number} label={msg('Number')} />
    <SelectOption value={vn.Variable.String} label={msg('Text')} />
    <SelectOption value={vn.Variable.Boolean} label={msg('Boolean')} />
  </SelectField>
);
