import { assetApi } from '@editor/services/asset';
import { Catalogue } from '@editor/services/Catalogue';

/** Pages, videos and files that teach. */
export const publicTutorials = new Catalogue('tutorials', 'asset', () =>
  assetApi('GET /tutorial', { query: { include: 'upcoming' } }),
);
