/*
 * Wraps each lucide-react drawing once, when the module loads, and exports it under the purpose it
 * serves, so that a drawing can be exchanged here without touching the places that show it.
 */
import { outlineIcon } from '@ui/icons/outlineIcon';
import {
  ArrowDownUp,
  CalendarDays,
  ChevronFirst,
  ChevronLeft,
  ChevronRight,
  Hash,
  Palette,
  Settings2,
  Tag,
  Users,
} from 'lucide-react';

export const AppearanceIcon = outlineIcon(Palette);
export const DateIcon = outlineIcon(CalendarDays);
export const FirstPageIcon = outlineIcon(ChevronFirst);
export const IdIcon = outlineIcon(Hash);
export const NameIcon = outlineIcon(Tag);
export const NextPageIcon = outlineIcon(ChevronRight);
export const OptionsIcon = outlineIcon(Settings2);
export const PlayersIcon = outlineIcon(Users);
export const PreviousPageIcon = outlineIcon(ChevronLeft);
export const SortIcon = outlineIcon(ArrowDownUp);
