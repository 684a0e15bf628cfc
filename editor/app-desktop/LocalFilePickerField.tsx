import type { FileFilter } from '@app/channels';
import { msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { FlatButton } from '@ui/FlatButton';
import { TextField } from '@ui/TextField';
import { TextFieldWithButtonRow } from '@ui/TextFieldWithButtonRow';

interface LocalFilePickerFieldProps {
  value: string;
  onChange: (path: string) => void;
  title: string;
  message: string;
  defaultPath?: string;
  fullWidth?: boolean;
  filters: FileFilter[];
}

/** For a file that is going to be written. */
export function LocalFilePickerField({
  value,
  onChange,
  fullWidth,
  ...dialogOptions
}: LocalFilePickerFieldProps) {
  const chooseFile = async () =>
    onChange((await optionalRequire('dialog')?.promises.showSaveDialog(dialogOptions)) ?? '');

  return (
    <TextFieldWithButtonRow
      margin="dense"
      noFloatingLabelText
      renderTextField={() => (
        <TextField
          margin="dense"
          fullWidth={fullWidth}
          translatableHintText={msg('Choose a file')}
          value={value}
          onChange={(_event, text) => onChange(text)}
        />
      )}
      renderButton={(style) => (
        <FlatButton
          style={{ ...style, alignSelf: 'center', marginTop: 0 }}
          label={t('Choose')}
          onClick={() => void chooseFile()}
        />
      )}
    />
  );
}
