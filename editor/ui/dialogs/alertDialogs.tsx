/** The dialogs behind `useAlertDialogs`. */

import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { useEffect, useRef, useState } from 'react';
import { FlatButton } from '../buttons/FlatButton';
import { TextField } from '../fields/TextField';
import { LargeSpacer } from '../layout/Spacer';
import { MarkdownText } from '../text/MarkdownText';
import { Text } from '../text/Text';
import { useAutofocusAllowed } from '../window/useScreenType';
import type { QuestionKind, Questions } from './AlertDialogContext';
import { Dialog, DialogPrimaryButton } from './Dialog';

interface QuestionDialogProps<Kind extends QuestionKind> {
  open: boolean;
  options: Questions[Kind]['options'];
  onAnswer: (answer: Questions[Kind]['answer']) => void;
}

const labelOf = (label: MessageDescriptor | undefined, usual: MessageDescriptor) => i18n._(label ?? usual);

const Message = ({ message }: { message: MessageDescriptor }) => (
  <Text displayAsBlockContainer>
    <MarkdownText translatableSource={message} isStandaloneText />
  </Text>
);

const common = { fullscreen: 'never-even-on-mobile' } as const;

export const AlertDialog = ({ open, options, onAnswer }: QuestionDialogProps<'alert'>) => (
  <Dialog
    {...common}
    open={open}
    title={i18n._(options.title)}
    maxWidth="xs"
    onRequestClose={() => onAnswer(undefined)}
    onApply={() => onAnswer(undefined)}
    actions={[
      <FlatButton
        key="dismiss"
        keyboardFocused
        label={labelOf(options.dismissButtonLabel, msg('OK'))}
        onClick={() => onAnswer(undefined)}
      />,
    ]}
  >
    <Message message={options.message} />
  </Dialog>
);

const dangerLevels = { info: undefined, warning: 'warning', error: 'danger' } as const;

export function ConfirmDialog({ open, options, onAnswer }: QuestionDialogProps<'confirm'>) {
  const { level = 'info', makeDismissButtonPrimary } = options;
  const dismiss = {
    label: labelOf(options.dismissButtonLabel, msg('Cancel')),
    keyboardFocused: true,
    onClick: () => onAnswer(false),
  };
  const confirm = {
    label: labelOf(options.confirmButtonLabel, msg('Confirm')),
    onClick: () => onAnswer(true),
  };
  return (
    <Dialog
      {...common}
      open={open}
      title={i18n._(options.title)}
      maxWidth={options.maxWidth ?? 'xs'}
      dangerLevel={dangerLevels[level]}
      onRequestClose={dismiss.onClick}
      onApply={confirm.onClick}
      actions={
        makeDismissButtonPrimary
          ? [
              <DialogPrimaryButton key="dismiss" primary {...dismiss} />,
              <FlatButton key="confirm" {...confirm} />,
            ]
          : [
              <FlatButton key="dismiss" {...dismiss} />,
              <DialogPrimaryButton key="confirm" primary {...confirm} />,
            ]
      }
    >
      <Message message={options.message} />
    </Dialog>
  );
}

export function DeleteConfirmDialog({ open, options, onAnswer }: QuestionDialogProps<'confirmDelete'>) {
  const { confirmText, fieldMessage, header } = options;
  const [typedText, setTypedText] = useState('');
  const isAutofocusAllowed = useAutofocusAllowed();
  const confirmButton = useRef<HTMLButtonElement>(null);
  const canConfirm = !confirmText || typedText === confirmText;

  useEffect(() => {
    // What was typed for one deletion must not confirm the next.
    if (open) setTypedText('');
  }, [open, options]);

  useEffect(() => {
    if (!open || confirmText || !isAutofocusAllowed) return;
    // The dialog takes the focus itself when it opens.
    const timer = setTimeout(() => confirmButton.current?.focus(), 50);
    return () => clearTimeout(timer);
  }, [open, confirmText, isAutofocusAllowed]);

  const confirm = () => {
    if (canConfirm) onAnswer(true);
  };
  const dismiss = () => onAnswer(false);

  return (
    <Dialog
      {...common}
      open={open}
      title={i18n._(options.title)}
      maxWidth="sm"
      dangerLevel="danger"
      flexColumnBody
      onRequestClose={dismiss}
      onApply={confirm}
      actions={[
        <FlatButton
          key="dismiss"
          label={labelOf(options.dismissButtonLabel, msg('Cancel'))}
          onClick={dismiss}
        />,
        <DialogPrimaryButton
          key="confirm"
          ref={confirmButton}
          primary
          color="danger"
          disabled={!canConfirm}
          label={labelOf(options.confirmButtonLabel, msg('Confirm'))}
          onClick={confirm}
        />,
      ]}
    >
      {header}
      <Text size="body" allowSelection displayAsBlockContainer>
        <MarkdownText translatableSource={options.message} allowParagraphs />
      </Text>
      {confirmText && fieldMessage && (
        <>
          <LargeSpacer />
          <TextField
            autoFocus="desktop"
            floatingLabelFixed
            floatingLabelText={i18n._(fieldMessage)}
            hintText={confirmText}
            value={typedText}
            onChange={(_event, text) => setTypedText(text)}
          />
        </>
      )}
    </Dialog>
  );
}

export const YesNoCancelDialog = ({ open, options, onAnswer }: QuestionDialogProps<'yesNoCancel'>) => (
  <Dialog
    {...common}
    open={open}
    title={i18n._(options.title)}
    maxWidth="xs"
    onRequestClose={() => onAnswer(2)}
    onApply={() => onAnswer(0)}
    actions={[
      <FlatButton key="no" label={labelOf(options.noButtonLabel, msg('No'))} onClick={() => onAnswer(1)} />,
      <DialogPrimaryButton
        key="yes"
        primary
        label={labelOf(options.yesButtonLabel, msg('Yes'))}
        onClick={() => onAnswer(0)}
      />,
    ]}
    secondaryActions={[
      // "No" often means that something is lost: a key that is pressed too early must not choose it.
      <FlatButton
        key="cancel"
        keyboardFocused
        label={labelOf(options.cancelButtonLabel, msg('Cancel'))}
        onClick={() => onAnswer(2)}
      />,
    ]}
  >
    <Message message={options.message} />
  </Dialog>
);
