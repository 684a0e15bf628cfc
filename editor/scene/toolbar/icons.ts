/*
 * Wraps four Lucide icons with `outlineIcon`, so that the toolbar gets ready components.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Box, Grid3x3, Square, ZoomIn } from 'lucide-react';

export const Mode2DIcon = outlineIcon(Square);
export const Mode3DIcon = outlineIcon(Box);
export const GridIcon = outlineIcon(Grid3x3);
export const ZoomIcon = outlineIcon(ZoomIn);
