import type { Project } from '@core/library';
import type { Limits } from '@editor/services/usage';
import type { RouteArguments } from '@editor/workbench/RouterContext';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { hasService, type ServiceName } from '@foundation/services/serviceUrls';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Gamepad2, GraduationCap, Joystick, School, ShoppingBag } from 'lucide-react';
import type { ComponentType } from 'react';
import { CreateGameSection } from './create/CreateGameSection';

const LearnSection = loadLater<HomeSectionProps>(
  async () => (await import('./learn/LearnSection')).LearnSection,
);

const PlaySection = loadLater<HomeSectionProps>(async () => (await import('./play/PlaySection')).PlaySection);
const CreateSection = loadLater<HomeSectionProps>(
  async () => (await import('./create/CreateSection')).CreateSection,
);
const TeachSection = loadLater<HomeSectionProps>(
  async () => (await import('./team/TeachSection')).TeachSection,
);
const ShopSection = loadLater<HomeSectionProps>(async () => (await import('./shop/ShopSection')).ShopSection);

export interface HomeSectionProps {
  project: Project | null;
  /**
   * Whether the home page is shown. Sections stay mounted behind other editors, where they must not send requests, and
   * are unmounted with each change of the tab: `keepWithUser` makes state that survives it.
   */
  isActive: boolean;
}

export type HomeTab = 'learn' | 'create' | 'play' | 'shop' | 'team-view';

type Classrooms = NonNullable<Limits['capabilities']['classrooms']>;

interface HomeTabDescriptor {
  tab: HomeTab;
  label: MessageDescriptor;
  /** Tutorials point at it. */
  id: string;
  Icon: ComponentType<IconProps>;
  /** The values of the route argument "initial-dialog" that lead here. */
  routes: readonly string[];
  /** Without this service, there is no such tab. */
  needs?: ServiceName;
  /** Students whose teacher has decided so don't have the tab. */
  isHiddenFrom?: (classrooms: Classrooms) => boolean;
  /**
   * What the tab shows. Sections that the first screen doesn't need are lazily loaded:
   * `loadLater(async () => (await import('./shop/ShopSection')).ShopSection)`.
   */
  Section?: ComponentType<HomeSectionProps>;
  /** For when the section fails. */
  sectionTitle: MessageDescriptor;
}

/** In the order of the menu. */
const homeTabDescriptors: readonly HomeTabDescriptor[] = [
  {
    tab: 'learn',
    label: msg('Learn'),
    id: 'home-learn-tab',
    Icon: outlineIcon(GraduationCap),
    routes: ['learn'],
    needs: 'asset',
    Section: LearnSection,
    sectionTitle: msg('Learn section'),
  },
  {
    tab: 'create',
    label: msg('Create'),
    id: 'home-create-tab',
    Icon: outlineIcon(Gamepad2),
    routes: ['games-dashboard', 'build', 'create'],
    Section: (props) => (hasService('game') ? <CreateSection {...props} /> : <CreateGameSection />),
    sectionTitle: msg('Create section'),
  },
  {
    tab: 'play',
    label: msg('Play'),
    id: 'home-play-tab',
    Icon: outlineIcon(Joystick),
    routes: ['play'],
    needs: 'gamesWebsite',
    isHiddenFrom: ({ hidePlayTab }) => hidePlayTab,
    Section: PlaySection,
    sectionTitle: msg('Play section'),
  },
  {
    tab: 'shop',
    label: msg('Shop'),
    id: 'home-shop-tab',
    Icon: outlineIcon(ShoppingBag),
    routes: ['asset-store', 'store'],
    needs: 'shop',
    isHiddenFrom: ({ hidePremiumProducts }) => hidePremiumProducts,
    Section: ShopSection,
    sectionTitle: msg('Shop section'),
  },
  {
    tab: 'team-view',
    label: msg('Teach'),
    id: 'team-view-tab',
    Icon: outlineIcon(School),
    routes: ['education'],
    needs: 'user',
    isHiddenFrom: ({ showClassroomTab }) => !showClassroomTab,
    Section: TeachSection,
    sectionTitle: msg('Team section'),
  },
];

/** The tabs that there are for a user. Without limits, nothing is known to be hidden. */
export const getHomeTabsToDisplay = (limits: Limits | null): readonly HomeTabDescriptor[] =>
  homeTabDescriptors.filter(
    ({ needs, isHiddenFrom, Section }) =>
      Section &&
      (!needs || hasService(needs)) &&
      !(limits?.capabilities.classrooms && isHiddenFrom?.(limits.capabilities.classrooms)),
  );

/** The tab that the page was asked for. */
export const getRequestedHomeTab = (
  { 'initial-dialog': route, bundle }: RouteArguments,
  tabs: readonly HomeTabDescriptor[],
): HomeTab | null => {
  // Links to bundles name the section about their courses, but their pages are in the store.
  const target = route === 'learn' && bundle ? 'store' : route;
  return tabs.find(({ routes }) => target && routes.includes(target))?.tab ?? null;
};
