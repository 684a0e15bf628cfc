import type { EventsFunctionContext } from '../scene/EventsFunctionContext';

const setReturnValue = (
  context: EventsFunctionContext | undefined,
  value: number | string | boolean,
): void => {
  if (context) context.returnValue = value;
};
export const setReturnNumber: (context: EventsFunctionContext | undefined, value: number) => void =
  setReturnValue;
export const setReturnString: (context: EventsFunctionContext | undefined, value: string) => void =
  setReturnValue;
export const setReturnBoolean: (context: EventsFunctionContext | undefined, value: boolean) => void =
  setReturnValue;

/** Resolves the asynchronous function, so that the events awaiting it continue. */
export const end = (context: EventsFunctionContext | undefined): void => context?.task.resolve();
