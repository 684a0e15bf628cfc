import { keepWithUser, UserStore } from '@editor/account/UserStore';
import type { GameDashboardView } from './GameDashboard';
import type { GamesListFilter } from './list/dashboardItems';

/** Where the user is in the list of games, to which they return from a dashboard and from other tabs. */
export interface GamesPlace {
  /** From 1. */
  page: number;
  searchText: string;
  filter: GamesListFilter;
  /** Its dashboard covers the list. */
  openedGameId: string | null;
  dashboardView: GameDashboardView;
  /** A widget of the dashboard, by its name. */
  widgetToScrollTo: string | null;
}

const start: GamesPlace = {
  page: 1,
  searchText: '',
  filter: 'active',
  openedGameId: null,
  dashboardView: 'details',
  widgetToScrollTo: null,
};

export const useGamesNavigation = keepWithUser((user) => new UserStore<GamesPlace>(user, start));
