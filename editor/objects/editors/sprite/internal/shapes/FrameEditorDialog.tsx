import { isImageResourceSmooth } from '@editor/resources/resourceKinds';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { i18n, msg, t } from '@foundation/i18n';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { Toggle } from '@ui/fields/Toggle';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { RowStack } from '@ui/layout/RowStack';
import { ImagePreview, type ImagePreviewOverlayProps } from '@ui/media/ImagePreview';
import { useWindowSize } from '@ui/window/useWindowSize';
import type { ReactNode } from 'react';
import type { SpriteEditing } from '../useSpriteEditing';
import type { FrameChoice, SharingScope } from './useFrameChoice';

interface FrameEditorDialogProps {
  editing: SpriteEditing;
  choice: FrameChoice;
  title: string;
  helpPagePath: string;
  hideSharing?: boolean;
  renderOverlay(view: ImagePreviewOverlayProps): ReactNode;
  onClose(): void;
  children: ReactNode;
}

/** The image of a frame beside its properties: the layout of the points editor and of the masks editor. */
export function FrameEditorDialog(props: FrameEditorDialogProps) {
  const { editing, choice, onClose } = props;
  const { isMobile } = useWindowSize();
  const image = choice.frame?.image ?? '';
  const url = useResourceUrl(editing.project, image);
  return (
    <Dialog
      open
      fullHeight
      flexColumnBody
      maxWidth="lg"
      title={props.title}
      actions={[<DialogPrimaryButton key="apply" primary label={t('Apply')} onClick={onClose} />]}
      secondaryActions={[<HelpButton key="help" helpPagePath={props.helpPagePath} />]}
      onRequestClose={onClose}
      onApply={onClose}
    >
      <div
        style={{
          display: 'grid',
          flex: 1,
          minHeight: 0,
          gap: 16,
          gridTemplate: isMobile ? '1fr 1fr / 100%' : '100% / 2fr minmax(340px, 1fr)',
        }}
      >
        <ImagePreview
          displaySpacedView
          resourceName={image}
          imageResourceSource={url ?? ''}
          isImageResourceSmooth={isImageResourceSmooth(editing.project, image)}
          onImageSize={choice.setImageSize}
          renderOverlay={props.renderOverlay}
        />
        <div style={{ overflow: 'hidden auto' }}>
          <ColumnStack noMargin>
            <SpriteFramePicker editing={editing} choice={choice} />
            {choice.frame && !props.hideSharing && <SharingToggles choice={choice} />}
            {props.children}
          </ColumnStack>
        </div>
      </div>
    </Dialog>
  );
}

function SpriteFramePicker({ editing, choice }: { editing: SpriteEditing; choice: FrameChoice }) {
  const { indexes, animation, direction } = choice;
  const renderSelect = (level: keyof typeof indexes, label: string, options: string[], kept: object) => (
    <SelectField
      fullWidth
      floatingLabelText={label}
      value={String(indexes[level])}
      onChange={(_event, _index, value) =>
        choice.choose({ animation: 0, direction: 0, frame: 0, ...kept, [level]: Number(value) })
      }
    >
      {options.map((option, index) => (
        <SelectOption key={option} value={String(index)} label={option} shouldNotTranslate />
      ))}
    </SelectField>
  );
  const animations = editing.list.animations.map(({ name }, i) => t('Animation #{i} {name}', { i, name }));
  const directions = animation?.directions.map((_direction, i) => t('Direction #{i}', { i })) ?? [];
  const frames = direction?.sprites.map((_frame, i) => t('Frame #{i}', { i }));
  return (
    <RowStack noMargin>
      {renderSelect('animation', t('Animation'), animations, {})}
      {directions.length > 1 &&
        renderSelect('direction', t('Direction'), directions, { animation: indexes.animation })}
      {frames && renderSelect('frame', t('Frame'), frames, indexes)}
    </RowStack>
  );
}

function SharingToggles({ choice: { aspect, scope, share } }: { choice: FrameChoice }) {
  const { showConfirmation } = useAlertDialogs();
  const renderToggle = (toggledScope: SharingScope, isOn: boolean, narrowerScope: SharingScope | null) => {
    const { label, title, message } = aspect.texts[toggledScope];
    const question = {
      title,
      message,
      confirmButtonLabel: aspect.confirmButtonLabel,
      dismissButtonLabel: msg('Cancel'),
    };
    return (
      <Toggle
        label={i18n._(label)}
        labelPosition="right"
        toggled={isOn}
        onToggle={async () => {
          if (isOn) share(narrowerScope);
          else if (await showConfirmation(question)) share(toggledScope);
        }}
      />
    );
  };
  return (
    <>
      {renderToggle('animations', scope === 'animations', 'frames')}
      {renderToggle('frames', scope !== null, null)}
    </>
  );
}
