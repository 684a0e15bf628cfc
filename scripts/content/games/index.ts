import { airfieldDrift } from './airfieldDrift';
import { cloudHopper } from './cloudHopper';
import type { Game } from './Game';
import { rooftopRobots } from './rooftopRobots';

export const games: readonly Game[] = [cloudHopper, rooftopRobots, airfieldDrift];
