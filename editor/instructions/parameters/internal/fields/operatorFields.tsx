import {
  type AssignmentOperator,
  assignmentOperatorsOf,
  type RelationalOperator,
  relationalOperatorsOf,
} from '@core/tables/operators';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import type { InlineParameterRenderingProps, ShownParameter } from '../../InlineParameterRenderingProps';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { ParameterSelect } from './ParameterSelect';

interface OperatorTexts {
  label: MessageDescriptor;
  /** How a sentence reads. With both, the preferences decide. */
  symbol?: string;
  words?: MessageDescriptor;
}

const relationalOperators: Record<RelationalOperator, OperatorTexts> = {
  '=': { label: msg('= (equal to)'), symbol: '=' },
  '<': { label: msg('< (less than)'), symbol: '<' },
  '>': { label: msg('> (greater than)'), symbol: '>' },
  '<=': { label: msg('≤ (less or equal to)'), symbol: '≤' },
  '>=': { label: msg('≥ (greater or equal to)'), symbol: '≥' },
  '!=': { label: msg('≠ (not equal to)'), symbol: '≠' },
  startsWith: { label: msg('starts with') },
  endsWith: { label: msg('ends with') },
  contains: { label: msg('contains') },
};

const assignmentOperators: Record<AssignmentOperator, OperatorTexts> = {
  '=': { label: msg('= (set to)'), symbol: '=', words: msg('set to') },
  '+': { label: msg('+ (add)'), symbol: '+=', words: msg('add') },
  '-': { label: msg('- (subtract)'), symbol: '-=', words: msg('subtract') },
  '*': { label: msg('* (multiply by)'), symbol: '*=', words: msg('multiply by') },
  '/': { label: msg('/ (divide by)'), symbol: '/=', words: msg('divide by') },
  True: { label: msg('set to true') },
  False: { label: msg('set to false') },
  Toggle: { label: msg('toggle') },
};

/** The extra information of an operator parameter is the kind of value that it works on. */
const getKind = (props: Pick<ParameterFieldProps, 'parameterMetadata'>) =>
  props.parameterMetadata?.getExtraInfo() ?? 'unknown';

const getRelationalOptions = (kind: string) =>
  relationalOperatorsOf(kind).map((value) => ({ value, ...relationalOperators[value] }));
const getAssignmentOptions = (kind: string) =>
  assignmentOperatorsOf(kind).map((value) => ({ value, ...assignmentOperators[value] }));

type OperatorOption = OperatorTexts & { value: string };

const renderSelect = (field: ParameterFieldProps, options: OperatorOption[], idSuffix?: string) => (
  <ParameterSelect
    field={field}
    idSuffix={idSuffix}
    options={options}
    hint={msg('Choose an operator')}
    defaultValue={options[0]?.value}
    hasTypedValues
  />
);

export const RelationalOperatorField = (props: ParameterFieldProps) =>
  renderSelect(props, getRelationalOptions(getKind(props)));

export const OperatorField = (props: ParameterFieldProps) =>
  renderSelect(props, getAssignmentOptions(getKind(props)), 'operator-field');

export const renderInlineOperatorPrompt = ({ InvalidParameterValue }: InlineParameterRenderingProps) => (
  <InvalidParameterValue isEmpty>{t('Choose an operator')}</InvalidParameterValue>
);

/** Undefined for an operator that the parameter doesn't offer. */
function getText(
  { value, useAssignmentOperators }: ShownParameter,
  options: OperatorOption[],
): string | undefined {
  const option = options.find((each) => each.value === value);
  if (option?.words && !useAssignmentOperators) return i18n._(option.words);
  return option && (option.symbol ?? i18n._(option.label));
}

export const getRelationalOperatorText = (parameter: ShownParameter) =>
  getText(parameter, getRelationalOptions(getKind(parameter)));

export const getOperatorText = (parameter: ShownParameter) =>
  getText(parameter, getAssignmentOptions(getKind(parameter)));
