/*
 * Gathers the games of the neighbouring folders into one read-only list, whose order is the one
 * written here.
 */
import { airfieldDrift } from './airfieldDrift';
import { blankSpace } from './blankSpace';
import { cloudHopper } from './cloudHopper';
import type { Game } from './Game';
import { meteorWatch } from './meteorWatch';
import { rooftopRobots } from './rooftopRobots';

export const games: readonly Game[] = [blankSpace, cloudHopper, meteorWatch, rooftopRobots, airfieldDrift];
