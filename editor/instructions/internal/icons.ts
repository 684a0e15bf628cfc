import { outlineIcon } from '@ui/icons/outlineIcon';
import { ClipboardPaste, ListChecks, Pencil, Sigma } from 'lucide-react';

export const EditIcon = outlineIcon(Pencil);
export const ExpressionIcon = outlineIcon(Sigma);
export const PasteIcon = outlineIcon(ClipboardPaste);
export const SelectionIcon = outlineIcon(ListChecks);
