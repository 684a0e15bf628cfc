/*
 * Makes the redo and undo icons from lucide-react glyphs through outlineIcon.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Redo2, Undo2 } from 'lucide-react';

export const RedoIcon = outlineIcon(Redo2);
export const UndoIcon = outlineIcon(Undo2);
