/*
 * Renders the parameter field for easings: a select with the custom curve, the named easings and
 * the built-in ones, next to a free expression. The parameter's value is an expression, so names
 * and curves are turned into string literals before they are stored or compared, and unquoted
 * before they are parsed or drawn. The `edited` state decides whether the curve dialog is open and
 * what it edits; the dialog's results go back through `onChange` or the named easing functions.
 * The inline rendering for the events sheet shares the same lookups and error check.
 */
import { type CubicBezierPoints, formatCubicBezier, parseCubicBezier } from '@core/tables/easings';
import {
  createNamedEasing,
  deleteNamedEasing,
  getNamedEasingPointsByName,
  getScopeNamedEasings,
  isEasingParameter,
  resolveEasingValue,
  unquoteEasingValue,
  updateNamedEasing,
  validateEasingValue,
} from '@editor/project/namedEasings';
import { toStringLiteral } from '@editor/project/stringLiterals';
import { i18n, msg, t } from '@foundation/i18n';
import { NestedDialogs } from '@ui/dialogs/NestedDialogs';
import { type RichSelectOption, SelectFieldWithExtraOptions } from '@ui/fields/SelectFieldWithExtraOptions';
import { EditIcon } from '@ui/icons/icons';
import { type ComponentProps, type ReactNode, useState } from 'react';
import type { InlineParameterRenderingProps } from '../../InlineParameterRenderingProps';
import type { ParameterFieldProps } from '../../ParameterFieldProps';
import { getEasingParameterChoices } from '../../parameterLookups';
import { ExpressionSwitch } from '../fields/ExpressionSwitch';
import { getFieldId, getInputProps, useDefaultValue } from '../fields/fieldHelpers';
import { getDefaultOption, toNameOptions } from '../fields/ParameterSelect';
import { renderHighlightedValue, renderInlineDefault } from '../inline/renderInlineValue';
import { EasingCurveDialog } from './EasingCurveDialog';
import { defaultCurve } from './EasingPresets';
import { EasingThumbnail } from './EasingThumbnail';

/**
 * The part of the props that the field and the inline rendering have in common, so that the
 * helpers below serve both.
 */
type Parameter = Pick<ParameterFieldProps, 'value' | 'parameterMetadata' | 'projectScopedContainersAccessor'>;

/** Named easings only exist for the type "easing", not for a text selector that lists easings. */
const getNamedEasings = ({ parameterMetadata, projectScopedContainersAccessor }: Parameter) =>
  getNamedEasingPointsByName(
    isEasingParameter(parameterMetadata) ? getScopeNamedEasings(projectScopedContainersAccessor) : null,
  );

/**
 * `value` can be passed separately to check text that is not the parameter's stored value.
 * Parameters of another type never get this error.
 */
function getMissingNamedEasingError(parameter: Parameter, value = parameter.value): string | null {
  if (!isEasingParameter(parameter.parameterMetadata)) return null;
  const error = validateEasingValue(value, Object.keys(getNamedEasings(parameter)));
  return error && i18n._(error);
}

const toCurveValue = (points: CubicBezierPoints) => toStringLiteral(formatCubicBezier(points));
/**
 * Used for the id of the switch and for the input props of the select, so both must keep the same
 * suffix.
 */
const idSuffix = 'string-with-selector';
const groupLabels = {
  named: msg('Named easings'),
  custom: msg('Custom curve'),
  builtIn: msg('Built-in easings'),
};

/** What the curve dialog edits: a custom curve, or a named easing. */
interface EditedEasing {
  /**
   * Without a name, the dialog edits the custom curve.
   */
  name?: string;
  /** The custom curve from which the named easing was just made. */
  formerValue?: string;
}

export function EasingField(props: ParameterFieldProps) {
  const { value, onChange, projectScopedContainersAccessor } = props;
  // Null keeps the dialog closed, while an empty object opens it for a custom curve.
  const [edited, setEdited] = useState<EditedEasing | null>(null);
  const namedEasings = getNamedEasings(props);
  // An expression that can't be unquoted falls back to an empty name, so the calls below still get
  // a string.
  const currentName = unquoteEasingValue(value) ?? '';
  const customCurve = parseCubicBezier(currentName);
  const builtInNames = getEasingParameterChoices(props.parameterMetadata);

  // The option's value is the quoted literal and its label the bare name. Named easings also get
  // an edit button, which opens the dialog without selecting the option.
  const toOptions = (group: keyof typeof groupLabels, names: readonly string[]): RichSelectOption[] =>
    names.map((name) => ({
      group,
      value: toStringLiteral(name),
      label: name,
      adornment: <EasingThumbnail easingName={resolveEasingValue(name, namedEasings)} height={20} />,
      action:
        group === 'named'
          ? {
              icon: <EditIcon fontSize="small" />,
              tooltip: msg('Edit named easing'),
              onClick: () => setEdited({ name }),
            }
          : undefined,
    }));
  // The custom group has at most one entry, the curve in use. Without it, a stored curve would
  // match no option and the field would start as an expression.
  const options = [
    ...toOptions('custom', customCurve ? [currentName] : []),
    ...toOptions('named', Object.keys(namedEasings)),
    ...toOptions('builtIn', builtInNames),
  ];

  const getNamedEasingActions = (name: string) => {
    // A named easing can be edited from the list without being the selected one. Only the selected
    // one may change this parameter on delete or detach.
    const isUsedHere = value === toStringLiteral(name);
    return {
      name,
      // Takes the old name as well as the new one, since the user may have renamed the easing and
      // changed its curve in one go.
      onApplyNamedEasing: (newName: string, points: CubicBezierPoints) =>
        updateNamedEasing({
          projectScopedContainersAccessor,
          oldName: name,
          newName,
          points,
          currentValue: value,
          onChange,
        }),
      onDeleteNamedEasing: () => {
        deleteNamedEasing({ projectScopedContainersAccessor, name });
        // An easing made from a custom curve in this same dialog gives that curve back. Otherwise
        // the parameter keeps the deleted name.
        if (isUsedHere && edited?.formerValue) onChange(edited.formerValue);
      },
      onDetachAsCustomCurve: isUsedHere
        ? (points: CubicBezierPoints) => onChange(toCurveValue(points))
        : undefined,
    };
  };
  // Keeps `edited` set, so the open dialog isn't remounted but switches to editing the new easing.
  // `formerValue` remembers the curve in case that easing is deleted before the dialog closes.
  const saveAsNamedEasing = (name: string, points: CubicBezierPoints) => {
    createNamedEasing({ projectScopedContainersAccessor, name, points, onChange });
    setEdited({ name, formerValue: toCurveValue(points) });
  };

  return (
    <>
      <ExpressionSwitch
        field={{
          ...props,
          expressionType: 'string',
          id: getFieldId(props, idSuffix),
          extraHelperMarkdownText: t(
            'The name of an easing, or a curve such as `"cubic-bezier(0.25, 0.1, 0.25, 1)"`.',
          ),
          // Checks the text handed in by the expression field rather than `props.value`.
          onExtractAdditionalErrors: (text) => getMissingNamedEasingError(props, text),
        }}
        startsAsExpression={value !== '' && !options.some((option) => option.value === value)}
      >
        <EasingSelect
          field={props}
          defaultValue={getDefaultOption(props, toNameOptions(builtInNames))}
          options={options}
          extraOptions={[
            {
              label: customCurve ? msg('Edit custom curve...') : msg('Custom curve...'),
              // No name is set, so the dialog starts from the current value if it resolves to a
              // curve, and from `defaultCurve` if not.
              onClick: () => setEdited({}),
            },
          ]}
        />
      </ExpressionSwitch>
      {edited && (
        <NestedDialogs>
          <EasingCurveDialog
            initialPoints={
              parseCubicBezier(resolveEasingValue(edited.name ?? currentName, namedEasings)) ?? defaultCurve
            }
            existingNamedEasingPointsByName={namedEasings}
            namedEasing={edited.name ? getNamedEasingActions(edited.name) : undefined}
            onSaveAsNamedEasing={isEasingParameter(props.parameterMetadata) ? saveAsNamedEasing : undefined}
            onApply={(points) => onChange(toCurveValue(points))}
            onClose={() => setEdited(null)}
          />
        </NestedDialogs>
      )}
    </>
  );
}

interface EasingSelectProps
  extends Pick<ComponentProps<typeof SelectFieldWithExtraOptions>, 'options' | 'extraOptions'> {
  /**
   * The whole props of the field, since the default value, the input props and the error check
   * each need a different part of them.
   */
  field: ParameterFieldProps;
  defaultValue: string | undefined;
}

function EasingSelect({ field, defaultValue, ...optionsProps }: EasingSelectProps) {
  // Called here rather than in EasingField, which ties the default value to the select and not to
  // the expression input.
  useDefaultValue(field, defaultValue);
  return (
    <SelectFieldWithExtraOptions
      {...getInputProps(field, idSuffix)}
      {...optionsProps}
      ref={field.ref}
      value={field.value}
      onChange={field.onChange}
      groupLabels={groupLabels}
      translatableHintText={msg('Choose a value')}
      errorText={getMissingNamedEasingError(field)}
    />
  );
}

export function renderInlineEasing(props: InlineParameterRenderingProps): ReactNode {
  // Comes first, so that a missing named easing is highlighted as invalid instead of being drawn
  // with a thumbnail.
  if (getMissingNamedEasingError(props))
    return <props.InvalidParameterValue>{renderHighlightedValue(props)}</props.InvalidParameterValue>;
  // An invalid expression or one without a plain name gets the default rendering, with no
  // thumbnail.
  const name = props.expressionIsValid ? unquoteEasingValue(props.value) : null;
  if (!name) return renderInlineDefault(props);
  return (
    <>
      {renderInlineDefault(props)}{' '}
      <EasingThumbnail easingName={resolveEasingValue(name, getNamedEasings(props))} width={22} height={15} />
    </>
  );
}
