/** Draws the values of parameters inside the sentences of the events sheet. */
import { getExpressionColoringRanges } from '@editor/project/events/getExpressionColoringRanges';
import { rgbStringToRgbColor } from '@foundation/colors';
import { t } from '@foundation/i18n';
import { getTextMatchRanges, mergeTextRanges, renderTextRanges } from '@foundation/text/textRanges';
import type { ReactNode } from 'react';
import type {
  InlineParameterRenderingProps as Props,
  ShownParameter,
} from '../../InlineParameterRenderingProps';
import { getParameterValueOrDefault } from '../../parameterLookups';

const getSearchRanges = ({ value, highlightedSearchText, highlightedSearchMatchCase }: Props) =>
  getTextMatchRanges(value, highlightedSearchText ?? '', { matchCase: highlightedSearchMatchCase });

export const renderHighlightedValue = (props: Props): ReactNode =>
  renderTextRanges(props.value, getSearchRanges(props));

/** Search matches, and the syntax colors of a valid expression. */
export function renderColoredValue(props: Props): ReactNode {
  if (!props.expressionIsValid || props.value === '') return renderHighlightedValue(props);
  const colors = getExpressionColoringRanges({
    text: props.value,
    rootNode: props.expression.getRootNode(),
    rootType: props.parameterMetadata.getValueTypeMetadata().getName(),
    platform: vn.JsPlatform.get(),
    projectScopedContainers: props.projectScopedContainers,
  });
  return renderTextRanges(props.value, mergeTextRanges(getSearchRanges(props), colors));
}

export const isMissing = ({ value, parameterMetadata }: Props): boolean =>
  value === '' && !parameterMetadata.isOptional();

/** Marks the content as missing, invalid or deprecated, as the value deserves. */
export function renderMarked(props: Props, content: ReactNode): ReactNode {
  if (isMissing(props)) return <props.MissingParameterValue />;
  if (!props.expressionIsValid) return <props.InvalidParameterValue>{content}</props.InvalidParameterValue>;
  return props.hasDeprecationWarning ? (
    <props.DeprecatedParameterValue>{content}</props.DeprecatedParameterValue>
  ) : (
    content
  );
}

/** What was left empty has its default value. Without one there is still something to click. */
export const renderInlineDefault = (props: Props): ReactNode =>
  renderMarked(
    props,
    props.value === ''
      ? getParameterValueOrDefault('', props.parameterMetadata) || '\u00a0'
      : renderColoredValue(props),
  );

export const renderInlineResource = (props: Props): ReactNode =>
  renderMarked(props, renderHighlightedValue(props));

/** An empty layer is no mistake: it is the base layer. */
export const getLayerText = ({ value }: ShownParameter): string | undefined =>
  value === '' || value === '""' ? t('Base layer') : undefined;

export const renderInlineObject = (props: Props): ReactNode =>
  isMissing(props) ? (
    <props.MissingParameterValue />
  ) : (
    <span title={props.value} className="name-and-icon-container">
      {props.renderObjectThumbnail(props.value)}
      {renderMarked(props, renderHighlightedValue(props))}
    </span>
  );

const swatchStyle = {
  display: 'inline-block',
  width: 12,
  height: 12,
  borderRadius: 3,
  verticalAlign: -1,
  boxShadow: '0 0 0 1px var(--theme-text-disabled-color)',
};

export function renderInlineColor(props: Props): ReactNode {
  const color = props.expressionIsValid && rgbStringToRgbColor(props.value);
  if (!color) return renderInlineDefault(props);
  const backgroundColor = `rgb(${color.r}, ${color.g}, ${color.b})`;
  return (
    <>
      {renderInlineDefault(props)} <span style={{ ...swatchStyle, backgroundColor }} />
    </>
  );
}
