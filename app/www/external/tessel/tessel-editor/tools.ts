/*
 * Ties each drawing tool to its icon, label and key. The type and the table go together: a name
 * missing from either one is a compile error.
 */
import { Eraser, type LucideIcon, PaintBucket, Pencil, Pipette } from 'lucide-react';

export type ToolName = 'pencil' | 'eraser' | 'fill' | 'pick';

export const tools: Record<ToolName, { icon: LucideIcon; label: string; key: string }> = {
  pencil: { icon: Pencil, label: 'Pencil', key: 'b' },
  eraser: { icon: Eraser, label: 'Eraser', key: 'e' },
  fill: { icon: PaintBucket, label: 'Fill', key: 'g' },
  pick: { icon: Pipette, label: 'Pick a colour', key: 'i' },
};

/**
 * Follows the order of the entries in the table, so moving an entry moves the tool here as well.
 */
export const toolNames = Object.keys(tools) as ToolName[];

export const largestBrush = 32;
