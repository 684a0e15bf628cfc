import { type MessageDescriptor, msg } from '@foundation/i18n';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Gamepad2 } from 'lucide-react';
import type { ComponentType } from 'react';

/** The sections of the home page. Those that need the online services aren't there while these are off. */
export type HomeTab = 'create';

interface HomeTabDescriptor {
  tab: HomeTab;
  label: MessageDescriptor;
  /** Tutorials point at it. */
  id: string;
  Icon: ComponentType<IconProps>;
}

/** In the order of the menu. */
export const homeTabDescriptors: readonly HomeTabDescriptor[] = [
  { tab: 'create', label: msg('Create'), id: 'home-create-tab', Icon: outlineIcon(Gamepad2) },
];

const createRoutes = ['games-dashboard', 'build', 'create'];

/** The section that the page was asked for. */
export const getRequestedHomeTab = (routeArguments: Record<string, string>): HomeTab | null =>
  createRoutes.includes(routeArguments['initial-dialog'] ?? '') ? 'create' : null;
