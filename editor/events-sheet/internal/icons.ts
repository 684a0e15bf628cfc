import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  CaseSensitive,
  ChevronDown,
  ChevronUp,
  CirclePlus,
  ListPlus,
  ListTree,
  MessageSquarePlus,
  Redo2,
  Settings,
  Undo2,
  Variable,
} from 'lucide-react';

export const AddEventIcon = outlineIcon(ListPlus);
export const AddSubEventIcon = outlineIcon(ListTree);
export const AddCommentIcon = outlineIcon(MessageSquarePlus);
export const ChooseEventIcon = outlineIcon(CirclePlus);
export const LocalVariableIcon = outlineIcon(Variable);
export const UndoIcon = outlineIcon(Undo2);
export const RedoIcon = outlineIcon(Redo2);
export const SettingsIcon = outlineIcon(Settings);
export const MatchCaseIcon = outlineIcon(CaseSensitive);
export const UpIcon = outlineIcon(ChevronUp);
export const DownIcon = outlineIcon(ChevronDown);
