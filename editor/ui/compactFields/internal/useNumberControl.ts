import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { toPlainNumber } from '@foundation/numbers';
import { type MouseEvent, useEffect, useMemo } from 'react';

interface Drag {
  startValue: number;
  /** Half of how far the pointer went to the side. */
  distance: number;
  sentValue: number | null;
}

const countDecimals = (value: number) => String(value).split('.')[1]?.length ?? 0;

/** The value after a drag: whole steps from the start, with as many decimals as that had. */
export function getDraggedValue(startValue: number, distance: number): number {
  return Number((startValue + Math.round(distance)).toFixed(countDecimals(startValue)));
}

/** An empty field counts from 0; null for non-numeric text, which a drag must not replace. */
export function readStartValue(value: string | number | null): number | null {
  if (value === null || value === '') return 0;
  const number = Number.parseFloat(toPlainNumber(String(value)));
  return Number.isNaN(number) ? null : number;
}

/**
 * Lets an icon be dragged to the side to change a number. The pointer is locked to it meanwhile, so that it never
 * reaches the edge of the screen; where locking is refused, the drag goes on as far as the icon.
 */
export function useNumberControl(value: string | number | null, onChange: (text: string) => void) {
  const latest = useLatestRef({ value, onChange });

  const control = useMemo(() => {
    let drag: Drag | null = null;
    let icon: HTMLElement | null = null;
    let stopListening: (() => void) | null = null;

    const forget = () => {
      drag = null;
      stopListening?.();
      stopListening = null;
    };
    const end = () => {
      drag = null;
      // After a plain click, the pointer lock may still be pending: the listeners release it when it is granted.
      if (!icon) forget();
      else if (icon.ownerDocument.pointerLockElement === icon) icon.ownerDocument.exitPointerLock();
    };
    const leave = () => {
      end();
      forget();
    };
    const onLockChange = () => {
      const isLocked = icon !== null && icon.ownerDocument.pointerLockElement === icon;
      if (isLocked && !drag) icon?.ownerDocument.exitPointerLock();
      if (!isLocked) forget();
    };
    const onLockError = () => {
      icon = null;
      if (!drag) forget();
    };

    const onMouseDown = (event: MouseEvent<HTMLElement>) => {
      if (event.button !== 0) return;
      const startValue = readStartValue(latest.current.value);
      if (startValue === null) return;
      drag = { startValue, distance: 0, sentValue: null };
      icon = event.currentTarget;
      const { ownerDocument } = icon;
      if (!stopListening) {
        ownerDocument.addEventListener('mouseup', end);
        ownerDocument.addEventListener('pointerlockchange', onLockChange);
        ownerDocument.addEventListener('pointerlockerror', onLockError);
        stopListening = () => {
          ownerDocument.removeEventListener('mouseup', end);
          ownerDocument.removeEventListener('pointerlockchange', onLockChange);
          ownerDocument.removeEventListener('pointerlockerror', onLockError);
        };
      }
      // Some browsers throw, others return a rejected promise: the drag works without the lock.
      try {
        Promise.resolve(icon.requestPointerLock?.()).catch(() => {});
      } catch {
        icon = null;
      }
    };

    const onMouseMove = ({ movementX }: MouseEvent) => {
      if (!drag) return;
      drag.distance += movementX / 2;
      const newValue = getDraggedValue(drag.startValue, drag.distance);
      if (newValue === drag.sentValue) return;
      drag.sentValue = newValue;
      latest.current.onChange(String(newValue));
    };
    return { leave, iconProps: { onMouseDown, onMouseMove, onMouseUp: end } };
  }, []);

  useEffect(() => control.leave, [control]);
  return control.iconProps;
}
