/*
 * A path field for folders that tells typing from deciding. While the user types, a draft kept
 * here covers the `value` of the parent; leaving the field reports the draft through `onChange`
 * and drops it, so that `value` shows again. A folder picked in the dialog goes to `onChange` at
 * once.
 */
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { useState } from 'react';
import { LocalPathField } from './LocalPathField';

interface FolderDialogTexts {
  /** The title of the file chooser, and the placeholder of the field. */
  title: MessageDescriptor;
  message: MessageDescriptor;
}

/**
 * `satisfies` checks the entries but keeps their keys, from which the `type` prop is derived: a
 * new entry here is a new permitted `type`.
 */
const texts = {
  export: {
    title: msg('Choose an export folder'),
    message: msg('Choose where to export the game'),
  },
  'default-workspace': {
    title: msg('Choose a workspace folder'),
    message: msg('Choose where to create your projects'),
  },
  'create-game': {
    title: msg('Choose a folder for the new game'),
    message: msg('Choose where to create the game'),
  },
} satisfies Record<string, FolderDialogTexts>;

interface LocalFolderPickerFieldProps {
  type: keyof typeof texts;
  value: string;
  onChange: (folder: string) => void;
  /** Called on every key; `onChange` only follows when the field is left. */
  onType?: (text: string) => void;
  /** Where the dialog starts. */
  defaultPath?: string;
  fullWidth?: boolean;
}

export function LocalFolderPickerField({
  type,
  value,
  onChange,
  onType,
  defaultPath,
  fullWidth,
}: LocalFolderPickerFieldProps) {
  /** Null unless the user types. */
  const [typedText, setTypedText] = useState<string | null>(null);
  const { title, message } = texts[type];

  const chooseFolder = async () => {
    // Without a dialog module, or with a result of null, the list is empty and `folder` undefined,
    // so the current folder stays.
    const [folder] =
      (await optionalRequire('dialog')?.promises.showOpenDialog({
        title: i18n._(title),
        message: i18n._(message),
        defaultPath,
        properties: ['openDirectory', 'createDirectory'],
      })) ?? [];
    if (folder) onChange(folder);
  };

  return (
    <LocalPathField
      value={typedText ?? value}
      hint={title}
      fullWidth={fullWidth}
      onChange={(text) => {
        setTypedText(text);
        onType?.(text);
      }}
      onBlur={() => {
        // Compared with null and not by truthiness, so a field that the user emptied still reports
        // ''. Passing through without typing reports nothing.
        if (typedText !== null) onChange(typedText);
        setTypedText(null);
      }}
      buttonLabel={t('Choose folder')}
      onChoose={chooseFolder}
    />
  );
}
