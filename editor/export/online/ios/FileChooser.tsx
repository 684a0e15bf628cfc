/*
 * Shows a button that opens the browser's file picker through a hidden input, and hands over one
 * file at a time.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { InlineLoader } from '@ui/status/InlineLoader';
import { useRef } from 'react';

interface FileChooserProps {
  /** For screen readers. */
  label: string;
  /** The name of the chosen file. */
  fileName?: string;
  disabled: boolean;
  isLoading?: boolean;
  onChoose(file: File): void;
}

export function FileChooser({ label, fileName, disabled, isLoading, onChoose }: FileChooserProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <InlineLoader isLoading={isLoading}>
      <input
        ref={input}
        type="file"
        hidden
        aria-label={label}
        disabled={disabled}
        onChange={({ currentTarget }) => {
          // Must be read before the value is cleared, since that empties the input's file list.
          // The File itself remains usable.
          const file = currentTarget.files?.[0];
          // Otherwise, the same file can't be chosen again after a failure.
          currentTarget.value = '';
          // Without a file, onChoose isn't called and the caller keeps its earlier choice.
          if (file) onChoose(file);
        }}
      />
      <FlatButton
        label={fileName ?? t('Choose a file')}
        disabled={disabled}
        onClick={() => input.current?.click()}
      />
    </InlineLoader>
  );
}
