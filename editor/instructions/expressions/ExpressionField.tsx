import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { usePreference } from '@foundation/preferences/usePreference';
import { isOfInputMethod } from '@runtime/pages/inputMethods';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { NestedDialogs } from '@ui/dialogs/NestedDialogs';
import { type FieldElement, focusField, TextField, type TextFieldHandle } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { useFocusReturn } from '@ui/fields/useFocusReturn';
import { isCancelKey, isSubmitKey, isValidateKey } from '@ui/keyboard/keys';
import {
  type KeyboardEvent,
  type ReactNode,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { ExpressionIcon } from '../internal/icons';
import type { ParameterFieldProps } from '../parameters/ParameterFieldProps';
import { getParameterHelperMarkdownText } from '../parameters/parameterLookups';
import { instructionPreferences } from '../preferences';
import type { AdditionalAction, ExpressionAutocompletion } from './ExpressionAutocompletion';
import {
  type ExpressionValidation,
  getCompletionDescriptions,
  getExpressionPlace,
  validateExpression,
} from './internal/analyzeExpression';
import { handleAutocompletionsKeyDown, noAutocompletions } from './internal/autocompletionsState';
import { BackgroundHighlighting } from './internal/BackgroundHighlighting';
import { ExpressionAutocompletionsPopup } from './internal/ExpressionAutocompletionsPopup';
import { getAutocompletionsFromDescriptions } from './internal/getAutocompletions';
import {
  insertAutocompletionInExpression,
  insertExpression,
  type TextSelection,
} from './internal/insertInExpression';

// The picker shows parameter fields, which show this field: a static import would be a cycle.
const ExpressionPicker = loadLater(
  async () => (await import('./internal/ExpressionPicker')).ExpressionPicker,
);

export interface ExpressionFieldProps extends ParameterFieldProps {
  /** What the expression must produce: "number", "string", or a variable type. */
  expressionType: string;
  id?: string;
  extraHelperMarkdownText?: string;
  /** Listed before the computed completions. */
  onGetAdditionalAutocompletions?: (text: string) => ExpressionAutocompletion[];
  onGetAdditionalActions?: (text: string) => AdditionalAction[];
  /** Shown before the validation errors. */
  onExtractAdditionalErrors?: (text: string) => string | null;
  shouldHideExpressionListButton?: boolean;
  /** Shown after the expression list button. */
  renderExtraButton?: () => ReactNode;
}

/** Errors wait for a pause, so that they don't flash while a name is half typed. Completions don't wait. */
const validationDelay = 250;

const inputStyle = { fontFamily: '"Lucida Console", Monaco, monospace', lineHeight: 1.4 };
const listButtonLabels: Partial<Record<string, string>> = { string: '"ABC"', number: '123' };
const noProblems: ExpressionValidation = { highlights: [], errorText: '', isOnlyWarning: false };

function validate(
  text: string,
  props: ExpressionFieldProps,
  showDeprecations: boolean,
): ExpressionValidation {
  // An empty layer is the base layer.
  const mayBeEmpty = props.parameterMetadata?.isOptional() || props.parameterMetadata?.getType() === 'layer';
  if (text === '' && mayBeEmpty) return noProblems;
  const validation = validateExpression(text, getExpressionPlace(props, props.expressionType), {
    showDeprecations,
  });
  const errors = [props.onExtractAdditionalErrors?.(text), validation.errorText];
  return { ...validation, errorText: errors.filter(Boolean).join(' - ') };
}

function complete(text: string, caret: number, props: ExpressionFieldProps) {
  if (text.endsWith(' ') && !text.endsWith(', ')) return noAutocompletions;
  const place = getExpressionPlace(props, props.expressionType);
  // Variables are listed even before the first character. All objects and expressions would only be in the way.
  const position = isVariableField(props) ? Math.max(caret, 1) : caret;
  const descriptions = position > 0 ? getCompletionDescriptions(text, position, place) : [];
  return {
    ...noAutocompletions,
    autocompletions: [
      ...(props.onGetAdditionalAutocompletions?.(text) ?? []),
      ...getAutocompletionsFromDescriptions(place.accessor, descriptions),
    ],
    additionalActions: props.onGetAdditionalActions?.(text) ?? [],
  };
}

const isVariableField = ({ expressionType }: ExpressionFieldProps) =>
  vn.ValueTypeMetadata.isTypeExpression('variable', expressionType);

function getPlaceholder({ parameterMetadata, expressionType }: ExpressionFieldProps): string | undefined {
  const defaultValue = parameterMetadata?.isOptional() && parameterMetadata.getDefaultValue();
  return defaultValue || (expressionType === 'string' ? '""' : undefined);
}

/** The text field for expressions, with validation, completion, and a list of all expressions to pick from. */
export function ExpressionField(props: ExpressionFieldProps) {
  const { value, isInline, parameterMetadata, expressionType, projectScopedContainersAccessor } = props;
  const showDeprecations = usePreference(instructionPreferences.showDeprecatedInstructionWarning) !== 'no';
  const textField = useRef<TextFieldHandle>(null);
  const container = useRef<HTMLDivElement>(null);
  const focusReturn = useFocusReturn();
  const [input, setInput] = useState<FieldElement | null>(null);
  useLayoutEffect(() => setInput(textField.current?.getInputNode() ?? null), []);
  useImperativeHandle(props.ref, () => ({
    focus: (options = { caretPosition: 'end' }) => textField.current?.focus(options),
  }));

  /** Null while the field shows `value`. */
  const [typedText, setTypedText] = useState<string | null>(null);
  const [textAtLastPause, setTextAtLastPause] = useState<string | null>(null);
  const [completions, setCompletions] = useState(noAutocompletions);
  const [isPickerOpen, setIsPickerOpen] = useState(false);
  const [wasLeft, setWasLeft] = useState(false);
  const text = typedText ?? value;
  const validatedText = textAtLastPause ?? value;
  const validation = useMemo(
    () => validate(validatedText, props, showDeprecations),
    [validatedText, props, showDeprecations],
  );
  const validateAfterPause = useDebouncedCallback(() => setTextAtLastPause(typedText), validationDelay);

  const commit = (newText = typedText) => {
    setTypedText(null);
    setTextAtLastPause(null);
    if (newText !== null && newText !== value) props.onChange(newText);
  };
  const showCompletions = ({ value, selectionStart }: FieldElement) =>
    setCompletions(complete(value, selectionStart ?? 0, props));

  const replaceText = (selection: TextSelection) => {
    flushSync(() => {
      setIsPickerOpen(false);
      commit(selection.text);
    });
    focusField(input);
    input?.setSelectionRange(selection.start, selection.end);
    const needsMore = /(\.|::|, |\()$/.test(selection.text.slice(0, selection.end));
    setCompletions(needsMore ? complete(selection.text, selection.end, props) : noAutocompletions);
  };
  const insertCompletion = (completion: ExpressionAutocompletion) => {
    const selection = insertAutocompletionInExpression(text, completion);
    if (selection.text === text) return false;
    replaceText(selection);
    return true;
  };

  const onKeyDown = (event: KeyboardEvent<FieldElement>) => {
    if (isOfInputMethod(event)) return;
    const effects = { setState: setCompletions, insert: insertCompletion };
    if (handleAutocompletionsKeyDown(completions, event, effects)) {
      event.preventDefault();
      event.stopPropagation();
      if (isCancelKey(event)) commit();
    } else if (isValidateKey(event) || isSubmitKey(event) || isCancelKey(event)) {
      // Only Shift+Enter starts a new line. The key goes on to the dialog or popover, which needs the text first.
      if (!isCancelKey(event)) event.preventDefault();
      setCompletions(noAutocompletions);
      setWasLeft(true);
      flushSync(commit);
    }
  };

  const { errorText, isOnlyWarning, highlights } = validation;
  // What is still to be typed is no mistake yet.
  const isAwaited = text === '' && !wasLeft;
  // What has been is no longer missing: that must not move what is below the field while the user clicks there.
  const isOutdated = text !== '' && validatedText === '';
  // The line for errors is always there: a form that grew and shrank while one types would jump.
  const helperText =
    getParameterHelperMarkdownText(parameterMetadata, props.extraHelperMarkdownText) ??
    (isInline ? null : '\u00a0');
  const label = parameterMetadata?.getDescription() ?? (isInline ? undefined : '-');
  const margin = isInline ? 'none' : 'dense';
  const renderTextField = () => (
    <div ref={container} style={{ position: 'relative', flex: 1, minWidth: 200 }}>
      <TextField
        ref={textField}
        id={props.id}
        multiline
        fullWidth
        margin={margin}
        value={text}
        inputStyle={inputStyle}
        floatingLabelText={label}
        floatingLabelFixed
        hintText={getPlaceholder(props)}
        helperMarkdownText={(isAwaited && errorText) || helperText}
        errorText={
          isAwaited || isOutdated ? undefined : isOnlyWarning ? (
            <span style={{ color: 'var(--theme-message-warning-color)' }}>{errorText}</span>
          ) : (
            errorText
          )
        }
        onChange={(event, newText) => {
          setTypedText(newText);
          validateAfterPause();
          showCompletions(event.target);
        }}
        onFocus={({ currentTarget }) => {
          if (!focusReturn.enter() && (text === '' || isVariableField(props))) showCompletions(currentTarget);
        }}
        onClick={({ currentTarget }) => showCompletions(currentTarget)}
        onKeyDown={onKeyDown}
        onKeyUp={({ key, currentTarget }) => {
          if (['ArrowLeft', 'ArrowRight', 'Home', 'End'].includes(key)) showCompletions(currentTarget);
        }}
        onBlur={(event) => {
          focusReturn.leave(event);
          setWasLeft(true);
          commit();
          setCompletions(noAutocompletions);
        }}
      />
      {input && highlights.length > 0 && validatedText === text && (
        <BackgroundHighlighting text={text} highlights={highlights} input={input} />
      )}
      {input && completions.autocompletions.length + completions.additionalActions.length > 0 && (
        <ExpressionAutocompletionsPopup
          project={projectScopedContainersAccessor.getScope().project}
          state={completions}
          anchorEl={input}
          onChoose={(completion) => insertCompletion(completion) || setCompletions(noAutocompletions)}
          onShowEverything={() => setCompletions({ ...completions, renderEverything: true })}
        />
      )}
      {isPickerOpen && input && container.current && (
        <NestedDialogs>
          <ExpressionPicker
            anchorEl={container.current}
            expressionType={expressionType}
            accessor={projectScopedContainersAccessor}
            onCancel={() => setIsPickerOpen(false)}
            onDone={(expression, values) => {
              const selection = { text, start: input.selectionStart ?? 0, end: input.selectionEnd ?? 0 };
              replaceText(
                insertExpression(selection, expression, values, getExpressionPlace(props, expressionType)),
              );
            }}
          />
        </NestedDialogs>
      )}
    </div>
  );

  const hasListButton = !isInline && !props.shouldHideExpressionListButton;
  return (
    <TextFieldWithButtonRow
      margin={margin}
      noFloatingLabelText={!label}
      renderTextField={renderTextField}
      renderButton={(style) =>
        (hasListButton || props.renderExtraButton) && (
          <div style={{ display: 'flex', alignItems: 'center', gap: 8, ...style }}>
            {hasListButton && (
              <RaisedButton
                id={`open-${expressionType}-expression-popover-button`}
                primary
                icon={<ExpressionIcon />}
                label={listButtonLabels[expressionType]}
                title={t('Choose an expression')}
                onClick={() => setIsPickerOpen(true)}
              />
            )}
            {props.renderExtraButton?.()}
          </div>
        )
      }
    />
  );
}
