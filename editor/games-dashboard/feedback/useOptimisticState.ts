import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { useEffect, useRef, useState } from 'react';

const saveDelayMs = 500;

/**
 * A value that is shown changed at once, and saved half a second after the last change, or when the component unmounts.
 * It is the saved value again once that has ended, also when it failed: `save` tells the user why.
 */
export function useOptimisticState<Value>(
  savedValue: Value,
  save: (value: Value) => Promise<void>,
): [value: Value, setValue: (value: Value) => void] {
  const [pending, setPending] = useState<{ value: Value } | null>(null);
  // One save after the other: the service keeps what arrives last.
  const latestSave = useRef(Promise.resolve());
  const unsaved = useRef<{ value: Value } | null>(null);
  const saveNow = useStableCallback(() => {
    const change = unsaved.current;
    if (!change) return;
    unsaved.current = null;
    latestSave.current = latestSave.current
      .then(() => save(change.value))
      .catch((error) => console.error('Error while updating optimistic state: ', error))
      // The user may have changed the value again meanwhile.
      .then(() => setPending((latest) => (latest === change ? null : latest)));
  });
  useEffect(() => saveNow, [saveNow]);
  const saveLater = useDebouncedCallback(saveNow, saveDelayMs);
  const setValue = (value: Value) => {
    const change = { value };
    setPending(change);
    unsaved.current = change;
    saveLater();
  };
  return [pending ? pending.value : savedValue, setValue];
}
