/*
 * Edits a sprite by handing its animations to the shared animation editor and adding a dialog of
 * advanced options. The dialog is opened by a button in that editor, but its state lives here. Its
 * fields write straight to the sprite, and the parent is told after each write.
 */
import type { SpriteObject } from '@core/library';
import { t } from '@foundation/i18n';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { Checkbox } from '@ui/fields/Checkbox';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { TutorialHints } from '@ui/status/TutorialHints';
import { useState } from 'react';
import type { ObjectEditorProps } from '../ObjectEditorProps';
import { NumberField } from '../valueFields';
import { AnimatedObjectEditor } from './AnimatedObjectEditor';

export function SpriteObjectEditor(props: ObjectEditorProps<SpriteObject>) {
  const { objectConfiguration: sprite } = props;
  const [areOptionsOpen, setAreOptionsOpen] = useState(false);
  // The order matters: the parent is told once the sprite holds the new value, so whatever it
  // reads in response is up to date.
  const change = (apply: () => void) => {
    apply();
    props.onObjectUpdated?.();
  };
  return (
    <>
      <AnimatedObjectEditor
        editor={props}
        animations={sprite.getAnimations()}
        onOpenAdvancedOptions={() => setAreOptionsOpen(true)}
      >
        {props.renderObjectNameField?.()}
        <TutorialHints tutorialIds={['intermediate-changing-animations']} />
      </AnimatedObjectEditor>
      {areOptionsOpen && (
        <AdvancedOptionsDialog sprite={sprite} change={change} onClose={() => setAreOptionsOpen(false)} />
      )}
    </>
  );
}

interface AdvancedOptionsDialogProps {
  sprite: SpriteObject;
  /**
   * Writes to the sprite must go through this, or the parent would not hear of them.
   */
  change(apply: () => void): void;
  onClose(): void;
}

/**
 * Closing, applying and dismissing all do the same, since each edit is already stored when it is
 * made and there is nothing left to confirm or undo. The checkbox is the inverse of what the
 * sprite stores: ticking it sets updateIfNotVisible to false.
 */
const AdvancedOptionsDialog = ({ sprite, change, onClose }: AdvancedOptionsDialogProps) => (
  <Dialog
    open
    title={t('Advanced options')}
    maxWidth="sm"
    actions={[<DialogPrimaryButton key="close" primary label={t('Close')} onClick={onClose} />]}
    onRequestClose={onClose}
    onApply={onClose}
  >
    <ColumnStack noMargin>
      <Checkbox
        label={t(
          "Don't play the animation when the object is far from the camera or hidden (recommended for performance)",
        )}
        checked={!sprite.getUpdateIfNotVisible()}
        onCheck={(_event, isChecked) => change(() => sprite.setUpdateIfNotVisible(!isChecked))}
      />
      <NumberField
        allowDecimals
        label={t('Scaling factor to apply to the default dimensions')}
        value={sprite.getPreScale()}
        onChange={(factor) => change(() => sprite.setPreScale(factor))}
      />
    </ColumnStack>
  </Dialog>
);
