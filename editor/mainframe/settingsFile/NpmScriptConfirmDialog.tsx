/*
 * Asks the user whether a project may run its npm scripts, and reports the answer through two
 * callbacks. Agreeing is possible only after the same question has been on screen for a while:
 * until then the button is disabled and the dialog has no `onApply`. Refusing works from the
 * start. The text depends on what wants to run the scripts, a lifecycle hook or toolbar buttons.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Checkbox } from '@ui/fields/Checkbox';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import type { NpmScriptsRun } from '../state/ProjectSettings';

interface NpmScriptConfirmDialogProps {
  run: NpmScriptsRun;
  /**
   * Receives the state of the checkbox at the time of agreeing.
   */
  onConfirm(dontShowAgain: boolean): void;
  /**
   * Called by the refusing button and by closing the dialog. It gets no argument, so a ticked
   * checkbox has no effect on a refusal.
   */
  onDismiss(): void;
}

/** In milliseconds. A running game can bring the question up just as the user clicks in its place. */
const timeToNotice = 1000;

export function NpmScriptConfirmDialog({ run, onConfirm, onDismiss }: NpmScriptConfirmDialogProps) {
  const [dontShowAgain, setDontShowAgain] = useState(false);
  // Holds the run and not just a boolean, so a new question is locked in the very render in which
  // it appears, before any effect could reset a flag.
  const [noticedRun, setNoticedRun] = useState<NpmScriptsRun | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setNoticedRun(run), timeToNotice);
    // Stops the timer of a question that was replaced or closed. If a second run arrives after 600
    // ms, the first timer is dropped and agreeing becomes possible at 1600 ms.
    return () => clearTimeout(timer);
  }, [run]);
  // Compares identity: a new object with the same scripts counts as a new question and starts the
  // wait again.
  const canConfirm = noticedRun === run;
  const { requests, hookName } = run;
  // The requests `build` and `test` are shown as "build, test".
  const scriptNames = requests.map(({ script }) => script).join(', ');
  const confirm = () => onConfirm(dontShowAgain);
  return (
    <Dialog
      open
      title={t('Allow this project to run npm scripts?')}
      dangerLevel="warning"
      maxWidth="sm"
      fullscreen="never-even-on-mobile"
      onRequestClose={onDismiss}
      onApply={canConfirm ? confirm : undefined}
      actions={[
        <FlatButton key="dismiss" keyboardFocused label={t("Don't allow")} onClick={onDismiss} />,
        <DialogPrimaryButton
          key="confirm"
          primary
          disabled={!canConfirm}
          label={t('I trust this project')}
          onClick={confirm}
        />,
      ]}
    >
      <Text>
        {hookName
          ? t(
              'This project has configured npm scripts ({scriptNames}) to run automatically when the "{hookName}" editor lifecycle hook fires.',
              { scriptNames, hookName },
            )
          : t(
              'This project contains toolbar buttons that want to run npm scripts on your computer ({scriptNames}).',
              { scriptNames },
            )}{' '}
        {t(
          'Only allow this if you created package.json yourself or got it from a source you trust. Malicious scripts could harm your computer or steal your data.',
        )}
      </Text>
      <Checkbox
        label={t("Don't show this warning again")}
        checked={dontShowAgain}
        onCheck={(_event, checked) => setDontShowAgain(checked)}
      />
    </Dialog>
  );
}
