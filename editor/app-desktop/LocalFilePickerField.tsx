import type { FileFilter } from '@app/channels';
import { msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { LocalPathField } from './LocalPathField';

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
export const LocalFilePickerField = ({
  value,
  onChange,
  fullWidth,
  ...dialogOptions
}: LocalFilePickerFieldProps) => (
  <LocalPathField
    value={value}
    hint={msg('Choose a file')}
    fullWidth={fullWidth}
    onChange={onChange}
    buttonLabel={t('Choose')}
    onChoose={async () =>
      onChange((await optionalRequire('dialog')?.promises.showSaveDialog(dialogOptions)) ?? '')
    }
  />
);
