import { outlineIcon } from '@ui/icons/outlineIcon';
import { Ban, Lock, LockOpen } from 'lucide-react';

export const LockedIcon = outlineIcon(Lock);
export const UnlockedIcon = outlineIcon(LockOpen);
export const SealedIcon = outlineIcon(Ban);
