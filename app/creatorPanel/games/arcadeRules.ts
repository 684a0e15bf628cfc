import { createHash } from 'node:crypto';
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

/** SHA-256 of each script that games were made with, the latest last: edits leave alone what users have changed. */
const scriptVersions = [
  '87235f8469c284d02b12787ff673e7da3b3c01bc28f4f600048b532a8953da5f',
  '7040350cefe07d21e42c8fd5b452c96b02f2d78857b3787808aaa2fc36ef2a1e',
  '11dd0ecb093bc97a7677ff35e85f130ab6b3afae1d8fdf1e731d3faf62e5100e',
];

/** Games of older versions get the latest one with their first change. */
export const writeRuleCode = (rules: ArcadeRules): string[] =>
  `(${arcadeScript})(runtimeScene, ${JSON.stringify(rules)});`.split('\n');

/** The event that holds the rules of a generated game, and these rules; null for any other scene. */
export function arcadeRules(scene: StoredScene): { event: StoredEvent; rules: ArcadeRules } | null {
  for (const event of scene.events) {
    if (!Array.isArray(event.inlineCode)) continue;
    const code = event.inlineCode.join('\n').replaceAll('\r', '');
    const [, script, json] = /^\((function arcade\(.*\n\})\)\(runtimeScene, (.*)\);$/s.exec(code) ?? [];
    if (!script || !json) continue;
    if (!scriptVersions.includes(createHash('sha256').update(script).digest('hex'))) continue;
    try {
      const rules: unknown = JSON.parse(json);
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
