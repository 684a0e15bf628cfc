/** The six kinds of variable parameters: where each looks for its variable, and which dialog edits it. */
import { GlobalAndSceneVariablesDialog } from '@editor/variables/dialogs/GlobalAndSceneVariablesDialog';
import { GlobalVariablesDialog } from '@editor/variables/dialogs/GlobalVariablesDialog';
import { LocalVariablesDialog } from '@editor/variables/dialogs/LocalVariablesDialog';
import { ObjectGroupVariablesDialog } from '@editor/variables/dialogs/ObjectGroupVariablesDialog';
import { ObjectVariablesDialog } from '@editor/variables/dialogs/ObjectVariablesDialog';
import { SceneVariablesDialog } from '@editor/variables/dialogs/SceneVariablesDialog';
import type { VariablesDialogProps } from '@editor/variables/dialogs/VariablesEditorDialog';
import { useState } from 'react';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { getObjectParameterValueFor } from '../../parameterLookups';
import { findVariablesContainer, getVariablesContainersFor } from '../../variableSources';
import { VariableField } from './VariableField';

interface ScopeVariablesDialogProps extends VariablesDialogProps {
  field: ParameterFieldProps;
  type: string;
}

function ScopeVariablesDialog({ field, type, ...dialogProps }: ScopeVariablesDialogProps) {
  const { projectScopedContainersAccessor: accessor } = field;
  const { layout, eventsFunctionsExtension } = accessor.getScope();
  // Found once: the variable may be renamed while the dialog is open.
  const [container] = useState(() =>
    findVariablesContainer(
      getVariablesContainersFor(type, accessor.get()),
      dialogProps.initiallySelectedVariable?.variableName ?? '',
    ),
  );
  const source = container?.getSourceType();
  const { Local, Global, ExtensionGlobal } = vn.VariablesContainer;

  if (container && source === Local)
    return (
      <LocalVariablesDialog
        {...dialogProps}
        projectScopedContainersAccessor={accessor}
        variablesContainer={container}
      />
    );
  if (type === 'scenevar' && layout) return <SceneVariablesDialog {...dialogProps} layout={layout} />;
  if (type === 'globalvar' && !eventsFunctionsExtension) return <GlobalVariablesDialog {...dialogProps} />;
  return (
    <GlobalAndSceneVariablesDialog
      {...dialogProps}
      projectScopedContainersAccessor={accessor}
      isGlobalTabInitiallyOpen={type === 'globalvar' || source === Global || source === ExtensionGlobal}
    />
  );
}

const makeScopeVariableField = (type: string, idSuffix?: string) => (props: ParameterFieldProps) => (
  <VariableField
    field={props}
    type={type}
    idSuffix={idSuffix}
    variablesContainers={getVariablesContainersFor(type, props.projectScopedContainersAccessor.get())}
    renderDialog={(dialogProps) => <ScopeVariablesDialog {...dialogProps} field={props} type={type} />}
  />
);

const idSuffix = 'scene-variable-field';
export const AnyVariableField = makeScopeVariableField('variable', idSuffix);
export const VariableOrPropertyField = makeScopeVariableField('variableOrProperty', idSuffix);
export const VariableOrPropertyOrParameterField = makeScopeVariableField(
  'variableOrPropertyOrParameter',
  idSuffix,
);
export const SceneVariableField = makeScopeVariableField('scenevar', idSuffix);
export const GlobalVariableField = makeScopeVariableField('globalvar');

export function ObjectVariableField(props: ParameterFieldProps) {
  const { projectScopedContainersAccessor: accessor } = props;
  const name = getObjectParameterValueFor(props) ?? '';
  const containers = accessor.get();
  const objects = containers.getObjectsContainersList();
  const declaring = objects.findDeclaring(name);
  // The parameters of a function only stand for objects: their variables are declared elsewhere.
  const isEditable = declaring && !objects.isFunctionParameter(name);
  const variablesContainers = isEditable ? getVariablesContainersFor('objectvar', containers, name) : [];

  const renderDialog = (dialogProps: VariablesDialogProps) => {
    const common = { ...dialogProps, projectScopedContainersAccessor: accessor };
    return declaring!.hasObjectNamed(name) ? (
      <ObjectVariablesDialog {...common} object={declaring!.getObject(name)} />
    ) : (
      <ObjectGroupVariablesDialog {...common} objectGroup={declaring!.getObjectGroups().get(name)} />
    );
  };
  return (
    <VariableField
      field={props}
      type="objectvar"
      idSuffix="object-variable-field"
      variablesContainers={variablesContainers}
      renderDialog={variablesContainers.length > 0 ? renderDialog : undefined}
    />
  );
}
