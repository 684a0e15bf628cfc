/*
 * Lets the user pick a project resource for a parameter, by mapping the parameter's type to a
 * resource kind and handing the rest to the shared resource selector.
 */
import { resourceKindOf } from '@core/tables/valueTypes';
import { ResourceSelector } from '@editor/pickers/resources/ResourceSelector';
import { t } from '@foundation/i18n';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { getInputProps } from './fieldHelpers';

/** For all resource types: the parameter's type says which kind. The value is the resource's name, without quotes. */
export function ResourceField(props: ParameterFieldProps) {
  const { projectScopedContainersAccessor } = props;
  // The kind also becomes part of the field's id: an atlas parameter at index 2 gets
  // `parameter-2-atlas-field`. Renaming a kind would change that id.
  const kind = resourceKindOf(props.parameterMetadata?.getType() ?? '');
  return (
    <ResourceSelector
      {...getInputProps(props, `${kind}-field`)}
      {...(kind === 'atlas' && { floatingLabelText: t('Choose the atlas file (.atlas) to use') })}
      ref={props.ref}
      project={projectScopedContainersAccessor.getScope().project}
      projectScopedContainersAccessor={projectScopedContainersAccessor}
      resourceKind={kind}
      initialResourceName={props.value}
      onChange={props.onChange}
      onRequestClose={props.onRequestClose}
      onApply={props.onApply}
    />
  );
}
