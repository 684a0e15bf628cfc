import { arcadeScript } from './arcadeScript';
import type { ArcadeRules, StoredEvent, StoredScene } from './Games';
import { isRecord } from './values';

export const modes = ['collect', 'catch', 'dodge', 'shooter', 'platform', 'runner'] as const;
export const patterns = ['wave', 'bounce', 'chase'] as const;

type Range = readonly [min: number, max: number];
type NumberRule = 'speed' | 'dangerSpeed' | 'goal' | 'lives';

export const economyRanges: Readonly<Record<'win' | 'price', Range>> = {
  win: [1, 10_000],
  price: [1, 100_000],
};
const highestDangerSpeeds: Partial<Record<ArcadeRules['mode'], number>> = {
  // Meteors that pass the ship cost a life.
  shooter: 210,
  // Obstacles are seen from far away: up to 360, nobody ever misses one.
  runner: 450,
};

export const getRuleRanges = (mode: ArcadeRules['mode']): Readonly<Record<NumberRule, Range>> => ({
  speed: [280, 620],
  dangerSpeed: [70, highestDangerSpeeds[mode] ?? 320],
  goal: [3, 60],
  lives: [1, 9],
});

const rulePrefix = `(${arcadeScript})(runtimeScene, `;
const ruleSuffix = ');';

export const writeRuleCode = (rules: ArcadeRules): string[] =>
  `${rulePrefix}${JSON.stringify(rules)}${ruleSuffix}`.split('\n');

/** The event that holds the rules of a generated game, and these rules; null for any other scene. */
export function arcadeRules(scene: StoredScene): { event: StoredEvent; rules: ArcadeRules } | null {
  for (const event of scene.events) {
    if (!Array.isArray(event.inlineCode)) continue;
    const code = event.inlineCode.join('\n').replaceAll('\r', '');
    if (!code.startsWith(rulePrefix)) continue;
    try {
      const rules: unknown = JSON.parse(code.slice(rulePrefix.length, -ruleSuffix.length));
      return isRecord(rules) ? { event, rules: rules as unknown as ArcadeRules } : null;
    } catch {
      return null;
    }
  }
  return null;
}

/** Whether the script of a generated game was changed since: nothing can be relied on there, so edits leave it alone. */
export const hasChangedScript = (scene: StoredScene): boolean =>
  !arcadeRules(scene) &&
  scene.events.some(
    ({ inlineCode }) => Array.isArray(inlineCode) && inlineCode.join('\n').includes('function arcade('),
  );
