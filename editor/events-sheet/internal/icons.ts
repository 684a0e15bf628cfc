/*
 * Passes Lucide glyphs through `outlineIcon` once, at module load, and exports each result under
 * its role in the events sheet, so that a glyph can be swapped here alone.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  ChevronDown,
  ChevronUp,
  CirclePlus,
  ListPlus,
  ListTree,
  MessageSquarePlus,
  Variable,
} from 'lucide-react';

export const AddEventIcon = outlineIcon(ListPlus);
export const AddSubEventIcon = outlineIcon(ListTree);
export const AddCommentIcon = outlineIcon(MessageSquarePlus);
export const ChooseEventIcon = outlineIcon(CirclePlus);
export const LocalVariableIcon = outlineIcon(Variable);
export const UpIcon = outlineIcon(ChevronUp);
export const DownIcon = outlineIcon(ChevronDown);
