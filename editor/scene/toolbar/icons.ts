import { outlineIcon } from '@ui/icons/outlineIcon';
import { Box, Grid3x3, Redo2, Settings, Square, Undo2, ZoomIn } from 'lucide-react';

export const Mode2DIcon = outlineIcon(Square);
export const Mode3DIcon = outlineIcon(Box);
export const GridIcon = outlineIcon(Grid3x3);
export const UndoIcon = outlineIcon(Undo2);
export const RedoIcon = outlineIcon(Redo2);
export const ZoomIcon = outlineIcon(ZoomIn);
export const SettingsIcon = outlineIcon(Settings);
