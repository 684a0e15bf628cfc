import { delay } from './delay';

export interface RetryOptions {
  /** The most attempts, at least 1. */
  times: number;
  /** Without it, the next attempt starts at once. */
  backoff?: { initialDelay?: number; factor?: number };
}

export async function retryIfFailed<Result>(
  { times, backoff }: RetryOptions,
  operation: () => Promise<Result>,
): Promise<Result> {
  let wait = backoff?.initialDelay ?? 0;
  for (let attempt = 1; ; attempt++) {
    try {
      return await operation();
    } catch (error) {
      if (attempt >= times) throw error;
    }
    if (backoff) {
      await delay(wait);
      wait *= backoff.factor ?? 2;
    }
  }
}
