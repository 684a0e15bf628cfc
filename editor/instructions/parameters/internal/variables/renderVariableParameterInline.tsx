import { t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { getVariablesContainerSourceDrawing } from '../../../variableIcons';
import type { InlineParameterRenderingProps } from '../../InlineParameterRenderingProps';
import { getVariableSourceFromIdentifier } from '../../variableSources';
import { isMissing, renderColoredValue, renderMarked } from '../inline/renderInlineValue';

function getTitle(type: string): string {
  if (type === 'globalvar') return t('global variable');
  if (type === 'scenevar') return t('scene variable');
  return type === 'objectvar' ? t('object variable') : t('variable');
}

/** The name, after an icon that says where the variable is declared. */
export function renderVariableParameterInline(props: InlineParameterRenderingProps): ReactNode {
  if (isMissing(props)) return <props.MissingParameterValue />;
  const type = props.parameterMetadata.getType();
  const SourceIcon = getVariablesContainerSourceDrawing(
    type === 'objectvar'
      ? vn.VariablesContainer.Object
      : getVariableSourceFromIdentifier(props.value, props.projectScopedContainers, type),
  );
  const className = props.expressionIsValid ? 'icon variable instruction-parameter' : 'icon variable';
  return (
    <span title={getTitle(type)} className="name-and-icon-container">
      {renderMarked(
        props,
        <>
          <SourceIcon className={className} size="1em" strokeWidth={1.75} />
          {renderColoredValue(props)}
        </>,
      )}
    </span>
  );
}
