import { outlineIcon } from '@ui/icons/outlineIcon';
import { ListChecks, Pencil, Sigma } from 'lucide-react';

export const EditIcon = outlineIcon(Pencil);
export const ExpressionIcon = outlineIcon(Sigma);
export const SelectionIcon = outlineIcon(ListChecks);
