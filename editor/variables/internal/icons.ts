import { outlineIcon } from '@ui/icons/outlineIcon';
import { ArrowLeftRight, ClipboardPaste, Maximize2, Pencil, Redo2, RotateCcw, Undo2 } from 'lucide-react';

export const EditIcon = outlineIcon(Pencil);
export const EnlargeIcon = outlineIcon(Maximize2);
export const PasteIcon = outlineIcon(ClipboardPaste);
export const RedoIcon = outlineIcon(Redo2);
export const ResetIcon = outlineIcon(RotateCcw);
export const SwitchIcon = outlineIcon(ArrowLeftRight);
export const UndoIcon = outlineIcon(Undo2);
