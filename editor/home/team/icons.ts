import { outlineIcon } from '@ui/icons/outlineIcon';
import { Archive, ArchiveRestore, KeyRound, Pencil } from 'lucide-react';

export const ArchiveIcon = outlineIcon(Archive);
export const EditIcon = outlineIcon(Pencil);
export const PasswordIcon = outlineIcon(KeyRound);
export const RestoreIcon = outlineIcon(ArchiveRestore);
