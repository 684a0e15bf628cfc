import type { Encoded, SavedFields } from '../../internal/savedFields';

type Members = Record<string, Encoded>;

export const isSame = (first: unknown, second: unknown): boolean =>
  first === second || JSON.stringify(first) === JSON.stringify(second);

/** Returns null for what changes as a whole. */
function getMembers(value: Encoded | undefined): Members | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null;
  if (value['$'] === 'instance') return value['fields'] as Members;
  const isRecord = value['$'] === 'record' || value['$'] === 'dictionary';
  return isRecord ? Object.fromEntries(value['items'] as [string, Encoded][]) : null;
}

/**
 * What events have changed stays as it was saved. The rest follows the game, which may have been updated since.
 *
 * @param before what it was before events changed it, in the game that was saved
 * @param now the same in the running game
 */
export function followUpdate(
  saved: Encoded | undefined,
  before: Encoded | undefined,
  now: Encoded | undefined,
): Encoded | undefined {
  if (isSame(before, now)) return saved;
  if (isSame(saved, before)) return now;
  const [savedMembers, membersNow] = [getMembers(saved), getMembers(now)];
  if (!savedMembers || !membersNow) return saved;
  const members = getMembers(before) ?? {};
  const whole = saved as Members;
  if (whole['$'] === 'instance') return { ...whole, fields: followFields(savedMembers, members, membersNow) };
  const names = new Set([...Object.keys(savedMembers), ...Object.keys(membersNow)]);
  const items = [...names].flatMap((name) => {
    const value = followUpdate(savedMembers[name], members[name], membersNow[name]);
    return value === undefined ? [] : [[name, value]];
  });
  return { ...whole, items };
}

/** A field that the save lacks keeps the value that the new instance has. */
export const followFields = (
  saved: SavedFields['fields'],
  before: SavedFields['fields'] = {},
  now: SavedFields['fields'] = {},
): SavedFields['fields'] =>
  Object.fromEntries(
    Object.entries(saved).flatMap(([name, value]) => {
      const followed = followUpdate(value, before[name], now[name]);
      return followed === undefined ? [] : [[name, followed]];
    }),
  );
