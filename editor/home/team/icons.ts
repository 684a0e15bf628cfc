/*
 * Passes three lucide-react icons through outlineIcon and exports the results under local names.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Archive, ArchiveRestore, KeyRound } from 'lucide-react';

export const ArchiveIcon = outlineIcon(Archive);
export const PasswordIcon = outlineIcon(KeyRound);
export const RestoreIcon = outlineIcon(ArchiveRestore);
