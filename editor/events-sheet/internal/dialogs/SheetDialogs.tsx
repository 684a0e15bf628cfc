/*
 * Shows the one dialog that the sheet's state holds, if there is one. SheetDialogs reads that
 * state, and OpenDialog chooses the component by the dialog's kind. The components get their data
 * from the dialog object and call sheet.closeDialog to leave, while changes to the events go
 * through the sheet's operations or the dialogs they render. When no dialog is open, the sheet
 * gets a chance to take back the focus.
 */
import type { EventsFunction } from '@core/library';
import { InstructionEditorDialog } from '@editor/instructions/InstructionEditorDialog';
import { InstructionEditorMenu } from '@editor/instructions/InstructionEditorMenu';
import { refactorWithList } from '@editor/project/edits/edit';
import { GlobalAndSceneVariablesDialog } from '@editor/variables/dialogs/GlobalAndSceneVariablesDialog';
import { LocalVariablesDialog } from '@editor/variables/dialogs/LocalVariablesDialog';
import { useExtensions } from '@editor/workbench/useExtensions';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { Suspense, useContext, useEffect } from 'react';
import { EventsFunctionExtractorContext } from '../../EventsFunctionExtractorContext';
import { asLoopEvent } from '../model/eventContexts';
import type { SheetDialog } from '../model/SheetState';
import { useSheet, useSheetState } from '../model/useSheet';
import { hasInstructionsInClipboard, pasteInstructionsInInstructionsList } from '../operations/clipboard';
import { replaceEventsByFunctionCall } from '../operations/events';
import { getPositions } from '../operations/history';
import { submitInstruction } from '../operations/instructions';
import { EventsAnalysisDialog } from './EventsAnalysisDialog';
import { EventTextDialog } from './EventTextDialog';

/**
 * Picks one member of the union by its kind: DialogProps<'extraction'> has a dialog with
 * serializedEvents and outerEvents, which the other kinds needn't have.
 */
type DialogProps<Kind> = { dialog: Extract<SheetDialog, { kind: Kind }> };

/** Works on a copy, so that canceling leaves the event alone. */
function InstructionEditor({ dialog }: DialogProps<'instruction'>) {
  const sheet = useSheet();
  const navigation = useNavigation();
  // An existing instruction is cloned and a missing one is created empty. Whether
  // dialog.instruction is set also decides isNewInstruction below.
  const instruction = useLazyValue(() => dialog.instruction?.clone() ?? new vn.Instruction());
  // The copy belongs to this component and is deleted when it unmounts, so nothing may hold on to
  // this instance after the dialog has closed.
  useEffect(() => () => instruction.delete(), [instruction]);
  // The fields open dialogs that rename what the instruction uses.
  useEffect(
    () => refactorWithList(instruction, dialog.instrsList, dialog.instruction),
    [instruction, dialog.instrsList, dialog.instruction],
  );
  const shared = {
    instruction,
    isCondition: dialog.isCondition,
    isNewInstruction: !dialog.instruction,
    projectScopedContainersAccessor: sheet.getAccessor(dialog.event),
    onCancel: sheet.closeDialog,
    // Hands over the copy together with the dialog, which tells where it goes: the list, and the
    // instruction that it was cloned from, if any.
    onSubmit: () => submitInstruction(sheet, dialog, instruction),
  };
  // Pasting takes the place of editing: the dialog closes without submitting its copy, and the
  // clipboard's instructions go to the list that the dialog was opened for.
  const paste = () => {
    sheet.closeDialog();
    pasteInstructionsInInstructionsList(sheet, dialog);
  };
  return (
    <ErrorBoundary
      showOnTop
      componentTitle={t('Instruction editor')}
      scope="scene-events-instruction-editor"
      onClose={sheet.closeDialog}
    >
      {dialog.anchorEl ? (
        <InstructionEditorMenu
          {...shared}
          anchorEl={dialog.anchorEl}
          canPasteInstructions={hasInstructionsInClipboard(dialog.isCondition)}
          onPasteInstructions={paste}
        />
      ) : (
        <InstructionEditorDialog
          openInstructionOrExpression={(type) => {
            // The dialog has to be closed by hand, since opening another editor doesn't change
            // this sheet's dialog state.
            sheet.closeDialog();
            navigation.openInstructionOrExpression(type);
          }}
          {...shared}
          editEventsFunctionParameter={sheet.props.editEventsFunctionParameter}
          openEventsBasedEntityPropertyEditorDialog={sheet.props.openEventsBasedEntityPropertyEditorDialog}
        />
      )}
    </ErrorBoundary>
  );
}

function LocalVariables({ dialog }: DialogProps<'localVariables'>) {
  const sheet = useSheet();
  const { event, variableName, shouldCreate } = dialog;
  // Events other than loops have no counter, so loop can be missing, and each use of it below does
  // nothing in that case.
  const loop = asLoopEvent(event);
  // Holds the name from when the dialog opened. If Round is renamed to Lap in the list, this still
  // says Round, and restoreCounter can put it back on the loop.
  const counterName = useLazyValue(() => loop?.getLoopIndexVariableName() ?? '');
  // Apply carries a rename over to all of the event: until then, the loop keeps the name that its counter had.
  const restoreCounter = () => loop?.setLoopIndexVariableName(counterName);
  return (
    <LocalVariablesDialog
      project={sheet.project}
      projectScopedContainersAccessor={sheet.getAccessor(event)}
      variablesContainer={event.getVariables()}
      changeContext={getPositions(sheet, [event])}
      initiallySelectedVariable={{ variableName, shouldCreate, variableType: null }}
      loopIndexVariableName={counterName}
      onRenameLoopIndexVariable={restoreCounter}
      onRemoveLoopIndexVariable={() => loop?.setLoopIndexVariableName('')}
      onCancel={() => {
        // The name goes back before the dialog closes, which also covers a counter that was
        // removed: its callback has emptied the loop's name by then.
        restoreCounter();
        sheet.closeDialog();
      }}
      onApply={sheet.closeDialog}
    />
  );
}

function FunctionExtractor({ dialog }: DialogProps<'extraction'>) {
  const sheet = useSheet();
  const extensions = useExtensions();
  const EventsFunctionExtractorDialog = useContext(EventsFunctionExtractorContext);
  const { externalEvents, layout } = sheet.scope;
  // Without a layout the events belong to an extension, and this choice is then ignored. With one,
  // external events are told apart from the events of the scene itself.
  const sceneEditor = externalEvents ? 'external-events-editor' : 'scene-events-editor';
  const parentEditor = layout ? sceneEditor : 'extension-events-editor';
  // Reports the beginning as soon as the dialog is mounted, whether or not a function is created
  // in the end. Rendering again doesn't report it twice, as long as the editor stays the same.
  useEffect(
    () => usageAnalytics.reportUsage('events-extracted-as-function', { step: 'begin', parentEditor }),
    [parentEditor],
  );

  const onCreate = (extensionName: string, eventsFunction: EventsFunction) => {
    // A handler given to the sheet comes before the one of the workbench.
    const store = sheet.props.onCreateEventsFunction ?? extensions.onCreateEventsFunction;
    // The function is stored before the events are replaced, so that the call put in their place
    // refers to a function that has already been handed to its extension.
    store(extensionName, eventsFunction, parentEditor);
    sheet.closeDialog();
    replaceEventsByFunctionCall(sheet, dialog.events, extensionName, eventsFunction);
  };
  // The extractor comes from a context, and without a provider for it the extraction shows
  // nothing. The hooks above still run, as React needs them in the same order on each render.
  if (!EventsFunctionExtractorDialog) return null;
  return (
    <EventsFunctionExtractorDialog
      projectScopedContainersAccessor={sheet.props.projectScopedContainersAccessor}
      serializedEvents={dialog.serializedEvents}
      outerEvents={dialog.outerEvents}
      onCreate={onCreate}
      onClose={sheet.closeDialog}
    />
  );
}

function OpenDialog({ dialog }: { dialog: SheetDialog }) {
  const sheet = useSheet();
  // The switch narrows the union, so each component gets a dialog with the fields of its own kind.
  // The kinds listed are what makes the function return something in every case.
  switch (dialog.kind) {
    case 'instruction':
      return <InstructionEditor dialog={dialog} />;
    case 'localVariables':
      return <LocalVariables dialog={dialog} />;
    case 'sceneVariables':
      return (
        <GlobalAndSceneVariablesDialog
          projectScopedContainersAccessor={sheet.props.projectScopedContainersAccessor}
          onCancel={sheet.closeDialog}
          onApply={sheet.closeDialog}
        />
      );
    case 'eventText':
      return <EventTextDialog event={dialog.event} />;
    case 'analysis':
      return <EventsAnalysisDialog result={dialog.result} onClose={sheet.closeDialog} />;
    case 'extraction':
      return <FunctionExtractor dialog={dialog} />;
  }
}

export function SheetDialogs() {
  const sheet = useSheet();
  const dialog = useSheetState((state) => state.dialog);
  const wasInterrupted = useSheetState((state) => state.wasDialogInterrupted);
  // The message belongs to the sheet's state and not to the dialog, so it can outlast the dialog
  // that was closed. Hiding it resets the flag, so that a later interruption shows it again.
  const hideMessage = useStableCallback(() => sheet.store.update({ wasDialogInterrupted: false }));
  // What opened the dialog, and would get the focus back, may be gone.
  useEffect(() => {
    // Runs after the dialog is gone from the state, and also on the first render without one.
    if (!dialog) sheet.takeLostFocus();
  }, [sheet, dialog]);
  return (
    <>
      <Suspense>{dialog && <OpenDialog dialog={dialog} />}</Suspense>
      {wasInterrupted && (
        <MessageSnackbar
          visible
          duration={7000}
          hide={hideMessage}
          message={t('The dialog was closed, because what you were editing has been changed from elsewhere.')}
        />
      )}
    </>
  );
}
