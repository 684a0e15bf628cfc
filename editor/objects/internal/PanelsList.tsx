/*
 * Lays out panels in a scrolling area with a fixed row of buttons below, and passes each click on
 * to a callback without keeping any state. The zero minimum height lets the column become smaller
 * than its panels, so that they scroll instead of pushing the buttons out.
 */
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ResponsiveFlatButton } from '@ui/buttons/ResponsiveFlatButton';
import { AddIcon, CopyIcon, PasteIcon } from '@ui/icons/icons';
import { ScrollView } from '@ui/layout/ScrollView';
import type { ReactNode } from 'react';

interface PanelsListProps {
  children: ReactNode;
  copyAllLabel: string;
  addLabel: string;
  addButtonId: string;
  /**
   * Not enough by itself: the Paste button also needs the list to be unlocked.
   */
  canPaste: boolean;
  /**
   * Disables Paste and Add, which would change the list. Copying stays possible.
   */
  isListLocked?: boolean;
  onCopyAll(): void;
  onPaste(): void;
  onAdd(): void;
}

/** The scrolling panels of behaviors or effects, above the buttons that concern them all. */
export const PanelsList = (props: PanelsListProps) => (
  <div style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0, minHeight: 0, gap: 8 }}>
    <ScrollView>
      <div style={{ display: 'flex', flexDirection: 'column', gap: 8 }}>{props.children}</div>
    </ScrollView>
    <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
      <ResponsiveFlatButton leftIcon={<CopyIcon />} label={props.copyAllLabel} onClick={props.onCopyAll} />
      <ResponsiveFlatButton
        leftIcon={<PasteIcon />}
        label={t('Paste')}
        disabled={!props.canPaste || props.isListLocked}
        onClick={props.onPaste}
      />
      <span style={{ flex: 1 }} />
      <RaisedButton
        id={props.addButtonId}
        primary
        icon={<AddIcon />}
        label={props.addLabel}
        disabled={props.isListLocked}
        onClick={props.onAdd}
      />
    </div>
  </div>
);
