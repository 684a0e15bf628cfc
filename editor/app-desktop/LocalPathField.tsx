/*
 * Puts a text field and a button in one row and keeps no state: the parent supplies the text,
 * hears of its changes and decides what the button does. What the button chooses isn't put in the
 * field here, so `onChoose` has to bring it back through `value`.
 */
import type { MessageDescriptor } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { TextField } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';

interface LocalPathFieldProps {
  value: string;
  /** The placeholder. */
  hint: MessageDescriptor;
  fullWidth?: boolean;
  /**
   * Gets the whole text at each change, so it may be a path that is only half typed.
   */
  onChange: (text: string) => void;
  onBlur?: () => void;
  buttonLabel: string;
  /** Lets the user choose in a dialog of the system. */
  onChoose: () => Promise<void>;
}

/** A path on this computer, to type or to choose. */
export const LocalPathField = ({
  value,
  hint,
  fullWidth,
  onChange,
  onBlur,
  buttonLabel,
  onChoose,
}: LocalPathFieldProps) => (
  <TextFieldWithButtonRow
    margin="dense"
    noFloatingLabelText
    renderTextField={() => (
      <TextField
        margin="dense"
        fullWidth={fullWidth}
        translatableHintText={hint}
        value={value}
        onChange={(_event, text) => onChange(text)}
        onBlur={onBlur}
      />
    )}
    renderButton={(style) => (
      <FlatButton
        style={{ ...style, alignSelf: 'center', marginTop: 0 }}
        label={buttonLabel}
        onClick={() => onChoose()}
      />
    )}
  />
);
