import type { ParameterMetadata } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { FieldFocusOptions } from '@ui/fields/TextField';
import type { Ref } from 'react';
import type { ParameterLocation } from './parameterLookups';

export interface ParameterFieldHandle {
  focus: (options?: FieldFocusOptions) => void;
}

/** Asks an editor to show a variable, parameter or property, or to create it. */
export interface VariableEditorRequest {
  variableName: string;
  shouldCreate: boolean;
  variableType: 'number' | 'string' | 'boolean' | null;
}

/** Offered by the extension editor to the events of the function that it shows. */
export interface ExtensionEditorCallbacks {
  editEventsFunctionParameter?: (request: VariableEditorRequest) => void;
  openEventsBasedEntityPropertyEditorDialog?: (request: VariableEditorRequest) => void;
}

/** What every parameter field receives. The project, the scope and its objects all come from the accessor. */
export interface ParameterFieldProps extends ParameterLocation, ExtensionEditorCallbacks {
  value: string;
  /** Text fields only call it when their text is committed: on blur, Enter or Escape. */
  onChange: (value: string) => void;
  parameterMetadata?: ParameterMetadata;
  /** Replaces the extra information of `parameterMetadata` for validation and completion. */
  expressionTypeExtraInfo?: string;
  /** Without an instruction: the type of a variable that is added from the field; a number by default. */
  newVariableType?: 'string';
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** The compact form, for the popover of the events sheet. */
  isInline?: boolean;
  /** Inline only: leave the popover without applying. */
  onRequestClose?: () => void;
  /** Inline only: apply and leave the popover. */
  onApply?: () => void;
  /** The field switched the instruction to another variant, or changed what decides it. */
  onInstructionTypeChanged?: () => void;
  ref?: Ref<ParameterFieldHandle>;
}
