import { cloudHopper } from './cloudHopper';
import type { Game } from './Game';

export const games: readonly Game[] = [cloudHopper];
