import type { OpenDialogOptions } from '@app/channels';
import { optionalRequire } from '../optionalRequire';

type FilePickerOptions = Pick<OpenDialogOptions, 'title' | 'properties' | 'message' | 'filters'>;

/** The paths that the user chose in the system's dialog: possibly none. */
async function openFilesPicker(options: FilePickerOptions): Promise<string[]> {
  const dialog = optionalRequire('dialog');
  if (!dialog) throw new Error('Not supported');
  return dialog.promises.showOpenDialog(options);
}

/** The path that the user chose, or null. */
export async function openFilePicker(options: FilePickerOptions): Promise<string | null> {
  const [path] = await openFilesPicker(options);
  return path ?? null;
}
