import { access } from 'node:fs/promises';

/** For the paths of users: their disk may never answer, and `existsSync` would keep all windows waiting, too. */
export const exists = (path: string): Promise<boolean> =>
  access(path).then(
    () => true,
    () => false,
  );
