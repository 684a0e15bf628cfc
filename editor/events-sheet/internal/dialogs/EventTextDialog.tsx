/*
 * Edits the text and colours of one comment or group in a dialog. The fields take their first
 * values from the event and then live in React state, so the event stays untouched while the user
 * types or picks a colour. Apply writes all of them inside a single editEvent call, while Cancel
 * only closes the dialog and drops the state.
 */
import type { BaseEvent } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import type { RgbColor } from '@foundation/colors';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColorPicker } from '@ui/fields/ColorPicker';
import { TextField } from '@ui/fields/TextField';
import { MiniToolbar, MiniToolbarText } from '@ui/layout/MiniToolbar';
import { useState } from 'react';
import { useSheet } from '../model/useSheet';
import { editEvent } from '../operations/history';

/**
 * Events give a colour as a tuple, the picker takes an object: [255, 128, 0] becomes { r: 255, g:
 * 128, b: 0 }.
 */
const toRgb = ([r, g, b]: readonly [number, number, number]): RgbColor => ({ r, g, b });

const Picker = ({ color, onChange }: { color: RgbColor; onChange(color: RgbColor): void }) => (
  <ColorPicker
    disableAlpha
    style={{ width: 90 }}
    color={color}
    onChangeComplete={({ rgb }) => onChange(rgb)}
  />
);

/** The text and the colours of a comment or a group. */
export function EventTextDialog({ event }: { event: BaseEvent }) {
  const sheet = useSheet();
  // Null here means a group: every later choice between the two kinds tests this value and not the
  // event type again.
  const comment = event.type === eventTypes.comment ? vn.asCommentEvent(event) : null;
  const group = vn.asGroupEvent(event);
  // Read on the first render only: a later change of the event doesn't reach the fields while the
  // dialog stays mounted.
  const [text, setText] = useState(comment ? comment.getComment() : group.getName());
  const [background, setBackground] = useState(toRgb((comment ?? group).backgroundColor));
  // The black fallback for a group is never shown or written: its picker is hidden, and apply
  // returns before setTextColor.
  const [textColor, setTextColor] = useState(toRgb(comment?.textColor ?? [0, 0, 0]));

  const apply = () => {
    sheet.closeDialog();
    editEvent(sheet, event, () => {
      (comment ?? group).setBackgroundColor(background.r, background.g, background.b);
      if (!comment) return group.setName(text);
      comment.setComment(text);
      comment.setTextColor(textColor.r, textColor.g, textColor.b);
    });
  };
  return (
    <Dialog
      open
      title={comment ? t('Edit comment') : t('Edit group')}
      maxWidth="md"
      onRequestClose={sheet.closeDialog}
      onApply={apply}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={sheet.closeDialog} />,
        <DialogPrimaryButton key="apply" primary label={t('Apply')} onClick={apply} />,
      ]}
    >
      <MiniToolbar noPadding>
        <MiniToolbarText firstChild>{t('Background color:')}</MiniToolbarText>
        <Picker color={background} onChange={setBackground} />
        {comment && (
          <>
            <MiniToolbarText>{t('Text color:')}</MiniToolbarText>
            <Picker color={textColor} onChange={setTextColor} />
          </>
        )}
      </MiniToolbar>
      <TextField
        multiline
        fullWidth
        autoFocus="desktop"
        onFocus={({ currentTarget }) => currentTarget.setSelectionRange(text.length, text.length)}
        rows={8}
        rowsMax={30}
        translatableHintText={msg('Enter the text to be displayed')}
        value={text}
        onChange={(_event, value) => setText(value)}
      />
    </Dialog>
  );
}
