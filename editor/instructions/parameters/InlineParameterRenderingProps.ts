import type { Expression, ParameterMetadata, ProjectScopedContainers } from '@core/library';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { ComponentType, ReactNode } from 'react';

export interface ShownParameter {
  value: string;
  parameterMetadata: ParameterMetadata;
  /** "+=" rather than "add". */
  useAssignmentOperators: boolean;
}

/** What the events sheet gives to draw a parameter's value inside a sentence. */
export interface InlineParameterRenderingProps extends ShownParameter {
  expression: Expression;
  expressionIsValid: boolean;
  hasDeprecationWarning: boolean;
  renderObjectThumbnail: (objectName: string) => ReactNode;
  /** With `isEmpty`, the children are a prompt that stands for the missing value. */
  InvalidParameterValue: ComponentType<{ children: ReactNode; isEmpty?: boolean }>;
  DeprecatedParameterValue: ComponentType<{ children: ReactNode }>;
  MissingParameterValue: ComponentType;
  highlightedSearchText?: string | null;
  highlightedSearchMatchCase?: boolean;
  projectScopedContainersAccessor: ProjectScopedContainersAccessor;
  /** From the accessor, once for the whole event: in an extension, each `get` fills them again. */
  projectScopedContainers: ProjectScopedContainers;
}
