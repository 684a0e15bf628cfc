import type { MapStringString } from '@core/library';

/** The record as a map of the core library, which the caller frees. */
export function objectToMapStringString(record: Record<string, string>): MapStringString {
  const map = new vn.MapStringString();
  for (const [key, value] of Object.entries(record)) map.set(key, value);
  return map;
}
