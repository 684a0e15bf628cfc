/*
 * Measures how a generated game plays by steering it frame by frame inside its own page. Each
 * round starts with the restart key; then every frame records a sight of prizes and hazards, and
 * every sixth frame turns an older sight into the keys to hold. Games with ledges are played by
 * imagining jumps, the others by rating directions. The keys stay held until the next decision,
 * and the result of each round is read from the scene's arcadeRound.
 */
import type { PlayedGame } from '@core/testing/playProject';
import type { ArcadeRules } from '../Games';

export interface Round {
  won: boolean;
  /** Until the end of the round. */
  seconds: number;
}

interface Thing {
  x: number;
  y: number;
  getWidth(): number;
}

/** What the player uses of a running game. */
interface Page {
  runFrame(milliseconds: number, isDrawn: boolean): void;
  game: {
    input: { onKeyPressed(keyCode: number): void; onKeyReleased(keyCode: number): void };
    getSceneStack(): {
      getCurrentScene(): {
        getObjects(name: string): Thing[];
        arcadeRound?: {
          over: boolean;
          life: number;
          elapsed: number;
          score: number;
          ground: boolean;
          vy: number;
        };
      };
    };
  };
}

/**
 * Plays rounds of a generated game as somebody of ordinary skill: sees where things are a fifth of a second late, decides
 * ten times a second, and steers with the arrow keys and Space.
 */
export const playRounds = (game: PlayedGame, rules: ArcadeRules, rounds: number): Promise<Round[]> =>
  game.page.evaluate(play, { rules, rounds });

/** Runs in the game's page. */
function play({ rules, rounds }: { rules: ArcadeRules; rounds: number }): Round[] {
  // The function is carried over to the page, so it can use just its argument and the page's
  // globals. A helper or constant of this module wouldn't exist there, which is why all of them
  // are declared inside.
  const { gamePage } = globalThis as unknown as { gamePage: Page };
  const { input } = gamePage.game;
  const scene = gamePage.game.getSceneStack().getCurrentScene();
  const { mode, speed } = rules;
  const keyCodes = { left: 37, up: 38, right: 39, down: 40, jump: 32, restart: 82 };
  type Key = keyof typeof keyCodes;
  // Sets the state of all six keys at once: whatever isn't in the list is released, so an empty
  // list lets go of everything.
  const hold = (held: readonly Key[]): void => {
    for (const [key, keyCode] of Object.entries(keyCodes))
      if (held.includes(key as Key)) input.onKeyPressed(keyCode);
      else input.onKeyReleased(keyCode);
  };

  const frame = 1000 / 60;
  const lateness = 12;
  const look = () => {
    // Copies the positions, because the game moves its things on while older sights are still
    // needed.
    const find = (name: string) => scene.getObjects(name).map((thing) => ({ x: thing.x, y: thing.y }));
    return { prizes: find('Prize'), hazards: find('Hazard') };
  };
  type Sight = ReturnType<typeof look>;
  type Point = Sight['prizes'][number];
  /** Pixels per second to the right. */
  type Moving = Point & { speed: number };
  const distance = (one: Point, other: Point): number => Math.hypot(one.x - other.x, one.y - other.y);
  const nearest = (to: Point, points: readonly Point[]): Point | undefined =>
    [...points].sort((one, other) => distance(one, to) - distance(other, to))[0];

  /** Whoever has nothing to collect keeps more distance. */
  const sight = mode === 'dodge' ? 280 : 130;
  /** The way that leads toward the target and away from what is close, after a quarter of a second. */
  const chooseWay = (hero: Point, target: Point, dangers: readonly Point[], isFree: boolean): Key[] => {
    const steps = [-1, 0, 1];
    const ways = steps.flatMap((x) => (isFree ? steps : [0]).map((y) => ({ x, y })));
    const rate = (way: Point): number => {
      // The step ends at the target instead of passing it: at a speed of 300 it is 75 pixels, but
      // just 40 if the target is 40 away.
      const step = Math.min(speed * 0.25, isFree ? distance(hero, target) : Math.abs(hero.x - target.x));
      const then = { x: hero.x + way.x * step, y: hero.y + way.y * step };
      const isOutside = then.x < 0 || then.x > 1224 || then.y < 98 || then.y > 655;
      const fear = dangers.reduce((sum, danger) => {
        // Getting away from a danger counts for at most 20 pixels, while getting closer counts in
        // full. With a sight of 130 and a danger 100 away, a way that ends 160 from it still has a
        // fear of (130 - 120) * 6 = 60; one that ends 50 from it has 480.
        const near = Math.min(distance(then, danger), distance(hero, danger) + 20);
        return sum + Math.max(0, sight - near) * 6;
      }, 0);
      // Leaving the area costs 300 but isn't forbidden, so a greater fear can still outweigh it.
      return (isFree ? distance(then, target) : Math.abs(then.x - target.x)) + fear + (isOutside ? 300 : 0);
    };
    const [best] = ways.sort((one, other) => rate(one) - rate(other));
    const keys: Key[] = [];
    if (best!.x) keys.push(best!.x < 0 ? 'left' : 'right');
    if (best!.y) keys.push(best!.y < 0 ? 'up' : 'down');
    return keys;
  };

  const ledges = scene
    .getObjects('Ledge')
    .map((ledge) => ({ x: ledge.x, y: ledge.y, end: ledge.x + ledge.getWidth() }));
  type Ledge = (typeof ledges)[number];
  const isOn = ({ x, y, end }: Ledge, point: Point): boolean =>
    point.x + 20 > x && point.x + 20 < end && point.y < y && point.y > y - 90;

  /** Where to jump next, to get to a prize that may be several ledges higher. */
  const findStep = (hero: Point, prize: Point): Point => {
    const feet = hero.y + 56;
    const floor = ledges.find(
      ({ x, y, end }) => Math.abs(y - feet) < 2 && x < hero.x + 47 && end > hero.x + 9,
    );
    if (floor && prize.y > feet) {
      // It has to be left first, at the side that is closer to the prize.
      const isLeft = floor.end > 1200 || (floor.x > 90 && prize.x < (floor.x + floor.end) / 2);
      // The point lies beyond the edge and below the feet, so that walking off rates best. On a
      // floor from 400 to 700 with a prize at 500, left of the middle at 550, it is at x 340.
      return { x: isLeft ? floor.x - 60 : floor.end + 4, y: hero.y + 80 };
    }
    const goal = ledges.find((ledge) => isOn(ledge, prize));
    // In jumpToward a jump rises about 181 pixels, so a ledge more than 185 above the feet needs
    // others in between. Anything lower is aimed at directly.
    if (!goal || goal.y > feet - 185) return prize;
    // The ledges rise to the right. Coming from elsewhere, one starts at the lowest.
    const way = ledges
      .filter(({ x, y }) => x <= goal.x && y < feet - 20)
      .sort((one, other) => other.y - one.y);
    // From near the bottom the lowest ledge will do, however far away it is. Higher up, it has to
    // be within 320 pixels of the hero's place; if none is, the hero goes back to the start of the
    // climb.
    const next = way.find(({ x, end }) => feet > 600 || (hero.x > x - 320 && hero.x < end + 320));
    return next ? { x: (next.x + next.end) / 2 - 28, y: next.y - 56 } : { x: 160, y: 604 };
  };

  /** Imagines the next second for each choice of keys, and takes the one that leads closest to the target unharmed. */
  const jumpToward = (hero: Point, target: Point, dangers: readonly Moving[]): Key[] => {
    const { ground, vy } = scene.arcadeRound!;
    const rate = (way: number, jumps: boolean): number => {
      const then = { x: hero.x, y: hero.y };
      let fall = jumps ? -825 : vy;
      let closest = Number.POSITIVE_INFINITY;
      for (let time = 1 / 30; time < 1; time += 1 / 30) {
        const feet = then.y + 56;
        fall += 1750 / 30;
        then.x = Math.min(1224, Math.max(0, then.x + (way * speed) / 30));
        then.y += fall / 30;
        // Ledges stop a fall but not a rise. The feet are compared before and after the step, so a
        // fast fall can't skip a ledge.
        const landing = ledges.find(
          ({ x, y, end }) =>
            fall > 0 && feet <= y + 1 && then.y + 56 >= y && then.x + 47 > x && then.x + 9 < end,
        );
        if (landing) {
          then.y = landing.y - 56;
          fall = 0;
        }
        // The sight is 0.2 seconds old, which is added to the imagined time. A hazard seen at 800
        // with a speed of -300 is expected at 800 - 300 * 0.7 = 590 after half a second.
        const isHit = dangers.some(
          (danger) => distance(then, { x: danger.x + danger.speed * (time + 0.2), y: danger.y }) < 60,
        );
        if (isHit) return 2000;
        // The time adds up to 20 points, so of two choices that get equally close, the quicker one
        // wins.
        closest = Math.min(closest, distance(then, target) + time * 20);
      }
      return closest;
    };
    const choices = (mode === 'runner' ? [0] : [0, -1, 1]).flatMap((way) =>
      (ground ? [false, true] : [false]).map((jumps) => ({ way, jumps, rating: rate(way, jumps) })),
    );
    const { way, jumps } = choices.sort((one, other) => one.rating - other.rating)[0]!;
    return [
      ...(way ? [way < 0 ? ('left' as const) : ('right' as const)] : []),
      ...(jumps ? ['jump' as const] : []),
    ];
  };

  let score = 0;
  let lastPrize = 0;
  const decide = ({ prizes, hazards }: Sight, before: Sight): Key[] => {
    const hero = scene.getObjects('Hero')[0]!;
    const middle = { x: 612, y: 376 };
    if (ledges.length > 0) {
      // The two sights are six frames apart, a tenth of a second, so a move from 800 to 770 means
      // -300 per second. Hazards are matched by their place in the list; when that shifts, the
      // difference can be huge, and above 1000 it counts as standing still.
      const dangers = hazards.map(({ x, y }, i) => {
        const pace = (x - (before.hazards[i]?.x ?? x)) * 10;
        return { x, y, speed: Math.abs(pace) > 1000 ? 0 : pace };
      });
      if (score !== scene.arcadeRound!.score) lastPrize = scene.arcadeRound!.elapsed;
      score = scene.arcadeRound!.score;
      // Whoever can't get at one for some seconds tries another.
      const tries = Math.floor(Math.max(0, scene.arcadeRound!.elapsed - lastPrize) / 6);
      const byDistance = [...prizes].sort((one, other) => distance(one, hero) - distance(other, hero));
      // After 13 seconds without a new score, tries is 2 and the third nearest prize is chosen.
      // With no prizes the remainder is NaN, which leads to the middle.
      const prize = byDistance[tries % byDistance.length] ?? middle;
      // A runner is its own target: staying put rates better than a jump unless it ends in a hit.
      return jumpToward(hero, mode === 'runner' ? hero : findStep(hero, prize), dangers);
    }
    if (mode === 'shooter') {
      const lowest = [...hazards].sort((one, other) => other.y - one.y).find(({ y }) => y > -40);
      return chooseWay(
        hero,
        lowest ?? middle,
        hazards.filter(({ y }) => y > 520),
        false,
      );
    }
    if (mode === 'catch') {
      // Compares the time to get below a prize with the time it has left to fall. At a speed of
      // 300, a prize 240 to the side takes 0.8 seconds; at y 436 and a dangerSpeed of 200 it has
      // one second, so it is reachable.
      const reachable = prizes.filter(
        ({ x, y }) => Math.abs(x - hero.x) / speed < (636 - y) / rules.dangerSpeed,
      );
      const lowest = reachable.sort((one, other) => other.y - one.y)[0];
      return chooseWay(
        hero,
        lowest ?? middle,
        hazards.filter(({ y }) => y > 420),
        false,
      );
    }
    return chooseWay(hero, nearest(hero, prizes) ?? middle, hazards, true);
  };

  const results: Round[] = [];
  while (results.length < rounds) {
    hold(['restart']);
    gamePage.runFrame(frame, false);
    hold([]);
    const seen: Sight[] = [];
    const round = scene.arcadeRound!;
    // Ends after 200 seconds of game time even if the game doesn't; such a round counts as not
    // won.
    for (let count = 0; !round.over && count < 60 * 200; count++) {
      seen.push(look());
      // At count 18 the sights of frames 6 and 0 are used. Early in a round both are the first
      // one, so hazards seem to stand still.
      if (count % 6 === 0)
        hold(decide(seen[Math.max(0, count - lateness)]!, seen[Math.max(0, count - lateness - 6)]!));
      gamePage.runFrame(frame, false);
    }
    results.push({ won: round.over && round.life > 0, seconds: Math.round(round.elapsed) });
  }
  return results;
}
