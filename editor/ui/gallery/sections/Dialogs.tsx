/*
 * Lets dialogs, alert questions, notices and a snackbar be opened by hand. Plain dialogs are
 * driven by boolean state: a button sets it, and the callback that closes the dialog clears it.
 * The questions work through promises instead, so their buttons wait for the answer and then print
 * it. AlertDialogProvider wraps the whole section, which puts Questions below it in the tree.
 */
import { ExternalEditorOpenedDialog } from '@editor/resources/externalEditors/ExternalEditorOpenedDialog';
import { msg } from '@foundation/i18n';
import { type ReactNode, useState } from 'react';
import { FlatButton } from '../../buttons/FlatButton';
import { AlertDialogProvider } from '../../dialogs/AlertDialogProvider';
import { Dialog, DialogPrimaryButton, type DialogProps } from '../../dialogs/Dialog';
import { LoaderModal } from '../../dialogs/LoaderModal';
import { useAlertDialogs } from '../../dialogs/useAlertDialogs';
import { TextField } from '../../fields/TextField';
import { DismissableNoticeMessage } from '../../status/DismissableNoticeMessage';
import { MessageSnackbar } from '../../status/MessageSnackbar';
import { NoticeMessage } from '../../status/NoticeMessage';
import { Example } from '../Example';

/**
 * Pairs a button with the dialog it opens. The label goes to the button, and the other props are
 * spread after the defaults, so a caller can replace the title or the actions. The type leaves out
 * "open", since a value passed for it would override the local state and the button would no
 * longer work.
 */
function DialogExample({ label, ...dialogProps }: { label: string } & Omit<DialogProps, 'open' | 'label'>) {
  // Held per example, so opening one dialog leaves the others closed.
  const [isOpen, setIsOpen] = useState(false);
  // Cancel, Help, Apply and a request to close all end here; nothing typed in the dialog is kept.
  const close = () => setIsOpen(false);
  return (
    <>
      <FlatButton label={label} onClick={() => setIsOpen(true)} />
      <Dialog
        open={isOpen}
        onRequestClose={close}
        onApply={close}
        title="New scene"
        secondaryActions={[<FlatButton key="help" label="Help" onClick={close} />]}
        actions={[
          <FlatButton key="cancel" label="Cancel" onClick={close} />,
          <DialogPrimaryButton key="apply" label="Apply" primary onClick={close} />,
        ]}
        {...dialogProps}
      >
        <TextField floatingLabelText="Name" fullWidth defaultValue="Level 2" autoFocus="desktop" />
      </Dialog>
    </>
  );
}

/**
 * A component of its own because Dialogs renders the provider: a hook called in Dialogs itself
 * would run above that provider, not inside it.
 */
function Questions() {
  const { showAlert, showConfirmation, showDeleteConfirmation, showYesNoCancel } = useAlertDialogs();
  const title = msg('Delete this scene?');
  const message = msg('**Level 2** is used by *three* events.');
  // Maps a button label to the question it asks. The calls are wrapped in functions so that
  // nothing opens during render, and Promise<unknown> lets questions with different kinds of
  // answers share one type.
  const questions: Record<string, () => Promise<unknown>> = {
    Alert: () => showAlert({ title, message }),
    Confirmation: () => showConfirmation({ title, message }),
    Warning: () => showConfirmation({ title, message, level: 'warning' }),
    Deletion: () =>
      showDeleteConfirmation({ title, message, confirmText: 'Level 2', fieldMessage: msg('Type the name') }),
    'Yes, no or cancel': () => showYesNoCancel({ title, message }),
  };
  // Answers pass through String before they are stored, because React draws nothing for true,
  // false, null or undefined. A false answer thus appears as the word "false". If a question's
  // promise rejects, the previous answer stays.
  const [answer, setAnswer] = useState<ReactNode>('');
  return (
    <>
      {Object.entries(questions).map(([label, ask]) => (
        <FlatButton key={label} label={label} onClick={async () => setAnswer(String(await ask()))} />
      ))}
      <output>{answer}</output>
    </>
  );
}

export function Dialogs() {
  const [isSnackbarVisible, setIsSnackbarVisible] = useState(false);
  const [isLoading, setIsLoading] = useState(false);
  // The external editor dialog is mounted while this is true and removed on close, so it starts
  // afresh each time.
  const [isEditorOpen, setIsEditorOpen] = useState(false);
  return (
    <AlertDialogProvider>
      <Example title="Dialog">
        <DialogExample label="Dialog" maxWidth="sm" subtitle="A scene holds a level, a menu or a screen." />
        <DialogExample label="Danger" dangerLevel="danger" maxWidth="sm" />
        <DialogExample label="Full screen" fullscreen="always-even-on-desktop" />
        <FlatButton
          label="LoaderModal"
          onClick={() => {
            setIsLoading(true);
            // No real work is awaited here: the timer clears the flag after 2000 ms, that is two
            // seconds.
            setTimeout(() => setIsLoading(false), 2000);
          }}
        />
        <LoaderModal showImmediately={isLoading} message={msg('Loading your game...')} />
        <FlatButton label="External editor" onClick={() => setIsEditorOpen(true)} />
        {isEditorOpen && <ExternalEditorOpenedDialog onClose={() => setIsEditorOpen(false)} />}
      </Example>
      <Example title="useAlertDialogs">
        <Questions />
      </Example>
      <Example title="NoticeMessage">
        <div style={{ display: 'grid', gap: 8, flex: 1 }}>
          {(['info', 'warning', 'error', 'valid'] as const).map((kind) => (
            <NoticeMessage key={kind} kind={kind} renderRightButton={() => <FlatButton label="Mend" />}>
              This is the kind "{kind}".
            </NoticeMessage>
          ))}
          <NoticeMessage kind="info" onHide={() => {}} hideButtonSize="small" background="light">
            With a small button to hide it.
          </NoticeMessage>
          <DismissableNoticeMessage identifier="gallery">
            A hint that can be hidden for good.
          </DismissableNoticeMessage>
        </div>
      </Example>
      <Example title="MessageSnackbar">
        <FlatButton label="Show" onClick={() => setIsSnackbarVisible(true)} />
        <MessageSnackbar
          visible={isSnackbarVisible}
          message="The scene was deleted."
          hide={() => setIsSnackbarVisible(false)}
          duration={0}
          closable
          actionLabel="Undo"
          onActionClick={() => setIsSnackbarVisible(false)}
        />
      </Example>
    </AlertDialogProvider>
  );
}
