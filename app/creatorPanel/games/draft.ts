/*
 * Turns a model's loosely typed design into an arcade plan whose numbers lie in supported ranges.
 * The rules are read first, as their mode decides which roles need a picture; then each role gets
 * an online picture or one from the catalogue, all looked up at the same time. Missing or
 * malformed values give way to defaults.
 */
import { economyRanges, getRuleRanges, modes, patterns } from './arcadeRules';
import type { ArcadePlan, ArcadeRules } from './Games';
import { catalog, findAsset, onlineAsset } from './sprites';
import { choices, clamp, isRecord, readColor, text, type Values } from './values';

const themes = ['space', 'sand', 'snow', 'grass', 'purple', 'stone'] as const;
const mostPoints = 10;

function readRules(design: Values): ArcadeRules {
  const mode = choices(design['mode'], modes, 'collect');
  // The limits depend on the mode, so it has to be settled before the numbers are clamped.
  const ranges = getRuleRanges(mode);
  const { economy } = design;
  return {
    mode,
    pattern: choices(design['pattern'], patterns, 'bounce'),
    speed: clamp(design['speed'], ...ranges.speed, 390),
    dangerSpeed: clamp(design['dangerSpeed'], ...ranges.dangerSpeed, 145),
    goal: clamp(design['goal'], ...ranges.goal, 12),
    lives: clamp(design['lives'], ...ranges.lives, 3),
    ...(isRecord(economy) && {
      economy: {
        win: clamp(economy['win'], ...economyRanges.win, 10),
        price: clamp(economy['price'], ...economyRanges.price, 30),
      },
    }),
  };
}

/**
 * Entries that aren't arrays go before the cut, so they don't use up one of the ten places. [1300,
 * 50] becomes [1210, 145].
 */
const readPoints = (value: unknown): [number, number][] =>
  (Array.isArray(value) ? value : [])
    .filter(Array.isArray)
    .slice(0, mostPoints)
    .map(([x, y]) => [clamp(x, 60, 1210, 450), clamp(y, 145, 620, 170)]);

/** Makes a 2D game of what a model has designed. Whatever can't be used is replaced by something that plays. */
export async function draft(
  root: string,
  design: Values,
  online: boolean,
  signal: AbortSignal,
): Promise<ArcadePlan> {
  const theme = choices(design['theme'], themes, 'space');
  const rules = readRules(design);
  const isInSpace = theme === 'space';
  // Without a prize, a plan for dodge or shooter has two sprites instead of three.
  const hasPrize = rules.mode !== 'dodge' && rules.mode !== 'shooter';
  const roles = {
    hero: isInSpace ? 'ship_green' : 'character_green_front',
    ...(hasPrize && { prize: 'coin_gold' }),
    hazard: isInSpace ? 'meteor_big' : 'bee_a',
  };
  const list = catalog(root);
  const findSprite = async ([role, fallback]: [string, string]) => {
    const wish = design[role];
    // A plain string such as 'blue gem' serves as the search itself and brings no emoji.
    const { search = wish, emoji } = isRecord(wish) ? wish : {};
    const found = online ? await onlineAsset(emoji, signal) : null;
    return { ...(found ?? findAsset(list, text(search, 90), fallback)), role };
  };
  const sky = text(design['sky'], 10);
  return {
    title: text(design['title'], 48) || 'Arcade',
    summary: text(design['summary'], 245),
    theme,
    rules,
    sprites: await Promise.all(Object.entries(roles).map(findSprite)),
    sky: readColor(sky) ? sky : '#162442',
    enemies: clamp(design['enemies'], 1, 6, 3),
    items: readPoints(design['items']),
    foes: readPoints(design['foes']),
  };
}
