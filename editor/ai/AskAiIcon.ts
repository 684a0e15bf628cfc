/*
 * Makes the Sparkles drawing an icon component, which the avatar shows unless sad.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import { Sparkles } from 'lucide-react';

export const AskAiIcon = outlineIcon(Sparkles);
