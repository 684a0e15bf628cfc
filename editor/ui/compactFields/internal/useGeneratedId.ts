import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { makeTimestampedId } from '@foundation/makeTimestampedId';

/** The given element id, or one that stays the same as long as the field. */
export function useGeneratedId(id?: string): string {
  const generatedId = useLazyValue(makeTimestampedId);
  return id ?? generatedId;
}
