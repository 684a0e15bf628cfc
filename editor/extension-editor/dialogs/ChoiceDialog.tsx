/*
 * Builds list dialogs in which clicking an entry is the answer, so the only button among the
 * actions is Cancel. ChoiceDialog supplies the frame and DescribedChoice one entry with an icon
 * and a description. Neither closes anything itself: whoever renders the dialog must stop
 * rendering it from onCancel or onChoose.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ListIcon } from '@ui/lists/ListIcon';
import { ListItem } from '@ui/lists/ListItem';
import type { ReactNode } from 'react';

interface ChoiceDialogProps {
  title: string;
  helpPagePath?: string;
  /**
   * Runs for the Cancel button and for any other close request that the Dialog reports.
   */
  onCancel(): void;
  children: ReactNode;
}

/** A dialog that is answered with a click on an entry of its list. */
export const ChoiceDialog = ({ title, helpPagePath, onCancel, children }: ChoiceDialogProps) => (
  <Dialog
    open
    title={title}
    maxWidth="sm"
    onRequestClose={onCancel}
    actions={[<FlatButton key="cancel" label={t('Cancel')} keyboardFocused onClick={onCancel} />]}
    secondaryActions={[<HelpButton key="help" helpPagePath={helpPagePath} />]}
  >
    {children}
  </Dialog>
);

interface DescribedChoiceProps {
  iconSrc: string;
  name: string;
  description: string;
  /**
   * Passed on to the list item, and also dims the whole entry to an opacity of 0.6.
   */
  disabled?: boolean;
  onChoose(): void;
}

export const DescribedChoice = ({ iconSrc, name, description, disabled, onChoose }: DescribedChoiceProps) => (
  <ListItem
    leftIcon={<ListIcon src={iconSrc} iconSize={32} padding={4} useExactIconSize />}
    primaryText={name}
    secondaryText={description}
    secondaryTextLines={2}
    disabled={disabled}
    style={{ opacity: disabled ? 0.6 : 1 }}
    onClick={onChoose}
  />
);
