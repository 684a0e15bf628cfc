import { optionalRequire } from './optionalRequire';

/** The system's number of the person. Empty where it has none, and in the web variant. */
export const getOsUserId = (): string => optionalRequire('info')?.userId ?? '';
