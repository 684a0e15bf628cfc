import { ObjectSelector, type ObjectSelectorHandle } from '@editor/pickers/ObjectSelector';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { t } from '@foundation/i18n';
import { AutocompleteField, type AutocompleteFieldHandle } from '@ui/fields/AutocompleteField';
import { type ReactNode, useContext, useImperativeHandle, useRef } from 'react';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { getObjectParameterValueFor, getParameters } from '../../parameterLookups';
import { getInputProps, useFocusTarget, useForcedValue } from './fieldHelpers';

const getBehaviorMetadata = (type: string) =>
  vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), type);

/** The types that the behavior parameters of this object ask for. */
function getRequiredBehaviorTypes(field: ParameterFieldProps): string[] {
  const metadata = field.instructionMetadata ?? field.expressionMetadata;
  if (!metadata) return [];
  return getParameters(metadata)
    .filter(
      (parameter, index) =>
        vn.ParameterMetadata.isBehavior(parameter.getType()) &&
        vn.ParameterMetadataTools.getObjectParameterIndexFor(metadata.getParameters(), index) ===
          field.parameterIndex,
    )
    .map((parameter) => parameter.getExtraInfo())
    .filter(Boolean);
}

export function ObjectField(props: ParameterFieldProps) {
  const { instruction, instructionMetadata, projectScopedContainersAccessor: accessor } = props;
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const selector = useRef<ObjectSelectorHandle>(null);
  useImperativeHandle(props.ref, () => ({
    focus: (options) => {
      // A tutorial decides itself where the focus goes.
      if (!currentlyRunningInAppTutorial) selector.current?.focus(options);
    },
  }));

  const allowedObjectType = props.parameterMetadata?.getExtraInfo();
  const requiredTypes = getRequiredBehaviorTypes(props);
  // Capabilities come with the type of an object: users can't add them.
  const capabilities = requiredTypes.filter((type) => getBehaviorMetadata(type).isHidden());
  const isLeftOut = props.value === '' && props.parameterMetadata?.isOptional();
  const invalidText =
    allowedObjectType || capabilities.length > 0
      ? t("The object does not exist or can't be used here.")
      : t('Enter the name of an object.');

  return (
    <ObjectSelector
      {...getInputProps(props, 'object-selector')}
      ref={selector}
      projectScopedContainersAccessor={accessor}
      value={props.value}
      allowedObjectType={allowedObjectType}
      requiredCapabilitiesBehaviorTypes={capabilities}
      requiredVisibleBehaviorTypes={requiredTypes.filter((type) => !capabilities.includes(type))}
      errorTextIfInvalid={isLeftOut ? undefined : invalidText}
      onRequestClose={props.onRequestClose}
      onApply={props.onApply}
      onChange={(name) => {
        props.onChange(name);
        if (instruction && instructionMetadata)
          vn.BehaviorParameterFiller.fillBehaviorParameters(
            vn.JsPlatform.get(),
            accessor.get(),
            instructionMetadata,
            instruction,
          );
      }}
    />
  );
}

function getBehaviorNames(field: ParameterFieldProps, objectName: string, requiredType: string): string[] {
  const objects = field.projectScopedContainersAccessor.get().getObjectsContainersList();
  if (requiredType)
    return objects.getBehaviorNamesInObjectOrGroup(objectName, requiredType, true).toJSArray();
  return objects
    .getBehaviorsOfObject(objectName, true)
    .toJSArray()
    .filter((name) => !objects.hasDefaultBehavior(objectName, name, true));
}

function getBehaviorError(field: ParameterFieldProps, names: string[], requiredType: string): ReactNode {
  const { value, instruction, isInline, projectScopedContainersAccessor } = field;
  if (names.length > 0)
    return value && !names.includes(value) ? t('This behavior is not attached to the object') : undefined;
  if (!requiredType) return t('This object has no behaviors: please add a behavior to the object first.');
  const error = t(
    'The behavior is not attached to this object. Please select another object or add this behavior: {0}',
    {
      0: getBehaviorMetadata(requiredType).getFullName() || requiredType,
    },
  );
  // The objects of a function have no editor of their own. Only the dialog for instructions lists them.
  const { eventsFunction, eventsBasedObject } = projectScopedContainersAccessor.getScope();
  if (!eventsFunction || eventsBasedObject || !instruction || isInline) return error;
  return (
    <>
      {error}
      <br />
      {t('To add it, clear the search, choose the object, and press "Add a new behavior to the object".')}
    </>
  );
}

export function BehaviorField(props: ParameterFieldProps) {
  const input = useFocusTarget<AutocompleteFieldHandle>(props);
  const objectName = getObjectParameterValueFor(props);
  const requiredType = props.parameterMetadata?.getExtraInfo() ?? '';
  const names = objectName ? getBehaviorNames(props, objectName, requiredType) : [];
  const errorText = getBehaviorError(props, names, requiredType);
  const hasNothingToName = objectName && !requiredType && names.length === 0;
  useForcedValue(props, names.length === 1 ? names[0]! : hasNothingToName ? '' : null);
  return (
    <AutocompleteField
      {...getInputProps(props, 'behavior-field')}
      {...(errorText && { errorText, helperMarkdownText: null })}
      ref={input}
      value={props.value}
      onChange={props.onChange}
      completesTypedText
      dataSource={names.map((name) => ({ text: name, value: name }))}
      disabled={names.length <= 1}
      onRequestClose={props.onRequestClose}
      onApply={props.onApply}
    />
  );
}
