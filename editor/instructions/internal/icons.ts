import { outlineIcon } from '@ui/icons/outlineIcon';
import { ListChecks, Sigma } from 'lucide-react';

export const ExpressionIcon = outlineIcon(Sigma);
export const SelectionIcon = outlineIcon(ListChecks);
