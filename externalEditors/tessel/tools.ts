/*
 * The drawing tools with their icons, labels and keys; the Record type makes the compiler demand
 * an entry for each ToolName.
 */
import { Eraser, type LucideIcon, Move, PaintBucket, Pencil, Pipette } from 'lucide-react';

export type ToolName = 'pencil' | 'eraser' | 'fill' | 'move' | 'pick';

export const tools: Record<ToolName, { icon: LucideIcon; label: string; key: string }> = {
  pencil: { icon: Pencil, label: 'Pencil', key: 'b' },
  eraser: { icon: Eraser, label: 'Eraser', key: 'e' },
  fill: { icon: PaintBucket, label: 'Fill', key: 'g' },
  move: { icon: Move, label: 'Move the layer', key: 'v' },
  pick: { icon: Pipette, label: 'Pick a colour', key: 'i' },
};

/**
 * Keeps the order of the entries above.
 */
export const toolNames = Object.keys(tools) as ToolName[];

export const largestBrush = 32;
