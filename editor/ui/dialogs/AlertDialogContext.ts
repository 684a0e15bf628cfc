import type { MessageDescriptor } from '@foundation/i18n';
import { createContext, type ReactNode } from 'react';
import type { DialogWidth } from './Dialog';

export interface AlertOptions {
  title: MessageDescriptor;
  /** Markdown, as are the messages of the other questions. */
  message: MessageDescriptor;
  dismissButtonLabel?: MessageDescriptor;
}

export interface ConfirmOptions extends AlertOptions {
  confirmButtonLabel?: MessageDescriptor;
  level?: 'info' | 'warning' | 'error';
  maxWidth?: DialogWidth;
  makeDismissButtonPrimary?: boolean;
}

export interface DeleteConfirmOptions extends AlertOptions {
  header?: ReactNode;
  /** Must be typed, exactly, before the deletion can be confirmed. */
  confirmText?: string;
  /** The label of the field for it. */
  fieldMessage?: MessageDescriptor;
  confirmButtonLabel?: MessageDescriptor;
}

export interface YesNoCancelOptions {
  title: MessageDescriptor;
  message: MessageDescriptor;
  yesButtonLabel?: MessageDescriptor;
  noButtonLabel?: MessageDescriptor;
  cancelButtonLabel?: MessageDescriptor;
}

/** 0 for yes, 1 for no, 2 for cancel. */
export type YesNoCancelAnswer = 0 | 1 | 2;

/** The options and the answer type of each kind of question. */
export interface Questions {
  alert: { options: AlertOptions; answer: undefined };
  confirm: { options: ConfirmOptions; answer: boolean };
  confirmDelete: { options: DeleteConfirmOptions; answer: boolean };
  yesNoCancel: { options: YesNoCancelOptions; answer: YesNoCancelAnswer };
}

export type QuestionKind = keyof Questions;

/** The options of a question, and the callback for its answer. */
export type QuestionRequest<Kind extends QuestionKind> = Questions[Kind]['options'] & {
  callback: (answer: Questions[Kind]['answer']) => void;
};

type Opener<Kind extends QuestionKind> = (request: QuestionRequest<Kind>) => void;

interface AlertDialogs {
  showAlertDialog: Opener<'alert'>;
  showConfirmDialog: Opener<'confirm'>;
  showConfirmDeleteDialog: Opener<'confirmDelete'>;
  showYesNoCancelDialog: Opener<'yesNoCancel'>;
}

const doNothing = () => {};

export const AlertDialogContext = createContext<AlertDialogs>({
  showAlertDialog: doNothing,
  showConfirmDialog: doNothing,
  showConfirmDeleteDialog: doNothing,
  showYesNoCancelDialog: doNothing,
});
