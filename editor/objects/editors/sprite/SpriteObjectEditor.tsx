import type { SpriteObject } from '@core/library';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAutoScrollWhileDragging } from '@ui/dragAndDrop/useDragAutoScroll';
import { Checkbox } from '@ui/fields/Checkbox';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { AddIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { TutorialHints } from '@ui/status/TutorialHints';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ObjectEditorProps } from '../ObjectEditorProps';
import { addAnimation, getAllFrames } from './internal/frames';
import { SpriteAnimationsPanel } from './internal/SpriteAnimationsPanel';
import { SpriteMaskEditor } from './internal/shapes/SpriteMaskEditor';
import { SpritePointsEditor } from './internal/shapes/SpritePointsEditor';
import { type SpriteEditing, useSpriteEditing } from './internal/useSpriteEditing';

export function SpriteObjectEditor(props: ObjectEditorProps<SpriteObject>) {
  const { objectConfiguration: sprite, isChildObject } = props;
  const editing = useSpriteEditing(props, sprite.getAnimations());
  const [dialog, setDialog] = useState<'masks' | 'points' | 'advancedOptions' | null>(null);
  const closeDialog = () => setDialog(null);
  const scrollArea = useRef<HTMLDivElement>(null);
  useAutoScrollWhileDragging(() => scrollArea.current);
  const hasNoFrame = getAllFrames(editing.list).length === 0;

  const appendAnimation = () => {
    flushSync(() => editing.change(() => addAnimation(editing.list)));
    scrollArea.current?.scrollTo({ top: scrollArea.current.scrollHeight });
  };

  return (
    <>
      <div ref={scrollArea} style={{ flex: '1 1 auto', minHeight: 0, overflow: 'hidden auto' }}>
        {props.renderObjectNameField?.()}
        <TutorialHints tutorialIds={['intermediate-changing-animations']} />
        <SpriteAnimationsPanel editing={editing} />
      </div>
      <RowStack justifyContent="space-between">
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
          <FlatButton
            label={t('Edit collision masks')}
            disabled={hasNoFrame}
            onClick={() => setDialog('masks')}
          />
          <FlatButton label={t('Edit points')} disabled={hasNoFrame} onClick={() => setDialog('points')} />
          {!isChildObject && (
            <FlatButton
              label={t('Advanced options')}
              disabled={hasNoFrame}
              onClick={() => setDialog('advancedOptions')}
            />
          )}
        </div>
        {!isChildObject && (
          <RaisedButton primary icon={<AddIcon />} label={t('Add an animation')} onClick={appendAnimation} />
        )}
      </RowStack>
      {dialog === 'advancedOptions' && (
        <AdvancedOptionsDialog sprite={sprite} change={editing.change} onClose={closeDialog} />
      )}
      {dialog === 'masks' && <SpriteMaskEditor editing={editing} onClose={closeDialog} />}
      {dialog === 'points' && <SpritePointsEditor editing={editing} onClose={closeDialog} />}
      {editing.externalEditorDialog}
    </>
  );
}

interface AdvancedOptionsDialogProps {
  sprite: SpriteObject;
  change: SpriteEditing['change'];
  onClose(): void;
}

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
      <SemiControlledTextField
        type="number"
        fullWidth
        floatingLabelText={t('Scaling factor to apply to the default dimensions')}
        value={String(sprite.getPreScale())}
        onChange={(text) => change(() => sprite.setPreScale(Number.parseFloat(text) || 0))}
      />
    </ColumnStack>
  </Dialog>
);
