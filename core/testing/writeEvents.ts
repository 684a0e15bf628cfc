import { MetadataProvider } from '../metadata/MetadataProvider';
import type { JsonRecord } from '../serialization/json';
import { eventTypes } from '../tables/eventTypes';
import { JsPlatform } from '../vocabulary/JsPlatform';

/*
 * Events as projects store them, in short: `when([condition('Collision', 'Hero', 'Coin')], [action('Delete', 'Coin')])`.
 */

type Values = readonly string[];

/** Instructions take the values that users see; the places of the others stay empty. */
function write(
  find: typeof MetadataProvider.getActionMetadata,
  type: string,
  values: Values,
  marks: JsonRecord = {},
): JsonRecord {
  const { parameters } = find(JsPlatform.get(), type).parameters;
  const seen = [...values];
  const stored = parameters.map(({ codeOnly }) => (codeOnly ? '' : (seen.shift() ?? '')));
  return { type: { value: type, ...marks }, parameters: [...stored, ...seen] };
}

export const condition = (type: string, ...values: Values): JsonRecord =>
  write(MetadataProvider.getConditionMetadata, type, values);
/** The same condition, inverted. */
export const not = (inverted: JsonRecord): JsonRecord => ({
  ...inverted,
  type: { ...(inverted['type'] as JsonRecord), inverted: true },
});
export const action = (type: string, ...values: Values): JsonRecord =>
  write(MetadataProvider.getActionMetadata, type, values);
export const awaited = (waiting: JsonRecord): JsonRecord => ({
  ...waiting,
  type: { ...(waiting['type'] as JsonRecord), awaited: true },
});
/** A condition that joins others. */
export const join = (type: 'Or' | 'And' | 'Not', ...subInstructions: JsonRecord[]): JsonRecord => ({
  ...condition(`BuiltinCommonInstructions::${type}`),
  subInstructions,
});
export const once = (): JsonRecord => condition('BuiltinCommonInstructions::Once');

/** An event of any kind. */
export const event = (
  kind: keyof typeof eventTypes,
  conditions: JsonRecord[],
  actions: JsonRecord[],
  more: JsonRecord = {},
): JsonRecord => ({ type: eventTypes[kind], conditions, actions, ...more });
export const when = (conditions: JsonRecord[], actions: JsonRecord[], ...events: JsonRecord[]): JsonRecord =>
  event('standard', conditions, actions, { events });
export const otherwise = (
  conditions: JsonRecord[],
  actions: JsonRecord[],
  ...events: JsonRecord[]
): JsonRecord => event('else', conditions, actions, { events });
export const always = (...actions: JsonRecord[]): JsonRecord => when([], actions);
