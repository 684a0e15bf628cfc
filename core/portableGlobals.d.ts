/** The only host globals that the core library may use: pages, workers and Node.js all have them. */

declare const console: Record<'log' | 'info' | 'warn' | 'error', (...values: unknown[]) => void>;
declare const performance: { now(): number };
declare const crypto: { getRandomValues<Values extends ArrayBufferView>(values: Values): Values };
declare function structuredClone<Value>(value: Value): Value;

declare class TextEncoder {
  encode(text: string): Uint8Array<ArrayBuffer>;
}
declare class TextDecoder {
  constructor(encoding?: string, options?: { fatal?: boolean });
  decode(bytes: Uint8Array): string;
}
