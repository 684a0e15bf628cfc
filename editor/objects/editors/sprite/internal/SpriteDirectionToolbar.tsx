import type { Direction } from '@core/library';
import { i18n, t } from '@foundation/i18n';
import { TextButton } from '@ui/buttons/TextButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { InlineCheckbox } from '@ui/fields/InlineCheckbox';
import { BrushIcon, PlayIcon } from '@ui/icons/icons';
import { RowStack } from '@ui/layout/RowStack';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useState } from 'react';
import { AnimationPreview, TimeBetweenFramesField } from './AnimationPreview';
import type { SpriteEditing } from './useSpriteEditing';

interface SpriteDirectionToolbarProps {
  editing: SpriteEditing;
  direction: Direction;
  animationName: string;
}

export function SpriteDirectionToolbar({ editing, direction, animationName }: SpriteDirectionToolbarProps) {
  const { imageEditor, change } = editing;
  const { isMobile } = useWindowSize();
  const [isPreviewOpen, setIsPreviewOpen] = useState(false);
  const isEmpty = direction.sprites.length === 0;
  const shortLabel = isEmpty ? t('Create') : t('Edit');
  const closePreview = () => setIsPreviewOpen(false);
  const changeTime = (seconds: number) => change(() => direction.setTimeBetweenFrames(seconds));

  return (
    <RowStack noMargin alignItems="center" justifyContent="space-between">
      <RowStack noMargin alignItems="center">
        {imageEditor && (
          <TextButton
            edge="start"
            icon={<BrushIcon />}
            label={
              isMobile
                ? shortLabel
                : i18n._(isEmpty ? imageEditor.createDisplayName : imageEditor.editDisplayName)
            }
            onClick={() => editing.editExternally(direction)}
          />
        )}
        <TextButton
          edge={imageEditor ? undefined : 'start'}
          icon={<PlayIcon />}
          label={t('Preview')}
          disabled={isEmpty}
          onClick={() => setIsPreviewOpen(true)}
        />
        {isPreviewOpen && (
          <Dialog
            open
            fullHeight
            flexColumnBody
            title={t('Preview {animationName}', { animationName })}
            actions={[<DialogPrimaryButton key="ok" primary label={t('Ok')} onClick={closePreview} />]}
            onRequestClose={closePreview}
            onApply={closePreview}
          >
            <AnimationPreview project={editing.project} direction={direction} onChangeTime={changeTime} />
          </Dialog>
        )}
      </RowStack>
      <RowStack noMargin alignItems="center">
        <TimeBetweenFramesField direction={direction} onChangeTime={changeTime} />
        <InlineCheckbox
          label={t('Loop')}
          disabled={isEmpty}
          checked={direction.isLooping()}
          onCheck={(_event, isChecked) => change(() => direction.setLoop(isChecked))}
        />
      </RowStack>
    </RowStack>
  );
}
