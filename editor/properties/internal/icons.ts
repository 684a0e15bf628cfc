/*
 * Turns lucide glyphs into icon components; `Infinity` is imported under another name, which keeps
 * the global number unshadowed.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ChevronDown, ChevronUp, Infinity as InfinitySign, Trophy } from 'lucide-react';

export const CollapseIcon = outlineIcon(ChevronUp);
export const ExpandIcon = outlineIcon(ChevronDown);
export const LeaderboardIcon = outlineIcon(Trophy);
export const UnlimitedIcon = outlineIcon(InfinitySign);
