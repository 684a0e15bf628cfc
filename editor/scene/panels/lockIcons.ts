/*
 * Provides the icon of an unlocked state, drawn from lucide's LockOpen.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import { LockOpen } from 'lucide-react';

export const UnlockedIcon = outlineIcon(LockOpen);
