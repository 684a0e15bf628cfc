import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import {
  AlertDialogContext,
  type QuestionKind,
  type QuestionRequest,
  type Questions,
} from './AlertDialogContext';
import { AlertDialog, ConfirmDialog, DeleteConfirmDialog, YesNoCancelDialog } from './alertDialogs';
import { openQuestions } from './openQuestions';

/** The last question of one kind, and its dialog's state. Closed dialogs keep their texts while they fade. */
function useQuestion<Kind extends QuestionKind>(cautiousAnswer: Questions[Kind]['answer']) {
  const [request, setRequest] = useState<QuestionRequest<Kind> | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  const pending = useRef<((answer: Questions[Kind]['answer']) => void) | null>(null);

  const settle = (answer: Questions[Kind]['answer']) => {
    const callback = pending.current;
    pending.current = null;
    callback?.(answer);
  };
  // A pop-out window can close with its question unanswered.
  const giveUp = useStableCallback(() => settle(cautiousAnswer));
  useEffect(() => giveUp, []);

  const ask = useStableCallback((newRequest: QuestionRequest<Kind>) => {
    // There is no user to answer when running from the command line.
    if (EditorWindow.isRunningCommandFromCli()) return newRequest.callback(cautiousAnswer);
    // The previous dialog is replaced, and its caller must not wait forever.
    settle(cautiousAnswer);
    pending.current = newRequest.callback;
    setRequest(newRequest);
    setIsOpen(true);
  });
  const answer = (given: Questions[Kind]['answer']) => {
    setIsOpen(false);
    settle(given);
  };
  return {
    ask,
    close: () => answer(cautiousAnswer),
    dialogProps: request && { options: request, open: isOpen, onAnswer: answer },
  };
}

/** Shows the questions of `useAlertDialogs`: mounted once, above every screen. */
export function AlertDialogProvider({ children }: { children: ReactNode }) {
  const alert = useQuestion<'alert'>(undefined);
  const confirm = useQuestion<'confirm'>(false);
  const confirmDelete = useQuestion<'confirmDelete'>(false);
  const yesNoCancel = useQuestion<'yesNoCancel'>(2);

  // Messages stay: nobody has read them yet.
  const close = useStableCallback(() => {
    for (const question of [confirm, confirmDelete, yesNoCancel]) question.close();
  });
  useEffect(() => {
    openQuestions.add(close);
    return () => void openQuestions.delete(close);
  }, [close]);

  const openers = useMemo(
    () => ({
      showAlertDialog: alert.ask,
      showConfirmDialog: confirm.ask,
      showConfirmDeleteDialog: confirmDelete.ask,
      showYesNoCancelDialog: yesNoCancel.ask,
    }),
    [alert.ask, confirm.ask, confirmDelete.ask, yesNoCancel.ask],
  );

  return (
    <AlertDialogContext value={openers}>
      {children}
      {alert.dialogProps && <AlertDialog {...alert.dialogProps} />}
      {confirm.dialogProps && <ConfirmDialog {...confirm.dialogProps} />}
      {confirmDelete.dialogProps && <DeleteConfirmDialog {...confirmDelete.dialogProps} />}
      {yesNoCancel.dialogProps && <YesNoCancelDialog {...yesNoCancel.dialogProps} />}
    </AlertDialogContext>
  );
}
