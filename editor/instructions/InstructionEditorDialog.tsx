/*
 * Edits one instruction in up to three steps: an object or a free instruction, then an action or
 * condition of that object, then the parameters. useInstructionEditorState holds what is chosen,
 * while the dialog holds the current step, and getColumns decides from the step and the window
 * size which steps are visible together. The instruction is changed in place during the editing,
 * so onSubmit and onCancel carry no data and the host has to keep or discard the result. Changes
 * are noted in hasChanged, which decides whether closing asks first.
 */
import { useCancelableFiles } from '@editor/project/edits/cancelableFiles';
import { useCancelQuestion } from '@editor/project/edits/useCancelableEditor';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { isRelativeHelpPath } from '@foundation/helpLinks';
import { t } from '@foundation/i18n';
import { getActiveWindow } from '@foundation/window/activeWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useAutofocusAllowed } from '@ui/window/useScreenType';
import { useWindowSize, type WindowSize } from '@ui/window/useWindowSize';
import { RealWindowSizeProvider } from '@ui/window/WindowSizeProviders';
import { type ReactNode, useContext, useRef, useState } from 'react';
import type { InstructionEditorProps } from './InstructionEditorProps';
import { AddBehaviorButton } from './internal/AddBehaviorButton';
import { InstructionOrObjectSelector } from './internal/InstructionOrObjectSelector';
import { InstructionParametersEditor } from './internal/InstructionParametersEditor';
import { ObjectInstructionSelector } from './internal/ObjectInstructionSelector';
import { type InstructionEditorStep, useInstructionEditorState } from './internal/useInstructionEditorState';
import type { ExtensionEditorCallbacks } from './parameters/ParameterFieldProps';

export interface InstructionEditorDialogProps extends InstructionEditorProps, ExtensionEditorCallbacks {
  /** Shows the events of the function behind an instruction. The host closes the dialog first. */
  openInstructionOrExpression: (type: string) => void;
}

/** Each step has its column. Wide windows show all of them, narrower ones only those around the current step. */
function getColumns(
  step: InstructionEditorStep,
  hasObject: boolean,
  windowSize: WindowSize,
): InstructionEditorStep[] {
  // On a medium window, the first step stands alone and the later ones share the space. At the
  // parameters of an instruction with an object, it shows the object's instructions and the
  // parameters. Without an object, it shows the parameters only.
  if (windowSize === 'small' || (windowSize === 'medium' && step === 'object-or-free-instructions'))
    return [step];
  const later: InstructionEditorStep[] = hasObject ? ['object-instructions', 'parameters'] : ['parameters'];
  return windowSize === 'medium' ? later : ['object-or-free-instructions', ...later];
}

/** Chooses a condition or an action, and edits its parameters. */
export const InstructionEditorDialog = (props: InstructionEditorDialogProps) => (
  <ErrorBoundary
    componentTitle={t('Instruction editor')}
    scope="scene-events-instruction-editor"
    onClose={props.onCancel}
    showOnTop
  >
    {/* The dialog covers the whole window, however narrow the pane that opened it. */}
    <RealWindowSizeProvider>
      <InstructionEditor {...props} />
    </RealWindowSizeProvider>
  </ErrorBoundary>
);

/**
 * Separate from the exported component because useWindowSize has to be called below
 * RealWindowSizeProvider, and because the error boundary catches only what its children throw.
 */
function InstructionEditor(props: InstructionEditorDialogProps) {
  const { instruction, isCondition, onCancel } = props;
  const state = useInstructionEditorState(props);
  const { windowSize } = useWindowSize();
  const { separator } = useContext(UiThemeContext).dialog;
  const isAutofocusAllowed = useAutofocusAllowed();
  const [step, setStep] = useState<InstructionEditorStep>(
    props.isNewInstruction ? 'object-or-free-instructions' : 'parameters',
  );
  // Grows with each choice and serves as the focus token of the parameters. Choosing another
  // instruction while the parameters are already the current step changes no step, but it still
  // gives a new token.
  const [choicesCount, setChoicesCount] = useState(0);
  // A ref instead of state: close reads it right after the blur, before a new render could deliver
  // a changed state.
  const hasChanged = useRef(false);
  // A change to files counts like a change to a parameter, so that closing asks about it too.
  const files = useCancelableFiles(() => {
    hasChanged.current = true;
  });
  const submit = () => {
    // Comes before onSubmit, in which the host may already remove the dialog.
    files.keep();
    props.onSubmit();
  };
  // Escape asks after any change. The Cancel button is a deliberate click, so it goes through the
  // same question only when files have been overwritten, and otherwise cancels at once.
  const confirmCancel = useCancelQuestion();
  /** For Escape and other ways to close the dialog that may be an accident. */
  const close = async () => {
    // The field that has the focus commits its text when it loses it.
    const { activeElement } = getActiveWindow().document;
    // Element has no blur in its type, and not every element has to offer it, hence the test. A
    // commit during the blur sets hasChanged in time for the next line.
    if (activeElement && 'blur' in activeElement) (activeElement as HTMLElement).blur();
    if (!hasChanged.current || (await confirmCancel())) onCancel();
  };
  const type = instruction.getType();
  const hasObject = state.chosenObjectName !== null;
  // When the first step shows beside others, the grid reserves three tracks. Without an object
  // there are only two columns, and the last one spans tracks 2 and 3, so nothing moves when the
  // object's instructions appear.
  const columns = getColumns(step, hasObject, windowSize);

  // Wraps a choosing function so that the choice is applied first and the parameters become the
  // current step. Unlike in the menu, choosing doesn't submit.
  const thenShowParameters = (choose: (type: string) => void) => (chosenType: string) => {
    choose(chosenType);
    setStep('parameters');
    setChoicesCount(choicesCount + 1);
  };
  // Functions instead of elements, so only the columns that are shown get built.
  const columnsRenderer: Record<InstructionEditorStep, () => ReactNode> = {
    'object-or-free-instructions': () => (
      <InstructionOrObjectSelector
        editor={props}
        state={state}
        focusOnMount={step === 'object-or-free-instructions'}
        onChooseInstruction={thenShowParameters(state.chooseInstruction)}
        onChooseObject={(objectName) => {
          state.chooseObject(objectName);
          setStep('object-instructions');
        }}
      />
    ),
    'object-instructions': () => (
      <ObjectInstructionSelector
        editor={props}
        state={state}
        focusOnMount={step === 'object-instructions'}
        onChoose={thenShowParameters(state.chooseObjectInstruction)}
        footer={
          <AddBehaviorButton
            editor={props}
            objectName={state.chosenObjectName ?? ''}
            onBehaviorAdded={state.reEnumerateInstructions}
          />
        }
      />
    ),
    // An empty type means that nothing is chosen yet, or that the chosen object couldn't keep the
    // former instruction.
    parameters: () =>
      type ? (
        <InstructionParametersEditor
          {...props}
          objectName={state.chosenObjectName}
          hasChanged={hasChanged}
          focusToken={isAutofocusAllowed && step === 'parameters' ? choicesCount : null}
        />
      ) : (
        <CenteredEmptyMessage>
          {isCondition
            ? t('Choose a condition to see its parameters.')
            : t('Choose an action to see its parameters.')}
        </CenteredEmptyMessage>
      ),
  };

  // Back is offered only while the first column is hidden. On a small window, it goes one step at
  // a time. On a medium one, the parameters and the object's instructions are visible together, so
  // it leads from both to the first step.
  const goBack = () =>
    setStep(
      step === 'parameters' && hasObject && windowSize === 'small'
        ? 'object-instructions'
        : 'object-or-free-instructions',
    );
  // Runs while the type is still empty too, so the lookup has to return metadata for that as well.
  const helpPath = getInstructionMetadata(type, isCondition).getHelpPath();
  // Any other help path, an empty one for instance, makes the button open the general page about
  // events.
  const hasOwnHelp = isRelativeHelpPath(helpPath);
  const ownHelpLabel = isCondition ? t('Help for this condition') : t('Help for this action');
  // The label needs room, and at the first step the user is looking for an instruction, so the
  // button then goes without it.
  const showsOwnHelpLabel = hasOwnHelp && windowSize !== 'small' && step !== 'object-or-free-instructions';

  return (
    <Dialog
      open
      id="instruction-editor-dialog"
      title={isCondition ? t('Condition') : t('Action')}
      maxWidth={false}
      fullHeight
      flexBody
      onRequestClose={close}
      onApply={type ? submit : undefined}
      actions={[
        <FlatButton
          key="cancel"
          label={t('Cancel')}
          onClick={() => (files.areOverwritten ? close() : onCancel())}
        />,
        <DialogPrimaryButton
          key="ok"
          id="ok-button"
          primary
          label={t('Ok')}
          disabled={!type}
          onClick={submit}
        />,
      ]}
      secondaryActions={[
        !columns.includes('object-or-free-instructions') && (
          <FlatButton key="back" label={t('Back')} onClick={goBack} />
        ),
        <HelpButton
          key="help"
          helpPagePath={hasOwnHelp ? helpPath : '/events'}
          label={showsOwnHelpLabel ? ownHelpLabel : undefined}
        />,
      ]}
    >
      <div
        style={{
          display: 'grid',
          flex: 1,
          minWidth: 0,
          gridTemplateRows: 'minmax(0, 1fr)',
          // The first column keeps its width when the second one appears.
          gridTemplateColumns: `repeat(${columns.length > 1 && columns[0] === 'object-or-free-instructions' ? 3 : columns.length}, minmax(0, 1fr))`,
        }}
      >
        {columns.map((column, index) => (
          <div
            key={column}
            style={{
              display: 'flex',
              flexDirection: 'column',
              ...(index > 0 && { paddingLeft: 12, borderLeft: `1px solid ${separator}` }),
              ...(index < columns.length - 1 ? { paddingRight: 12 } : { gridColumn: `${index + 1} / -1` }),
            }}
          >
            {columnsRenderer[column]()}
          </div>
        ))}
      </div>
    </Dialog>
  );
}
