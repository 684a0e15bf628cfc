import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { makeTimestampedId } from '@foundation/makeTimestampedId';

/** The given element id, or a generated one that is stable for the field's lifetime. */
export function useGeneratedId(id?: string): string {
  const generatedId = useLazyValue(makeTimestampedId);
  return id ?? generatedId;
}
