import { outlineIcon } from '@ui/icons/outlineIcon';
import { ChevronDown, ChevronUp, Infinity as InfinitySign, Pencil, RotateCcw, Trophy } from 'lucide-react';

export const CollapseIcon = outlineIcon(ChevronUp);
export const EditIcon = outlineIcon(Pencil);
export const ExpandIcon = outlineIcon(ChevronDown);
export const LeaderboardIcon = outlineIcon(Trophy);
export const ResetIcon = outlineIcon(RotateCcw);
export const UnlimitedIcon = outlineIcon(InfinitySign);
