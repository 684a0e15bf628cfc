import { definePreferences, preference } from '@foundation/preferences/preference';
import type { GamesListOrder } from './list/dashboardItems';

export const gamesDashboardPreferences = definePreferences({
  gamesDashboardOrderBy: preference<GamesListOrder>('lastModifiedAt'),
});
