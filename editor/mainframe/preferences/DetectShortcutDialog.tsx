/*
 * Records one key combination and hands it to `onSet` as a string. Key events are caught at the
 * window before the dialog's own elements see them, and each key press replaces the recorded
 * state, which decides what is displayed and whether the shortcut can be set. Setting or removing
 * a shortcut also closes the dialog; cancelling only closes it.
 */
import { t } from '@foundation/i18n';
import { getShortcutDisplayName, getShortcutMetadataFromEvent } from '@foundation/preferences/shortcuts';
import { getWindowOf } from '@foundation/window/activeWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { PortalContainerContext } from '@ui/window/PortalContainerContext';
import { useContext, useEffect, useState } from 'react';

interface DetectShortcutDialogProps {
  commandText: string;
  /** An empty shortcut removes it. */
  onSet(shortcut: string): void;
  onClose(): void;
}

export function DetectShortcutDialog({ commandText, onSet, onClose }: DetectShortcutDialogProps) {
  // Starts out as not valid, so nothing can be set before a key was pressed.
  const [{ shortcutString, isValid }, setPressed] = useState({ shortcutString: '', isValid: false });
  const container = useContext(PortalContainerContext);

  useEffect(() => {
    const listening = new AbortController();
    const onKey = (event: KeyboardEvent) => {
      // These can't be part of a shortcut: the dialog handles them.
      if (event.key === 'Escape' || event.key === 'Enter') return;
      // Tab and Shift+Tab keep moving the focus, so the buttons stay reachable by keyboard.
      // Ctrl+Tab is recorded.
      if (event.key === 'Tab' && !event.ctrlKey && !event.metaKey && !event.altKey) return;
      // Neither the browser nor the application's menu must act on the combination.
      event.preventDefault();
      event.stopPropagation();
      // Releasing a key is swallowed too, but mustn't change the state: the combination would be
      // lost as soon as the user lets go.
      if (event.type === 'keydown') setPressed(getShortcutMetadataFromEvent(event));
    };
    // The dialog may be shown in a popped-out window, whose key events don't reach the main one.
    // Hence the listeners go to the window of the container.
    for (const type of ['keydown', 'keyup'] as const)
      getWindowOf(container).addEventListener(type, onKey, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [container]);

  const set = (shortcut: string) => {
    onSet(shortcut);
    onClose();
  };
  const apply = () => {
    // The dialog's `onApply` ends up here as well, past the disabled button, so validity is
    // checked again.
    if (isValid) set(shortcutString);
  };
  return (
    <Dialog
      open
      title={t('Set shortcut')}
      maxWidth="xs"
      onRequestClose={onClose}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />,
        <DialogPrimaryButton
          key="set"
          primary
          label={t('Set shortcut')}
          disabled={!isValid}
          onClick={apply}
        />,
      ]}
      secondaryActions={[<FlatButton key="remove" label={t('Remove shortcut')} onClick={() => set('')} />]}
    >
      <Text>{commandText}</Text>
      <Surface variant="outlined" background="light" style={{ padding: 16 }}>
        <Text noMargin align="center" aria-live="polite">
          {getShortcutDisplayName(shortcutString) || t('Press a shortcut combination...')}
        </Text>
      </Surface>
    </Dialog>
  );
}
