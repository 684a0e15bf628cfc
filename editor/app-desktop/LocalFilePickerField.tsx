import type { FileFilter } from '@app/channels';
import { msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { LocalPathField } from './LocalPathField';

interface LocalFilePickerFieldProps {
  value: string;
  /** `isChosen` says that the user chose the file in the save dialog, which has asked before replacing one. */
  onChange: (path: string, isChosen: boolean) => void;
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
    onChange={(path) => onChange(path, false)}
    buttonLabel={t('Choose')}
    onChoose={async () =>
      onChange((await optionalRequire('dialog')?.promises.showSaveDialog(dialogOptions)) ?? '', true)
    }
  />
);
