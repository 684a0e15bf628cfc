/*
 * Declares the preference for the order of the games list, which takes one of three values.
 */
import { choice, definePreferences } from '@foundation/preferences/preference';
import type { GamesListOrder } from './list/dashboardItems';

export const gamesDashboardPreferences = definePreferences({
  gamesDashboardOrderBy: choice<GamesListOrder>('lastModifiedAt', 'totalSessions', 'weeklySessions'),
});
